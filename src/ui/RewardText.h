#pragma once
#include "config/Notations.h"
#include "ui/widgets/Markup.h"

class Label;
class Node;

// A reward, price or drop. Converts from the records of tables (RewardEntry) and messages (DATA_REWARD_ITEM):
//
//	showRewardMsg(line.reward_items);
//	showGoodTips(row.reward, node("nodeReward"));
struct RewardItem {
	int type = 0; // RewardType
	int num = 0;
	int goods_id = 0; // only for goods

	RewardItem(int type, int num, int goodsId = 0) : type(type), num(num), goods_id(goodsId) {}
	template <class Record>
	requires requires(const Record &record) { record.goods_id + record.num + record.type; }
	RewardItem(const Record &record) : RewardItem(record.type, record.num, record.goods_id) {}
	bool operator==(const RewardItem &) const = default;
};

struct RewardItems : std::vector<RewardItem> {
	using std::vector<RewardItem>::vector;
	template <class Record> RewardItems(const std::vector<Record> &list) : vector(list.begin(), list.end()) {}
};

// Replaces goods that differ by career with those for the player's career. Functions that name or draw a reward do this
// themselves.
RewardItem adaptToPlayerCareer(RewardItem item);

// Returns the entries that apply to every career, and those for the given one. Not for tables in which the fourth
// number of an entry is a weight instead of a career.
RewardItems rewardsStrToRewardItems(const std::vector<RewardEntry> &entries, int career = 0);
RewardItems rewardsStrToRewardItems(std::string_view text, int career = 0); // for the format, see parseRewards
RewardItems merge_rewards(const std::vector<RewardItems> &lists); // adds up the amounts of equal rewards

// These four return "铜钱", "铜钱X300", "300铜钱" and "铜钱 X 300"; the second and third are coloured. For goods, the
// name always comes first.
std::string translateRewardItemToString(const RewardItem &item);
Markup translateRewardItemToHtmlText(const RewardItem &item);
Markup translateRewardItemToHtmlText1(const RewardItem &item);
std::shared_ptr<Label> translateRewardItemToTtf(const RewardItem &item);
// One line of names and amounts, centred on the parent's position.
std::shared_ptr<Node> translateRewardItemsToTipsNode(const std::string &prefix, const RewardItems &items);

int getGoodsType(int goodsId); // a GoodType
std::string getGoodName(int goodsId);
Markup getGoodNameHtml(int goodsId, int num);
std::string getCurrencyName(int type); // the name of a RewardType; that of coins if unknown
