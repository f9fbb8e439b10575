#pragma once
#include "net/messages/Records.h"
#include "net/messages/pt_12.h"
#include <map>
#include <set>

// The state of a player's expedition.
struct March {
	struct Wounds {
		double life = 1; // as a fraction, since the general's full life may grow meanwhile
		int cd = 0; // cooldown of the special skill
	};
	std::map<int, Wounds> generals; // by the id of their table row
	struct Barrier {
		std::map<int, int64_t> life; // remaining life of wounded defenders, by monster id
		ExpeditionReward::Value box{};
		DATA_REWARD_ITEM found{}; // the random reward in the box
	};
	std::map<int, Barrier> barriers;
	std::set<int> everPassed;
	std::vector<int> team; // generals of the last fight
	int fights = 0; // barrier of the current fight, 0 for none
};
