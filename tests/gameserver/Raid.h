#pragma once
#include "core/WallClock.h"
#include "gameserver/Battle.h"

// A fight of many players against one boss, calculated by the server. Records the participants and how much damage each
// of them does. Bots fight by themselves.
class Raid {
public:
	static constexpr ObjId BOSS{5200001};
	struct Boss {
		int monster, level;
		// The boss gets so much life that this many heroes of its level need this many seconds to beat it.
		double heroes, seconds;
	};
	struct DamageRank {
		int16_t rank;
		const DATA_SCENE_USER *who;
		int hurt, rate; // rate: the share of all damage, in 0.01 %
	};

	Raid(GameServer &server, ObjId scene);

	void addBot(DATA_SCENE_USER bot, std::vector<DATA_SKILL_INFO> skills);
	void addPlayer(Player &player);
	void startFight(const Boss &boss);
	void endFight(); // later hits don't count
	bool isRunning() const { return begun && !over; }
	bool isOver() const { return over; }

	int64_t revive(ObjId fallenId); // returns the new life
	std::map<ObjId, double> defeated; // the defeated fighters, each with the time of the defeat
	std::function<void()> onBossDefeated;
	bool isHuman(ObjId fighterId) const { return playerInFight(fighterId); }
	Player *playerInFight(ObjId fighterId) const; // null for bots, and for players who have left
	// Gives a participant the rewards, by mail if the player has left.
	void giveOrMailRewards(ObjId fighterId, int rank, const std::vector<DATA_REWARD_ITEM> &rewards) const;
	static void mailRewards(Player &player, int rank, const std::vector<DATA_REWARD_ITEM> &rewards);

	std::vector<DamageRank> damageRanking() const; // the highest damage first
	ObjId lastAttacker;
	int64_t bossLife = 0;

	// Sends the damage ranking to every player, at most once a second.
	template <ServerMessage Told> void sendDamageRanking()
	{
		if(const double now = the<WallClock>().now(); now < rankingSentAt + 1)
			return;
		else
			rankingSentAt = now;
		constexpr size_t MAX_ROWS = 10;
		const auto ranks = damageRanking();
		Told ranking;
		ranking.boss_hp = bossLife;
		for(auto &it : ranks)
			if(ranking.rank_list.size() < MAX_ROWS)
				ranking.rank_list.push_back({it.rank, it.who->name, it.hurt, it.rate});
		for(Player *player : battle->allPlayers()) {
			const auto own =
				std::ranges::find(ranks, player->id, [](const DamageRank &ownRank) { return ownRank.who->player_id; });
			const DamageRank ownRank = own == ranks.end() ? DamageRank() : *own;
			ranking.rank = ownRank.rank;
			ranking.hurt = ownRank.hurt;
			ranking.hurt_rate = ownRank.rate;
			player->push(ranking);
		}
	}

	const std::shared_ptr<Battle> battle;

private:
	struct Fighter {
		DATA_SCENE_USER looks;
		std::vector<DATA_SKILL_INFO> skills; // only set for bots
		int64_t hurt = 0;
	};
	void onHit(const MonsterHurt &hit);

	GameServer &server;
	std::map<ObjId, Fighter> fighters;
	double rankingSentAt = 0;
	bool begun = false, over = false;
};
