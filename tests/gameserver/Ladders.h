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

// A ladder of duels against copies of others, by its FunctionIDS, as one player sees it. Everybody who plays begins at
// its lower end, below the company. Who beats a better one takes his place.
class Ladder {
public:
	enum Refusal : uint8_t { none, TOO_SOON, NO_TIMES, MOVED, FIGHTS };
	enum Purchase : uint8_t { bought, LIMIT, NO_GOLD };
	static constexpr int REST = 300, TIMES = 5; // seconds between fights; that can be bought a day
	static constexpr int PRICE = 20, CALM = 50; // gold: of one more fight, of no rest

	Ladder(Player &player, int function) : player(player), function(function), his(player.its<Records>()[function]) {}

	int rank() const { return rankOf(player.id); }
	int rankOf(ObjId who) const; // behind all others for who has never come
	ObjId at(int rank) const; // 0 for nobody
	std::vector<int> offered(int number, int batch) const; // ranks, the nearest above him first to come
	// Of who is played his own; else the better the place, the stronger, within what the player's level allows.
	DATA_BATTLE_ATTR strengthOf(int rank) const;
	int rest() const { return std::max(0.0, his.rested - the<WallClock>().now()); }
	int times() const { return player.today<ModeTimes>().left[function]; }
	int buysLeft() const; // today; VIPs may buy more of the arena's
	Purchase buy(); // one more fight
	bool calm(); // no more rest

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
	// Lets him fight, or says why not.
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
	bool settle(int key, bool won); // false when no such fight is on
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

	// What his place is worth waits for him once a day, from this hour on. Somebody has challenged him meanwhile.
	bool hasNews(int hour); // his pay has just come, or somebody has fought his copy
	int wageRank() const { return wageState() ? his.wageRank : rank(); }
	int wageState() const { return his.wageRank ? his.taken ? 2 : 1 : 0; }
	std::vector<DATA_REWARD_ITEM> takeWage(const RankRewards &rewards); // nothing when none waits
	static void keep(Player &player, Chest &chest); // his places and what they are worth, until another day

private:
	struct Record {
		int key = 0; // of the fight that is on, and with whom
		ObjId against;
		double began = 0;
		double rested = 0; // when he may fight again
		std::vector<DATA_ARENA_REPORT> reports; // the latest first
		int unread = 0;
		bool challenged = false; // and not told yet
		int day = 0, wageRank = 0; // when he was paid last, for what place
		bool taken = false;
		int place = 0; // where he stood when the server was closed
	};
	using Records = std::map<int, Record>;

	std::vector<ObjId> &places() const; // from the first
	Refusal refuse(const Player *other) const;
	bool fights(ObjId who) const; // he or his copy, just now
	bool payDay(int hour);
	void report(ObjId other, bool mine, bool won, int before);
	void beChallenged();

	Player &player;
	const int function;
	Record &his;
};
