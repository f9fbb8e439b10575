#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_45.h"
#include "ui/RewardText.h"
#include <map>

struct CampWarResourceRow;

// A vein of the player's: somebody digs there, or what was dug waits.
struct Vein {
	Vein() = default;
	explicit Vein(const DATA_CAMP_WAR_EXPLOIT_INFO &told) : told(told), left(told.exploit_left_time) {}

	DATA_CAMP_WAR_EXPLOIT_INFO told;
	TimeLeft left; // until all is dug
};

// Somebody else's vein that the scouts have found.
struct CampWarTarget : DATA_CAMP_WAR_TARGET_INFO {
	CampWarTarget(const DATA_CAMP_WAR_TARGET_INFO &told) : DATA_CAMP_WAR_TARGET_INFO(told), left(told.attack_left_time)
	{
	}
	bool stays() const { return attack_left_time < 0; } // however long one waits
	TimeLeft left;
};

struct CampWarData {
	std::map<int, Vein> veins; // by resource
	std::optional<CampWarTarget> target;
	int search_cost = 0; // in coins
	int command_card_num = 0, command_card_buy_times = 0;
	TimeLeft nextCard;
	std::vector<DATA_REWARD_ITEM> rob_rewards; // of a won fight, to be taken
};

// What the camp war's screen turns over, one after the other.
struct CampWarPage {
	enum Kind { main = 1, exploit, rob, exploitReward, robReward };
	Kind kind;
	int resource = 0;
	bool operator==(const CampWarPage &) const = default;
};
std::vector<CampWarPage> pagesOf(const CampWarData &data);

// What a vein has yielded after so many seconds.
RewardItems yieldOf(const CampWarResourceRow &row, double seconds);
int sumOf(const RewardItems &items, int type);

// What became of an attack, and how long ago.
Markup describe(const DATA_DEFENSE_LOG &attack);
