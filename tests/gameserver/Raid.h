#pragma once
#include "core/WallClock.h"
#include "gameserver/Battle.h"

// Many against one boss, in a battle that the server decides: who fights him, and how much harm each has done. Whom
// nobody plays fights by himself.
class Raid {
public:
	static constexpr ObjId BOSS{5200001};
	struct Boss {
		int monster, level;
		double heroes, seconds; // of that level, and how long he stands against them
	};
	struct Harm {
		int16_t rank;
		const DATA_SCENE_USER *who;
		int hurt, rate; // of all, in hundredths of a percent
	};

	Raid(GameServer &server, ObjId scene);

	void bring(DATA_SCENE_USER who, std::vector<DATA_SKILL_INFO> skills); // whom nobody plays
	void enter(Player &player);
	void begin(const Boss &boss);
	void end(); // nobody hurts anybody any more
	bool isOn() const { return begun && !over; }
	bool isOver() const { return over; }

	int64_t raise(ObjId fallen); // his life from now on
	std::map<ObjId, double> fallen; // since
	std::function<void()> bossFell;
	bool isPlayed(ObjId who) const { return played(who); }
	Player *played(ObjId who) const; // null when nobody does
	void hand(ObjId who, int rank, const std::vector<DATA_REWARD_ITEM> &share) const; // by mail when he has gone
	static void post(Player &to, int rank, const std::vector<DATA_REWARD_ITEM> &share);

	std::vector<Harm> harm() const; // the most first
	ObjId lastHit;
	int64_t life = 0;

	// Each second, as each fighter sees it.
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
		std::vector<DATA_SKILL_INFO> skills; // of whom nobody plays
		int64_t hurt = 0;
	};
	void hits(const SCMD12010 &hit);

	GameServer &server;
	std::map<ObjId, Fighter> people;
	double toldAt = 0;
	bool begun = false, over = false;
};
