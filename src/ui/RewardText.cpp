/*
 * Turns rewards into plain text, coloured markup or labels, and filters and merges lists of them.
 * Goods take their name and colour from the goods table, while other types take their name from
 * findRewardKind and are golden when coloured. The functions that write out a RewardItem first
 * adapt its goods id to the player's career, whereas getGoodName and getGoodNameHtml use the id as
 * it is given.
 */
#include "ui/RewardText.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "ui/Formats.h"
#include "ui/RewardKinds.h"
#include "ui/widgets/Palette.h"

namespace {
enum class Order { nameFirst, countFirst };

const GoodsRow *findRewardGoods(int goodsId)
{
	const GoodsRow *row = the<GoodsCfg>().get(goodsId);
	if(!row)
		cclog("unknow goods id %d", goodsId);
	return row;
}

// For 50 of a kind named "Coin", nameFirst gives "CoinX50" and countFirst gives "50Coin". Goods
// ignore `order` and put the name first. Kinds that aren't counted show the name alone.
Markup formatReward(const RewardItem &item, Order order)
{
	const RewardItem playerItem = adaptToPlayerCareer(item);
	if(playerItem.type == RewardType::eGoods)
		return getGoodNameHtml(playerItem.goods_id, playerItem.num);

	const RewardKind *kind = findRewardKind(playerItem.type);
	if(!kind)
		return markup("common.unknow_reward");
	if(!kind->counted)
		return markup(kind->name);
	const std::string count = std::to_string(playerItem.num), name = text(kind->name);
	return colorByQuality(GoodQuality::GOLDEN, order == Order::countFirst ? count + name : name + "X" + count);
}
}

RewardItem adaptToPlayerCareer(RewardItem item)
{
	item.goods_id = goodsIdForCareer(item.goods_id, the<RoleController>().get_career());
	return item;
}

// An entry with career 0 is for everyone. With `career` 2, entries for careers 0, 1 and 2 are
// reduced to the first and the last. The parameter only filters: goods ids are adapted to the
// player's own career, whichever one is passed.
RewardItems rewardsStrToRewardItems(const std::vector<RewardEntry> &entries, int career)
{
	RewardItems items;
	for(auto &entry : entries)
		if(entry.career == 0 || entry.career == career)
			items.push_back(adaptToPlayerCareer(entry));
	return items;
}

RewardItems rewardsStrToRewardItems(std::string_view text, int career)
{
	return rewardsStrToRewardItems(parseRewards(text), career);
}

// Adds up the amounts of equal rewards and keeps the order in which they first appear: {10 coins,
// 5 gold} and {20 coins} become {30 coins, 5 gold}. Both type and goods id must match, because
// different goods share one type.
RewardItems merge_rewards(const std::vector<RewardItems> &lists)
{
	RewardItems merged;
	for(auto &list : lists)
		for(auto &item : list) {
			const auto isSameReward = [&](const RewardItem &mergedItem) {
				return mergedItem.type == item.type && mergedItem.goods_id == item.goods_id;
			};
			const auto sameReward = std::find_if(merged.begin(), merged.end(), isSameReward);
			if(sameReward == merged.end())
				merged.push_back(item);
			else
				sameReward->num += item.num;
		}
	return merged;
}

std::string translateRewardItemToString(const RewardItem &item)
{
	// Goods must branch off here, as findRewardKind has no row for them.
	if(item.type == RewardType::eGoods)
		return getGoodName(adaptToPlayerCareer(item).goods_id);
	const RewardKind *kind = findRewardKind(item.type);
	return text(kind ? kind->name : "common.unknow_reward");
}

Markup translateRewardItemToHtmlText(const RewardItem &item)
{
	return formatReward(item, Order::nameFirst);
}

Markup translateRewardItemToHtmlText1(const RewardItem &item)
{
	return formatReward(item, Order::countFirst);
}

std::shared_ptr<Label> translateRewardItemToTtf(const RewardItem &item)
{
	return std::make_shared<Label>(translateRewardItemToString(item) + " X " + std::to_string(item.num), 20);
}

std::shared_ptr<Node> translateRewardItemsToTipsNode(const std::string &prefix, const RewardItems &items)
{
	auto line = std::make_shared<Node>();
	Size size;
	const auto addText = [&](const std::string &text, Rgb color) {
		auto &label = line->addNew<Label>(text, TextStyle{.size = 25, .outline = 1.6f});
		label.setColor(colorOnDarkBackground(color));
		label.setAnchor({0, 0.5f});
		// The width so far is the left edge of the next label. Labels 40 and 60 wide start at 0
		// and 40 and give a line of 100, which is then moved by -50 to centre it on its parent's
		// origin.
		label.setPosition(size.width, 0);
		size = {size.width + label.size().width, label.size().height};
	};

	for(auto &item : items) {
		// Comparing addresses rather than values gives a later item that equals the first one a
		// separator, not the prefix again.
		const bool isFirst = &item == &items.front();
		addText(isFirst ? prefix : "、", Color::WHITE);
		const GoodsRow *goods = the<GoodsCfg>().get(adaptToPlayerCareer(item).goods_id);
		addText(translateRewardItemToString(item) + "×" + std::to_string(item.num),
				goods ? getRGBColorByQuality(goods->color) : Color::GOLDEN);
	}
	line->setSize(size);
	line->setPosition(-size.width / 2, 0);
	return line;
}

// Integer division drops the last six digits, so 12345678 gives 12.
int getGoodsType(int goodsId)
{
	return goodsId / 1000000; // the first two of eight digits
}

std::string getGoodName(int goodsId)
{
	const GoodsRow *row = findRewardGoods(goodsId);
	return row ? row->goods_name : text("common.unknow_reward");
}

Markup getGoodNameHtml(int goodsId, int num)
{
	const GoodsRow *row = findRewardGoods(goodsId);
	if(!row)
		return markup("common.unknow_reward");
	return colorByQuality(row->color, row->goods_name + "X" + std::to_string(num));
}

std::string getCurrencyName(int type)
{
	const RewardKind *kind = findRewardKind(type);
	return text(kind ? kind->name : "common.coin");
}
