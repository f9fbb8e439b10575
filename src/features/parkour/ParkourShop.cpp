#include "features/parkour/ParkourShop.h"
#include "engine/Controls.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

namespace {
constexpr int TIERS[] = {25, 35, 45}; // levels of the three tiers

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
	Tab({.items = nodes<MenuItem>({"btnPrimary", "btnMiddle", "btnExpert"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3"}),
		 .views = nodes({"nodeBg1", "nodeBg2", "nodeBg3"})});
}

void ParkourShop::refreshShop()
{
	int page = 0;
	for(int level : TIERS) {
		auto &list = List<ParkourWare>::createIn(
			node("nodeBg" + std::to_string(++page)),
			{.repeat_x = 3, .repeat_y = 3, .direction = DIRECTION_VERTICAL, .enable_click = false});
		list.renderItemHandler = renderWare;
		std::vector<ParkourWare> tier;
		for(auto &ware : goods)
			if(ware.level == level)
				tier.push_back(ware);
		list.set_data(tier);
	}
}
