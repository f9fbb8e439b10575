#pragma once
#include "core/Enums.h"
#include "core/WallClock.h"
#include "gameserver/Company.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_23.h"

class Chest;
class RankRewards;

// The ranking of a mode in which players fight copies of each other, as one player sees it. `function` is the mode's
// FunctionIDS, such as Arena or Ring. New players start at the bottom, below the bots. A player who beats a
// better-ranked one swaps ranks with that player.
class Ladder {
public:
	enum Refusal : uint8_t { none, TOO_SOON, NO_TIMES, MOVED, FIGHTS };
	enum Purchase : uint8_t { bought, LIMIT, NO_GOLD };
	static constexpr int REST = 300, TIMES = 5; // seconds between fights; extra fights that can be bought per day
	static constexpr int PRICE = 20, CALM = 50; // in gold: for an extra fight, for ending the cooldown

	Ladder(Player &player, int function) : player(player), function(function), his(player.its<Records>()[function]) {}

	int rank() const { return rankOf(player.id); }
	int rankOf(ObjId who) const; // the last rank + 1 if this player isn't in the ranking
	ObjId at(int rank) const; // 0 if there is no such rank
	// The ranks of `number` opponents to choose from. Batch 1 starts just above the player's rank, higher batches offer
	// better-ranked opponents.
	std::vector<int> offered(int number, int batch) const;
	// The attributes of the fighter at this rank. Real players have their own. Bots have those of a hero one to three
	// levels below this player; the first ranks are the strongest.
	DATA_BATTLE_ATTR strengthOf(int rank) const;
	// Seconds until the player may fight again. Rounded down: the last, incomplete second no longer prevents a fight.
	int rest() const { return std::max(0.0, his.rested - the<WallClock>().now()); }
	int times() const { return player.today<ModeTimes>().left[function]; }
	int buysLeft() const; // for today; in the arena, VIPs can buy more extra fights
	Purchase buy();
	bool calm(); // ends the cooldown for gold; false if the player has too little

	template <class Defender> Defender describe(int rank) const
	{
		const auto it = playerOf(player.server, at(rank));
		const auto &role = it->role.ga;
		return {.rank = rank,
				.player_id = it->id,
				.name = role.name,
				.career = role.career,
				.gender = role.gender,
				.level = int16_t(role.lv),
				.power = strengthOf(rank).power};
	}
	// Starts a fight, or returns the reason why the player can't fight.
	template <class Accepted> Accepted challenge(ObjId whom)
	{
		const auto other = playerOf(player.server, whom);
		if(const auto refusal = refuse(other.get()))
			return {.ret = refusal};
		his.against = whom;
		his.began = the<WallClock>().now();
		const auto &role = other->role.ga;
		const int place = rankOf(whom);
		Accepted accepted{.cipher_key = ++his.key,
						  .rank = place,
						  .defender_id = whom,
						  .defender_name = role.name,
						  .defender_career = role.career,
						  .defender_gender = role.gender,
						  .defender_level = int16_t(role.lv),
						  .defender_wing_id = role.wing_id};
		accepted.defender_shining_weapon_id = role.shining_weapon;
		accepted.defender_battle_attr = strengthOf(place);
		accepted.defender_skill_infos = skillsOf(*other);
		return accepted;
	}
	bool settle(int key, bool won); // false if no fight with this key is running
	template <class Report> std::vector<Report> reports() const
	{
		std::vector<Report> all;
		for(auto &it : his.reports)
			all.push_back({.time = it.time,
						   .defender_id = it.defender_id,
						   .defender_name = it.defender_name,
						   .fight_flag = it.fight_flag,
						   .fight_result = it.fight_result,
						   .old_rank = it.old_rank,
						   .new_rank = it.new_rank});
		return all;
	}
	int unread() const { return his.unread; }
	void read() { his.unread = 0; }

	// Once a day, from this hour on, a new reward for the player's rank can be claimed. At the same time the player is
	// attacked by the bot that ranks next below, if there is one.
	bool hasNews(int hour); // whether there was a new daily reward or a challenge since the last call
	int wageRank() const { return wageState() ? his.wageRank : rank(); }
	int wageState() const { return his.wageRank ? his.taken ? 2 : 1 : 0; }
	std::vector<DATA_REWARD_ITEM> takeWage(const RankRewards &rewards); // empty if there is no reward to claim
	static void keep(Player &player, Chest &chest); // saves or restores the player's ranks, reports and rewards

private:
	struct Record {
		int key = 0; // of the latest fight
		ObjId against; // the opponent; empty if no fight is running
		double began = 0;
		double rested = 0; // when the player may fight again, on the wall clock
		std::vector<DATA_ARENA_REPORT> reports; // the latest first
		int unread = 0;
		bool challenged = false; // whether another player has attacked since the client was last notified
		int day = 0, wageRank = 0; // day and rank of the latest daily reward
		bool taken = false;
		int place = 0; // the saved rank, restored when the server starts
	};
	using Records = std::map<int, Record>;

	std::vector<ObjId> &places() const; // everybody's ids, sorted by rank
	Refusal refuse(const Player *other) const;
	bool fights(ObjId who) const; // whether this player is in a fight right now, as challenger or defender
	bool payDay(int hour);
	void report(ObjId other, bool mine, bool won, int before);
	void beChallenged();

	Player &player;
	const int function;
	Record &his;
};
