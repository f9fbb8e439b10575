/*
 * Shows the goods of the selected shop, the balances of its currencies and the time until the
 * mystic merchant's goods are replaced. mallType connects the parts: a tab sets it through
 * showShop, and refresh reads it to fill the list and the currency slots. onPullData requests the
 * goods of all five tabs together, so a change of tab only shows what the controllers already
 * store.
 */
#include "features/mall/MallUI.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "features/arena/ArenaController.h"
#include "features/guild/GuildController.h"
#include "features/mall/MallController.h"
#include "features/mall/MysticMallController.h"
#include "features/mall/OfferCell.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Tab.h"

namespace {
constexpr int REFRESH_TOKEN = 91130001; // goods id
constexpr int TOKEN_SLOT = 4; // tag of the plus button beside the tokens
constexpr int CURRENCY_SLOTS = 2;

// The shops that have a tab, from the top. Shops for event points open in MallUI2.
constexpr int SHOPS_WITH_TAB[] = {MallType::TypeMall, MallType::TypeMysticMall, MallType::TypeUnionMall,
								  MallType::TypeArenaMall, MallType::TypeRichMall};

// The result is the position in SHOPS_WITH_TAB plus one: the arena's shop has index 3, so its tab
// is 4.
int getTabNumber(int shop) // from 1; 0 for a shop without a tab
{
	const auto it = std::find(std::begin(SHOPS_WITH_TAB), std::end(SHOPS_WITH_TAB), shop);
	return it == std::end(SHOPS_WITH_TAB) ? 0 : it - std::begin(SHOPS_WITH_TAB) + 1;
}
}

// Without a number in the argument, the screen starts with the mystic merchant.
MallUI::MallUI(const ScreenArg &arg) : mallType(arg.number.value_or(MallType::TypeMysticMall))
{
	if(const int *goods = arg.recordAs<int>())
		firstGoodsId = *goods;
}

std::vector<int> MallUI::onPullData()
{
	the<MallController>().requestMallInfo();
	the<MallController>().requestRichMallInfo();
	the<MysticMallController>().requestMysticMallInfo();
	if(the<RoleController>().get_guild_id())
		the<GuildController>().query_basic_info(); // contains the player's contribution, the guild shop's currency
	the<GuildController>().request_union_shop();
	the<ArenaController>().request_arena_shop();
	the<ArenaController>().query_info();
	return replyCommandNumbers<MainShopGoods, MysticShopGoods, GuildShopGoods, ArenaShopGoods, BoardGameShopGoods,
							   ArenaState>();
}

void MallUI::initUI()
{
	refreshOnReplies<MysticGoodsBought, GuildGoodsBought, ArenaGoodsBought>(); // a purchase changes goods and points
	refreshOnReplies<GuildState>(); // the guild, with the contribution that its shop accepts
	// The handler uses this screen, so the subscription must not outlive it.
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));

	onButton("onMenuItemRefresh", [] { the<MysticMallController>().askToRefresh(); });
	on("onBtnShowSource", [this](int slot) { showHowToGetCurrency(slot); });

	// The tabs' handler fills this list through showShop, so the list must exist before the tabs
	// do.
	goodList = &createOfferList(node("nodeList"));
	// The names in each list must follow the order of SHOPS_WITH_TAB, because the handler uses the
	// tab's number as an index: tab 4 leads to index 3, the arena's shop.
	Tab({.items = nodes<MenuItem>({"btnTab1", "btnTab2", "btnTab3", "btnTab4", "btnTab5"}),
		 .labels = nodes<Label>({"labelTab1", "labelTab2", "labelTab3", "labelTab4", "labelTab5"}),
		 .views = nodes({"labelTitle1", "labelTitle2", "labelTitle3", "labelTitle4", "labelTitle5"}),
		 .clickHandler = [this](int tab, int) { showShop(SHOPS_WITH_TAB[tab - 1]); },
		 .defaultTab = getTabNumber(mallType)});
}

void MallUI::showShop(int shop)
{
	mallType = shop;
	refresh();
	// Comes after refresh, when the list already contains the goods of the new shop.
	goodList->set_page(1);
}

const Shop *MallUI::getSelectedShop() const
{
	// findShop also finds the shops for event points, which MallUI2 shows, so the tab has to be
	// checked first.
	const bool hasTab = getTabNumber(mallType) > 0;
	return hasTab ? findShop(mallType) : nullptr;
}

void MallUI::refresh()
{
	node("nodeRefresh").setVisible(mallType == MallType::TypeMysticMall);
	showMysticMerchant();
	showMoney();

	const Shop *shop = getSelectedShop();
	if(!shop)
		return;

	auto offers = shop->listOffers();
	// Moves the requested goods to the front and otherwise keeps the shop's order: if goods 7 are
	// requested, 5, 7, 9, 7 becomes 7, 7, 5, 9.
	std::stable_partition(offers.begin(), offers.end(),
						  [this](auto &offer) { return offer.row->goods_id == firstGoodsId; });
	goodList->set_data(std::move(offers));
}

void MallUI::showMysticMerchant()
{
	const auto &merchant = the<MysticMallController>();
	node<Label>("labelRefreshTool").setText(std::to_string(merchant.getRefreshTokenCount()));
	countDown(node<Label>("labelRemainTime"), merchant.getTimeToRefill(), formatRefillTime);
}

void MallUI::showMoney()
{
	constexpr int PICTURE_TAG = 1, BALANCE_TAG = 2, EFFECT_TAG = 3;
	const Shop *shop = getSelectedShop();
	for(int slot = 1; slot <= CURRENCY_SLOTS; slot++) {
		// A currency of 0 means an empty slot, which is hidden. Without a selected shop, both
		// slots are empty.
		const int currency = shop ? shop->currencies[slot - 1] : 0;
		Node &place = node("nodeCurrency" + std::to_string(slot));
		place.setVisible(currency);
		if(!currency)
			continue;

		// The casts aren't checked, so the layout must have a sprite with tag 1 and a label with
		// tag 2 in each slot, besides the node with tag 3.
		auto &picture = static_cast<Sprite &>(*place.findChild(PICTURE_TAG));
		auto &balance = static_cast<Label &>(*place.findChild(BALANCE_TAG));
		showCurrencyPicture(picture, currency);
		addCurrencyEffect(*place.findChild(EFFECT_TAG), currency);
		balance.setText(format_currency_num(getCurrencyBalance(currency)));
	}
}

void MallUI::showHowToGetCurrency(int slot)
{
	the<SoundManager>().playButtonClickEffect();
	// Handled before the range check below, because the tag of the tokens' button lies outside the
	// currency slots.
	if(slot == TOKEN_SLOT)
		return showLackOfResCfgAlert(REFRESH_TOKEN);

	const Shop *shop = getSelectedShop();
	// Slots count from 1 but the array from 0, so slot 2 reads currencies[1]. Any other tag would
	// read outside the slots.
	if(!shop || slot < 1 || slot > CURRENCY_SLOTS)
		return;
	const int currency = shop->currencies[slot - 1];
	// For currencies other than gold, the currency's number takes the place of the goods id in the
	// alert. An empty slot does nothing.
	if(currency == CurrencyType::eGold)
		the<Screens>().show("RechargeUI");
	else if(currency)
		showLackOfResCfgAlert(currency);
}
