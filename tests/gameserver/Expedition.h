#pragma once
#include "net/messages/Records.h"
#include "net/messages/pt_12.h"
#include <map>
#include <set>

struct ExpeditionState {
	struct Wounds {
		double remainingShare = 1; // as a fraction, since the general's full life may grow meanwhile
		int skillCooldown = 0;
	};
	std::map<int, Wounds> wounds; // by the id of the general's table row
	struct Barrier {
		std::map<int, int64_t> defenderLife; // remaining life of wounded defenders, by monster id
		ExpeditionReward::Value box{};
		DATA_REWARD_ITEM randomReward{};
	};
	std::map<int, Barrier> barriers;
	std::set<int> everPassed;
	std::vector<int> lastTeam; // generals of the last fight
	int currentBarrier = 0; // barrier of the current fight, 0 for none
};
