/*
 * Shows the hero's weapon with its power, stones and money, and connects the buttons and tabs to
 * WeaponController and the two panels. Opening the screen requests the weapon and the drawn
 * stones, and refresh then fills the whole screen from the controllers. Later replies and events
 * redraw just the parts they affect. A running series of draws belongs to the draw tab, so leaving
 * that tab, opening the stone screen or the shop, or closing this screen stops it.
 */
#include "features/weapon/WeaponUI.h"
#include "battle/show/Graph.h"
#include "features/pack/PackEvents.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponEvents.h"
#include "features/weapon/WeaponSteps.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "net/GameSocket.h"
#include "ui/ArtNum.h"
#include "ui/Dialog.h"
#include "ui/Formats.h"
#include "ui/Redraw.h"

namespace {
// Tabs are counted from 1, in the order of the lists in initTabs. A new tab needs the same
// position in all three lists and here.
enum { TAB_STRENGTHEN = 1, TAB_FORGE, TAB_DRAW };
constexpr int FIRST_SLOT = 1;

void showDigits(Node &place, const char *prefix, int number)
{
	// Removes the old digits first, as each call adds a new node and the numbers would otherwise
	// overlap.
	place.removeChildren();
	place.add(getArtNum(prefix, number));
}
}

std::vector<int> WeaponUI::onPullData()
{
	the<WeaponController>().query_info();
	the<WeaponController>().query_draw_info();
	return replyCommandNumbers<CareerWeapon, DrawnWeaponStones>();
}

void WeaponUI::initUI()
{
	// Both panels must exist before the steps below, because the handlers installed there use them
	// without checking whether the optionals are filled.
	draws.emplace(*this);
	loadedStones.emplace(*this);
	initButtons();
	initTabs();
	showWeaponFigures();
	subscribeToChanges();
}

void WeaponUI::subscribeToChanges()
{
	refreshOnReplies<EquipmentStrengthened, CareerWeaponForged, DrawnWeaponStonesCollected>();
	keepSubscription(the<GameSocket>().subscribeTo<WeaponStoneDrawn>(
		[this](const WeaponStoneDrawn &reply) { update_on_scmd15042(reply); }));

	// Money, stones and the bag can also change elsewhere, or later than the reply.
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));
	// Loading or removing a stone changes the weapon's power as well, so both are redrawn.
	keepSubscription(the<Event>().Register(ON_WEAPON_LOAD_STONE_CHANGE, [this] {
		loadedStones->refreshLoadStone();
		update_power();
	}));
	// The values on the strengthening and forging tabs are redrawn when the bag changes, without a
	// full refresh.
	keepSubscription(the<Event>().Register(ON_PACK_CELL_UPDATE, [this](auto &) {
		redraw(*dialog(), [this] {
			updateStrengthenInfo(*this);
			updateForgeInfo(*this);
		});
	}));
}

void WeaponUI::initButtons()
{
	auto &weapon = the<WeaponController>();
	onButton("onStrengthenClick", [&weapon] { weapon.strengthen(); });
	onButton("onForgeClick", [&weapon] { weapon.forge(); });
	onButton("onMoveToBagClick", [&weapon] { weapon.batch_move_stones(); });

	on("onDrawStoneClick", [this] { draws->drawForCoins(); });
	on("onGoldDrawClick", [this] { draws->drawForGold(); });
	onButton("onBatchDrawStoneClick", [this] { draws->toggleSeries(); });

	onButton("onLoadStoneUIClick", [this] {
		draws->stopSeries();
		WeaponStoneUI::showDlg(FIRST_SLOT);
	});
	onButton("onOpenShopClick", [this] {
		draws->stopSeries();
		WeaponStoneShopUI::showDlg();
	});
}

void WeaponUI::initTabs()
{
	tabs = Tab({.items = nodes<MenuItem>({"btnTabStrengthen", "btnTabForge", "btnTabDraw"}),
				.labels = nodes<Label>({"ttfTabStrengthen", "ttfTabForge", "ttfTabDraw"}),
				.views = nodes({"viewStrengthen", "viewForge", "viewDraw"}),
				.clickHandler = [this](int tab, int) { onTabChanged(tab); }});

	const auto &role = the<RoleController>();
	// The strengthening tab has no such condition, so there is a tab to show even if the role has
	// opened neither of these functions.
	tabs.set_tab_visible(TAB_FORGE, role.is_function_open(FunctionIDS::WeaponForge));
	tabs.set_tab_visible(TAB_DRAW, role.is_function_open(FunctionIDS::AttachSoul));
}

void WeaponUI::showWeaponFigures()
{
	constexpr int FIRST_FIGURE = 10; // resource id, to which the career is added
	constexpr int OLD_OPACITY = 90;
	// Career 2, for example, uses resource 12. The figures for all careers must therefore have
	// consecutive ids.
	const int weaponFigure = FIRST_FIGURE + the<RoleController>().get_career();
	for(const char *place : {"nodeWeapon1", "nodeWeapon2"}) {
		auto &figure = node(place).addNew<Graph>(weaponFigure);
		figure.setScale(0.8f);
		figure.loadAnimate();
	}

	auto &oldWeapon = node("nodeOldWeapon").addNew<Graph>(weaponFigure);
	// The negative horizontal scale mirrors the old weapon, so that it faces the other way.
	oldWeapon.setScale(-0.6f, 0.6f);
	oldWeapon.passOpacityToChildren(true);
	oldWeapon.setOpacity(OLD_OPACITY);
	oldWeapon.loadAnimate();
}

void WeaponUI::onTabChanged(int tab)
{
	// The draw tab does without the purse; showMoney fills separate gold and coin labels,
	// `ttfDrawGold` and `ttfDrawCoin`.
	node("nodePurse").setVisible(tab != TAB_DRAW);
	if(tab != TAB_DRAW)
		draws->stopSeries();
}

void WeaponUI::switch_to_draw_page()
{
	// Does nothing while the screen isn't built, so callers needn't check whether it is open.
	if(WeaponUI *screen = getBuiltInstance())
		screen->tabs.set_cur_tab(TAB_DRAW, true);
}

void WeaponUI::refresh()
{
	showDigits(node("nodeStep"), "common_num_b_", the<WeaponController>().getWeaponInfo().strengthen_step);
	update_power();
	loadedStones->refreshLoadStone();
	updateStrengthenInfo(*this);
	updateForgeInfo(*this);
	draws->updateDrawStoneInfo();
	showMoney();
}

void WeaponUI::update_power()
{
	// Also called apart from refresh, when a change of stones alters the power alone.
	showDigits(node("nodePower"), "common_num_yellow_", the<WeaponController>().getWeaponInfo().power);
}

void WeaponUI::showMoney()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfSpirit").setText(std::to_string(role.get_fighting_spirit()));
	for(const char *label : {"ttfGold", "ttfDrawGold"})
		node<Label>(label).setText(format_currency_num(role.get_gold()));
	for(const char *label : {"ttfCoin", "ttfDrawCoin"})
		node<Label>(label).setText(format_currency_num(role.get_coin()));
}

void WeaponUI::update_on_scmd15042(const WeaponStoneDrawn &reply)
{
	// The money is updated before the panel handles the reply, so the labels already show what is
	// left when the panel reacts.
	showMoney();
	draws->onDrawn(reply);
}

void WeaponUI::destroy(bool)
{
	draws->stopSeries();
}
