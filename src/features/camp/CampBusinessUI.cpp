/*
 * Lists the pedlar's goods, each with its price, amount, icon and a button to buy it. The stock
 * and the purchases live in CampController; this screen asks for them when it opens and fills the
 * list again on ON_CAMP_BUSINESS_GOODS_REFRESH, which follows both a new stock and a successful
 * purchase.
 */
#include "features/camp/CampBusinessUI.h"
#include "config/tables/CampCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/camp/CampController.h"
#include "features/camp/CampEvents.h"
#include "ui/Icons.h"

namespace {
void renderGood(ListItem &cell, int businessId)
{
	const CampBusinessRow *row = the<CampCfg>().get_base_business_by_id(businessId);
	// An id without a row in either table leaves its cell empty.
	const GoodsRow *goods = row ? the<GoodsCfg>().get(row->goods_id) : nullptr;
	if(!goods)
		return;

	Layout &layout = cell.load("ui/camp/npc_shangren_item",
							   {{"menuItemBuy", [](int id, Node &) { the<CampController>().buy_business_good(id); }}});
	// Bought goods stay in the list with a disabled button. The tap itself changes nothing here:
	// the button is redrawn once the server has confirmed the purchase.
	const bool isBought = the<CampController>().get_bgoods_bought_list().contains(businessId);
	auto &button = layout.node<MenuItem>("btnBuy");
	button.tag = businessId;
	button.setEnabled(!isBought);
	layout.node<Label>("ttfBuy").setText(isBought ? "已购买" : "购买");

	const std::string currency = text("currency_type_" + std::to_string(row->currency_type));
	layout.node<Label>("ttfGoodName").setText(goods->goods_name);
	layout.node<Label>("ttfGoodPrice").setText(std::to_string(row->currency_num) + currency);
	const auto icon = createGoodIcon(row->goods_id, {.size = {70, 70}});
	icon->addCornerText(std::to_string(row->num), Color::WHITE, 1, -1);
	layout.node("nodeGoodImg").add(icon);
}
}

std::vector<int> CampBusinessUI::onPullData()
{
	the<CampController>().query_business_goods_info();
	return replyCommandNumbers<BarracksGoods>();
}

void CampBusinessUI::initUI()
{
	constexpr float BORDER = 10;
	const Size background = node("bgGoodList").size();
	// Taps on whole cells are off, since buying goes through the button inside each cell.
	goods = &List<uint8_t>::createIn(node("nodeGoodList"), {.width = background.width - BORDER,
															.height = background.height,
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
