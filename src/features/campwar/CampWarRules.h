#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_45.h"
#include "ui/RewardText.h"
#include <map>

struct CampWarResourceRow;

// One of the player's veins. It is being mined, or its yield can be collected.
struct Vein {
	Vein() = default;
	explicit Vein(const DATA_CAMP_WAR_EXPLOIT_INFO &info) : info(info), miningTimeLeft(info.exploit_left_time) {}

	DATA_CAMP_WAR_EXPLOIT_INFO info;
	TimeLeft miningTimeLeft;
};

// A vein of another player, found by a search.
struct CampWarTarget : DATA_CAMP_WAR_TARGET_INFO {
	CampWarTarget(const DATA_CAMP_WAR_TARGET_INFO &info)
		: DATA_CAMP_WAR_TARGET_INFO(info), attackTimeLeft(info.attack_left_time)
	{
	}
	bool hasNoTimeLimit() const { return attack_left_time < 0; }
	TimeLeft attackTimeLeft;
};

struct CampWarData {
	std::map<int, Vein> veins; // the player's veins, by resource id
	std::optional<CampWarTarget> target;
	int search_cost = 0; // in coins
	int command_card_num = 0, command_card_buy_times = 0;
	TimeLeft nextCard;
	std::vector<DATA_REWARD_ITEM> rob_rewards; // loot of a won fight that the player hasn't collected yet
};

// A page of CampWarUI. `resource` is the resource id of its vein, or 0 for a page without a vein.
struct CampWarPage {
	enum Kind { main = 1, exploit, rob, exploitReward, robReward };
	Kind kind;
	int resource = 0;
	bool operator==(const CampWarPage &) const = default;
};
std::vector<CampWarPage> listCampWarPages(const CampWarData &data);

// The yield of a vein after mining for this many seconds.
RewardItems calculateYield(const CampWarResourceRow &row, double miningSeconds);
int sumRewardsOfType(const RewardItems &items, int type);

// Describes the result of an attack, and how long ago it was.
Markup describeAttack(const DATA_DEFENSE_LOG &attack);
