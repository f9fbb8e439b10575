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

	int64_t revive(ObjId fighterId); // returns the new life
	void reviveBotsAfter(double seconds); // revives the bots who were defeated at least this long ago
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
	template <ServerMessage Ranking> void sendDamageRanking()
	{
		constexpr double MIN_INTERVAL_SECONDS = 1;
		const double time = the<WallClock>().now();
		if(time < rankingSentAt + MIN_INTERVAL_SECONDS)
			return;
		rankingSentAt = time;

		constexpr size_t MAX_ROWS = 10;
		const auto ranks = damageRanking();
		Ranking message;
		message.boss_hp = bossLife;
		for(size_t i = 0; i < std::min(ranks.size(), MAX_ROWS); i++)
			message.rank_list.push_back({ranks[i].rank, ranks[i].who->name, ranks[i].hurt, ranks[i].rate});

		for(Player *player : battle->allPlayers()) {
			DamageRank ownRank{}; // zeros for a player who hasn't done any damage
			for(auto &rank : ranks)
				if(rank.who->player_id == player->id)
					ownRank = rank;
			message.rank = ownRank.rank;
			message.hurt = ownRank.hurt;
			message.hurt_rate = ownRank.rate;
			player->push(message);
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
	void onDefeated(const FighterDied &death);

	GameServer &server;
	std::map<ObjId, Fighter> fighters;
	double rankingSentAt = 0;
	bool begun = false, over = false;
};
