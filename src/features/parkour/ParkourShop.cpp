/*
 * Sorts the goods into three pages by level and connects each page with a tab. The goods and the
 * player's points are members of the screen, and nothing is requested here.
 */
#include "features/parkour/ParkourShop.h"
#include "engine/Controls.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

namespace {
void renderWare(ListItem &cell, const ParkourWare &ware)
{
	// The button does nothing, since the server doesn't sell these goods yet.
	Layout &form = cell.load("ui/parkour/shop_item", {{"onBuy", withClickSound([] {})}});
	showGoodTips({RewardItem(RewardType::eGoods, 1, ware.goods_id)}, form.node("nodeIcon"));
	form.node<Label>("ttfName").setText(ware.goods_name);
	form.node<Label>("ttfPoints").setText(std::to_string(ware.points));
}
}

void ParkourShop::initUI()
{
	node<Label>("ttfMyScore").setText(std::to_string(points));
	refreshShop();
	// The position links a tab with its label and page, so the three lists must keep the same
	// order. Another tier needs an entry in each of them and in `TIERS`.
	Tab({.items = nodes<MenuItem>({"btnPrimary", "btnMiddle", "btnExpert"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3"}),
		 .views = nodes({"nodeBg1", "nodeBg2", "nodeBg3"})});
}

void ParkourShop::refreshShop()
{
	constexpr struct {
		int level;
		const char *page;
	} TIERS[] = {{25, "nodeBg1"}, {35, "nodeBg2"}, {45, "nodeBg3"}};
	for(auto &tier : TIERS) {
		auto &list = List<ParkourWare>::createIn(
			node(tier.page), {.repeat_x = 3, .repeat_y = 3, .direction = DIRECTION_VERTICAL, .enable_click = false});
		list.renderItemHandler = renderWare;
		std::vector<ParkourWare> goodsOfTier;
		// The level has to match exactly: a ware of level 35 goes to the second page, but one of
		// level 30 would appear on none.
		for(auto &ware : goods)
			if(ware.level == tier.level)
				goodsOfTier.push_back(ware);
		list.set_data(goodsOfTier);
	}
}
