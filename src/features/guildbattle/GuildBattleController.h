#pragma once
#include "core/Event.h"
#include "features/guildbattle/GuildFinalFight.h"

inline constexpr EventName<> ON_GUILD_BATTLE_FINAL_SCORE_CHANGED{"ON_GUILD_BATTLE_FINAL_SCORE_CHANGED"};

// The battle of the guilds for the cities, one city a day. First the guilds apply. Those that deal the most damage to
// the city's guard may attack the city. Then attackers and defenders meet in short matches until the day's battle ends.
// The camp with more points gets the city.
class GuildBattleController {
public:
	void start();

	void request_city_list();
	void request_city_detail(int cityLevel);
	void apply_guild_battle();
	void enter_game(); // joins the qualifying fight, or in the final the search for opponents
	void enter_hero_mode();
	void cancel_matching(); // has no effect if the search for opponents is already over
	void exit_final_match_scene();

	bool isOpen() const { return is_open; }
	const TimeLeft &getTimeToOpening() const { return timeToOpening; }
	bool checkMainUIEntryNotice() const; // a battle is going on right now
	const GuildBattleCities &getCityOverview() const { return cities; }
	// The city of GuildBattleCityDetailUI, which requests it when it opens.
	const GuildBattleCity &getLastRequestedCity() const { return city; }
	int countAttackingGuilds() const; // how many guilds may attack today's city; 0 if unknown

	// Scores in the final.
	struct Scores {
		int score = 0, total_score = 0, win_streak = 0; // of the player: in this match, and in all matches
		int defenders = 0, attackers = 0; // of both camps
	};
	const Scores &getScores() const { return scores; }

	// Career and gender of the chief whose guild owns the highest city, as one number; 0 if nobody owns the city. The
	// number selects the picture of the statue in town.
	int top_city_owner_career_gender = 0;
	std::string top_city_owner_guild_name;

private:
	void subscribeToCities();
	void subscribeToFights();
	void subscribeToScores();
	void onBattleState(const GuildBattleState &state);
	void onEnterReply(const GuildBattleEntered &reply);
	void explainRefusal() const;

	int battle_state = 0; // GUILD_BATTLE_STATE
	bool is_open = false;
	TimeLeft timeToOpening;
	GuildBattleCities cities;
	GuildBattleCity city;
	Scores scores;
	bool isMatching = false; // the search for opponents is going on

	// Data for the player's next fights. It is kept, because a player who reconnects enters the same fight again.
	struct {
		int boss = 0;
		double startTime = 0, endTime = 0; // on the game clock; 0 for none
	} qualifying;
	GuildMatch finalMatch;
};
