#pragma once
#include "config/Notations.h"
#include "ui/widgets/Markup.h"

class Label;
class Node;

// Something gained, paid or dropped, as tables (RewardEntry) and messages (DATA_REWARD_ITEM) tell it alike:
//
//	showRewardMsg(line.reward_items);
//	showGoodTips(row.reward, node("nodeReward"));
struct RewardItem {
	int type = 0; // RewardType
	int num = 0;
	int goods_id = 0; // of goods only

	RewardItem(int type, int num, int goodsId = 0) : type(type), num(num), goods_id(goodsId) {}
	template <class Told>
	requires requires(const Told &told) { told.goods_id + told.num + told.type; }
	RewardItem(const Told &told) : RewardItem(told.type, told.num, told.goods_id) {}
	bool operator==(const RewardItem &) const = default;
};

struct RewardItems : std::vector<RewardItem> {
	using std::vector<RewardItem>::vector;
	template <class Told> RewardItems(const std::vector<Told> &list) : vector(list.begin(), list.end()) {}
};

// What the goods of a reward are for the player's own career. Whatever names or draws a reward sees to it itself.
RewardItem forMyCareer(RewardItem item);

// The entries for every career and for this one. Where the fourth number is a weight, use the list as it is.
RewardItems rewardsStrToRewardItems(const std::vector<RewardEntry> &entries, int career = 0);
RewardItems rewardsStrToRewardItems(std::string_view text, int career = 0); // see rewardList
RewardItems merge_rewards(const std::vector<RewardItems> &lists); // alike ones become one

// "铜钱", "铜钱X300" and "300铜钱", coloured by quality. Goods are always named first.
std::string translateRewardItemToString(const RewardItem &item);
Markup translateRewardItemToHtmlText(const RewardItem &item);
Markup translateRewardItemToHtmlText1(const RewardItem &item);
std::shared_ptr<Label> translateRewardItemToTtf(const RewardItem &item);
// One line of names and numbers round the middle of its parent.
std::shared_ptr<Node> translateRewardItemsToTipsNode(const std::string &prefix, const RewardItems &items);

std::string getGoodName(int goodsId);
Markup getGoodNameHtml(int goodsId, int num);
std::string getCurrencyName(int type); // a RewardType; coins for what is no currency
