/*
 * Shows the offers of the exchange table in pages of 8, filtered by tab and sorted by quality. A
 * tap on a tab leads to showOffers, which gives the list its rows and then makes a dot for each
 * page. Buying only sends a request. The balance and the colours of the prices are drawn again
 * when the role's attributes change.
 */
#include "features/weapon/WeaponStoneShopUI.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/weapon/WeaponController.h"
#include "ui/Icons.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
// The numbers begin at 1 and follow the order of the five tab buttons in initUI.
enum { TAB_ALL = 1, TAB_BLUE, TAB_PURPLE, TAB_GOLDEN, TAB_FEED };

int getColor(const WeaponStoneExchangeRow &row)
{
	const GoodsRow *goods = the<GoodsCfg>().get(row.id);
	return goods ? goods->color : 0;
}

bool belongsTo(int tab, const WeaponStoneExchangeRow &row)
{
	// Stones that serve only to be swallowed stay out of the colour tabs even if their colour
	// fits. They appear under TAB_ALL and TAB_FEED.
	const bool isFeed = isStoneOnlyForSwallowing(row.id);
	switch(tab) {
	case TAB_ALL: return true;
	case TAB_FEED: return isFeed;
	case TAB_BLUE: return !isFeed && getColor(row) == GoodQuality::BLUE;
	case TAB_PURPLE: return !isFeed && getColor(row) == GoodQuality::PURPLE;
	default: return !isFeed && getColor(row) == GoodQuality::GOLDEN;
	}
}
}

void WeaponStoneShopUI::initUI()
{
	// The list must be created first, because the arrows, the tabs and the balance all use it. Its
	// own clicks are off: the icon and the exchange button in each cell handle the taps.
	offerList = &List<WeaponStoneExchangeRow>::createIn(
		node("nodeRows"), {.repeat_x = 4, .repeat_y = 2, .page_gap = 10, .enable_click = false, .align_page = true});
	hidePageArrows(*offerList);
	offerList->renderItemHandler = [this](ListItem &cell, auto &row) { renderOffer(cell, row); };
	offerList->pageChangeHandler = [this](int page) { selectPageDot(page); };

	on("onPrevPageClick", [this] { turnPage(*offerList, -1); });
	on("onNextPageClick", [this] { turnPage(*offerList, 1); });

	Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2", "btnTab3", "btnTab4", "btnTab5"}),
		 .labels = nodes<Label>({"ttfTab1", "ttfTab2", "ttfTab3", "ttfTab4", "ttfTab5"}),
		 .clickHandler = [this](int tab, int) { showOffers(tab); }});

	// Shows the first balance. After that, the event keeps it up to date.
	onBalanceChanged();
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { onBalanceChanged(); }));
}

void WeaponStoneShopUI::onBalanceChanged()
{
	node<Label>("ttfSpirit").setText(std::to_string(the<RoleController>().get_fighting_spirit()));
	offerList->refresh(); // The colour of each price shows whether the player can pay it.
}

void WeaponStoneShopUI::showOffers(int tab)
{
	std::vector<WeaponStoneExchangeRow> offers;
	for(auto &[id, row] : the<WeaponCfg>().get_all_exchange_conf())
		if(belongsTo(tab, row))
			offers.push_back(row);

	// Best quality first. The sort is stable, so offers of the same quality keep the table's
	// order. Goods without a table row count as 0.
	std::stable_sort(offers.begin(), offers.end(), [](auto &a, auto &b) { return getColor(a) > getColor(b); });
	offerList->set_data(std::move(offers));
	// Must follow set_data, because the number of dots depends on the pages of the new rows.
	createPageDots();
}

void WeaponStoneShopUI::renderOffer(ListItem &cell, const WeaponStoneExchangeRow &row)
{
	Layout &form =
		cell.load("ui/weapon/stone_shop_item",
				  {{"onExchange", [id = row.id](int, Node &) { the<WeaponController>().exchange_stone(id); }}});

	const auto icon = createGoodIcon(row.id, {.size = {82, 82}, .frame = GoodIconType::eRound});
	form.node("nodeIcon").add(icon);
	// The handler belongs to the icon and holds a plain pointer to it, so it doesn't keep the icon
	// alive. The tip gets only a goods id, since an offer isn't a stone of the player yet.
	Button::addClickHandler(*icon, [id = row.id, icon = icon.get()] {
		the<TipsManager>().showTips(TipsType::eWeaponStoneNormal, TipWeaponStone{{.goods_id = id}}, *icon);
	});

	writeInQualityColor(form.node<Label>("ttfName"), row.name, getColor(row));
	auto &price = form.node<Label>("ttfPrice");
	price.setText(std::to_string(row.spirit_num));
	const bool canPay = canAfford(RewardType::eFightingSpirit, row.spirit_num);
	price.setColor(colorOnDarkBackground(canPay ? Color::GREEN : Color::RED));
}

void WeaponStoneShopUI::createPageDots()
{
	constexpr float GAP = 5;
	Node &place = node("nodePages");
	place.removeChildren();
	// The pointers lead to the children that were just removed, so they must go, too.
	dots.clear();
	// With 8 offers on a page, 17 offers get 3 dots.
	for(int page = 1; page <= offerList->get_total_page(); page++) {
		auto &dot = place.addNew<MenuItem>("common_hongsefanye_Normal.png", "common_hongsefanye_Selected.png");
		dot.onTap = [this, page](int, MenuItem &) { selectPageDot(page); }; // doesn't turn the page
		dots.push_back(&dot);
	}
	alignInRow(place.children(), GAP);
	selectPageDot(1);
}

void WeaponStoneShopUI::selectPageDot(int page)
{
	// Pages count from 1 and indexes from 0: page 2 selects dots[1] and deselects the others.
	for(size_t i = 0; i < dots.size(); i++)
		dots[i]->setSelected(int(i) + 1 == page);
}
