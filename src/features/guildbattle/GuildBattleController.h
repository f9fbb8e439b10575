#pragma once
#include "core/Event.h"
#include "features/guildbattle/GuildFinalFight.h"

inline constexpr EventName<> ON_GUILD_BATTLE_FINAL_SCORE_CHANGED{"ON_GUILD_BATTLE_FINAL_SCORE_CHANGED"};

// The battle of the guilds for the cities, one a day. They apply; whose members hurt the city's guard most may attack
// it; then attackers and defenders meet in small fights until the evening is over, and the camp with more points has
// the city.
class GuildBattleController {
public:
	void start();

	void request_city_list();
	void request_city_detail(int level);
	void apply_guild_battle();
	void enter_game(); // the fight for the right to attack, or the search for opponents
	void enter_hero_mode();
	void cancel_matching(); // if opponents are still looked for
	void exit_final_match_scene();

	bool isOpen() const { return is_open; }
	const TimeLeft &opensIn() const { return opens; }
	bool checkMainUIEntryNotice() const; // there is something to fight for right now
	const SCMD40221 &getCities() const { return cities; }
	const SCMD40222 &getCity() const { return city; } // whose screen was asked for last
	int finalists() const; // how many guilds may attack; 0 when it isn't known

	// Of the player in the final, and of both camps.
	struct Scores {
		int score = 0, total_score = 0, win_streak = 0;
		int defenders = 0, attackers = 0;
	};
	const Scores &getScores() const { return scores; }

	int top_city_owner_career_gender = 0; // of its leader, as a statue's picture is called; 0 for nobody
	std::string top_city_owner_guild_name;

private:
	void hearOfCities();
	void hearOfFights();
	void onState(const SCMD40223 &state);
	void letIn(const SCMD40202 &reply);

	int battle_state = 0; // GUILD_BATTLE_STATE
	bool is_open = false;
	TimeLeft opens;
	SCMD40221 cities;
	SCMD40222 city;
	Scores scores;
	bool waits = false; // for opponents

	// Of the fights into which the server lets the player next: he may be let in again.
	struct {
		int boss = 0;
		double opens = 0, closes = 0; // on the game clock; 0 for never
	} qualifying;
	GuildMatch match;
};
