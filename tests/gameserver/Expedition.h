#pragma once
#include "net/messages/Records.h"
#include "net/messages/pt_12.h"
#include <map>
#include <set>

// How far a role's generals have come, and what it has cost: player.its<March>().
struct March {
	struct Wounds {
		double life = 1; // a share of the whole, since he may grow meanwhile
		int cd = 0;
	};
	std::map<int, Wounds> generals; // by their rows
	struct Barrier {
		std::map<int, int64_t> life; // of defenders who were hurt
		ExpeditionReward::Value box{};
		DATA_REWARD_ITEM found{}; // what was in it besides what is sure
	};
	std::map<int, Barrier> barriers;
	std::set<int> everPassed;
	std::vector<int> team; // who marched last
	int fights = 0; // the barrier that is fought for, 0 for none
};
