#include "features/weapon/WeaponUI.h"
#include "battle/show/Graph.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "features/pack/PackEvents.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponEvents.h"
#include "features/weapon/WeaponSteps.h"
#include "features/weapon/WeaponStoneShopUI.h"
#include "features/weapon/WeaponStoneUI.h"
#include "ui/ArtNum.h"
#include "ui/Dialog.h"
#include "ui/Formats.h"
#include "ui/Redraw.h"
#include "ui/widgets/Palette.h"

namespace {
enum { TAB_STRENGTHEN = 1, TAB_FORGE, TAB_DRAW };
constexpr int FIRST_SLOT = 1;

void showDigits(Node &place, const char *prefix, int number)
{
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
	draws.emplace(*this);
	createStoneLists();
	initButtons();
	initTabs();
	showWeaponFigures();

	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));
	keepSubscription(the<Event>().Register(ON_WEAPON_LOAD_STONE_CHANGE, [this] {
		refreshLoadStone();
		update_power();
	}));
	// The server's reply refreshes the screen, but the bag may change later than that.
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
	tabs.set_tab_visible(TAB_FORGE, role.is_function_open(FunctionIDS::WeaponForge));
	tabs.set_tab_visible(TAB_DRAW, role.is_function_open(FunctionIDS::AttachSoul));
}

void WeaponUI::showWeaponFigures()
{
	constexpr int FIRST_FIGURE = 10; // resource id, to which the career is added
	constexpr int OLD_OPACITY = 90;
	const int weaponFigure = FIRST_FIGURE + the<RoleController>().get_career();
	for(const char *place : {"nodeWeapon1", "nodeWeapon2"}) {
		auto &figure = node(place).addNew<Graph>(weaponFigure);
		figure.setScale(0.8f);
		figure.loadAnimate();
	}

	auto &oldWeapon = node("nodeOldWeapon").addNew<Graph>(weaponFigure);
	oldWeapon.setScale(-0.6f, 0.6f);
	oldWeapon.passOpacityToChildren(true);
	oldWeapon.setOpacity(OLD_OPACITY);
	oldWeapon.loadAnimate();
}

void WeaponUI::createStoneLists()
{
	constexpr double PAUSE_SECONDS = 0.2; // before the screen for stones opens
	slots = &List<WeaponSlot>::createIn(node("nodeSlots"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	slots->renderItemHandler = renderWeaponSlot;
	slots->clickItemHandler = [this](const WeaponSlot &slot, ListTap tap) {
		if(slot.isLocked())
			return;
		const int position = tap.cell.get_cell_id();
		slots->run(sequence(wait(PAUSE_SECONDS), call([position] { WeaponStoneUI::showDlg(position); })));
	};

	bonusList = &List<AttrValue>::createIn(
		node("nodeTotals"),
		{.repeat_y = 7, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	bonusList->renderItemHandler = [](ListItem &cell, const AttrValue &bonus) {
		auto &label = cell.addNew<Label>(fillPlaceholders("%s +%d", {getBaTypeStr(bonus.type), bonus.value}), 16);
		label.setColor(colorOnDarkBackground(Color::GREEN));
		label.setAnchor({0, 0.5f});
		label.setX(12 - cell.width() / 2);
	};
}

void WeaponUI::onTabChanged(int tab)
{
	node("nodePurse").setVisible(tab != TAB_DRAW);
	if(tab != TAB_DRAW)
		draws->stopSeries();
}

void WeaponUI::switch_to_draw_page()
{
	if(WeaponUI *screen = getBuiltInstance())
		screen->tabs.set_cur_tab(TAB_DRAW, true);
}

void WeaponUI::refresh()
{
	showDigits(node("nodeStep"), "common_num_b_", the<WeaponController>().getWeaponInfo().strengthen_step);
	update_power();
	refreshLoadStone();
	updateStrengthenInfo(*this);
	updateForgeInfo(*this);
	draws->updateDrawStoneInfo();
	showMoney();
}

void WeaponUI::update_power()
{
	showDigits(node("nodePower"), "common_num_yellow_", the<WeaponController>().getWeaponInfo().power);
}

void WeaponUI::refreshLoadStone()
{
	slots->set_data(listWeaponSlots());

	std::vector<AttrValue> bonuses;
	for(auto &[type, value] : sumStoneBonuses(the<WeaponController>().getLoadedStones()))
		bonuses.push_back({type, value});
	bonusList->set_data(std::move(bonuses));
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
	showMoney();
	draws->onDrawn(reply);
}

void WeaponUI::destroy(bool)
{
	draws->stopSeries();
	slots->stopActions();
}
