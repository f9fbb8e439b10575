#include "features/camp/CampBusinessUI.h"
#include "config/tables/CampCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/camp/CampController.h"
#include "features/camp/CampEvents.h"
#include "ui/Icons.h"

namespace {
void renderGood(ListItem &cell, int id)
{
	const CampBusinessRow *row = the<CampCfg>().get_base_business_by_id(id);
	const GoodsRow *its = row ? the<GoodsCfg>().get(row->goods_id) : nullptr;
	if(!its)
		return;
	Layout &form = cell.load("ui/camp/npc_shangren_item",
							 {{"menuItemBuy", [](int id, Node &) { the<CampController>().buy_business_good(id); }}});
	const bool bought = the<CampController>().get_bgoods_bought_list().contains(id);
	auto &button = form.node<MenuItem>("btnBuy");
	button.tag = id;
	button.setEnabled(!bought);
	form.node<Label>("ttfBuy").setText(bought ? "已购买" : "购买");
	form.node<Label>("ttfGoodName").setText(its->goods_name);
	form.node<Label>("ttfGoodPrice")
		.setText(std::to_string(row->currency_num) + text("currency_type_" + std::to_string(row->currency_type)));
	const auto icon = createGoodIcon(row->goods_id, {.size = {70, 70}});
	icon->addCornerText(std::to_string(row->num), Color::WHITE, 1, -1);
	form.node("nodeGoodImg").add(icon);
}
}

std::vector<int> CampBusinessUI::onPullData()
{
	the<CampController>().query_business_goods_info();
	return replyCommandNumbers<SCMD45017>();
}

void CampBusinessUI::initUI()
{
	constexpr float EDGE = 10;
	const Size room = node("bgGoodList").size();
	goods = &List<uint8_t>::createIn(node("nodeGoodList"), {.width = room.width - EDGE,
															.height = room.height,
															.repeat_x = 2,
															.repeat_y = 3,
															.enable_click = false,
															.align_page = true});
	goods->renderItemHandler = [](ListItem &cell, uint8_t id) { renderGood(cell, id); };
	keepSubscription(the<Event>().Register(ON_CAMP_BUSINESS_GOODS_REFRESH, [this] { refresh(); }));
}

void CampBusinessUI::refresh()
{
	goods->set_data(the<CampController>().get_business_goods());
}
