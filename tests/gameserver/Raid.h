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
		// Sets the boss's life: `heroes` heroes of this level need this many seconds to beat it.
		double heroes, seconds;
	};
	struct Harm {
		int16_t rank;
		const DATA_SCENE_USER *who;
		int hurt, rate; // rate: the share of all damage, in 0.01 %
	};

	Raid(GameServer &server, ObjId scene);

	void bring(DATA_SCENE_USER who, std::vector<DATA_SKILL_INFO> skills);
	void enter(Player &player);
	void begin(const Boss &boss);
	void end(); // stops the fight; later hits don't count
	bool isOn() const { return begun && !over; }
	bool isOver() const { return over; }

	int64_t raise(ObjId fallen); // revives a fighter and returns the new life
	std::map<ObjId, double> fallen; // defeated fighters, with the time of their defeat
	std::function<void()> bossFell;
	bool isPlayed(ObjId who) const { return played(who); }
	Player *played(ObjId who) const; // null for bots, and for players who have left
	// Gives a participant the rewards, by mail if the player has left.
	void hand(ObjId who, int rank, const std::vector<DATA_REWARD_ITEM> &share) const;
	static void post(Player &to, int rank, const std::vector<DATA_REWARD_ITEM> &share);

	std::vector<Harm> harm() const; // sorted by damage, the highest first
	ObjId lastHit;
	int64_t life = 0;

	// Sends the damage ranking to every player, at most once a second.
	template <ServerMessage Told> void tellHarm()
	{
		if(const double now = the<WallClock>().now(); now < toldAt + 1)
			return;
		else
			toldAt = now;
		constexpr size_t TOLD = 10;
		const auto ranks = harm();
		Told told;
		told.boss_hp = life;
		for(auto &it : ranks)
			if(told.rank_list.size() < TOLD)
				told.rank_list.push_back({it.rank, it.who->name, it.hurt, it.rate});
		for(Player *player : battle->everybody()) {
			const auto own = std::ranges::find(ranks, player->id, [](const Harm &its) { return its.who->player_id; });
			const Harm its = own == ranks.end() ? Harm() : *own;
			told.rank = its.rank;
			told.hurt = its.hurt;
			told.hurt_rate = its.rate;
			player->push(told);
		}
	}

	const std::shared_ptr<Battle> battle;

private:
	struct Fighter {
		DATA_SCENE_USER looks;
		std::vector<DATA_SKILL_INFO> skills; // only set for bots
		int64_t hurt = 0;
	};
	void hits(const SCMD12010 &hit);

	GameServer &server;
	std::map<ObjId, Fighter> people;
	double toldAt = 0;
	bool begun = false, over = false;
};
