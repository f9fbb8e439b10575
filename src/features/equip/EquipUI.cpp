/*
 * Runs the workshop: it tracks the open tab and the selected cell, and tells the panels what to
 * draw. showTab() stores the tab before drawing, since the selection, the visible parts and the
 * panel are all looked up by it. Taps on the rack and changes of the worn equipment both go
 * through select(), which can refuse while a wash is unfinished. The static functions reach the
 * open workshop through getBuiltInstance().
 */
#include "features/equip/EquipUI.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/UnwantedTaps.h"

namespace {
using enum EquipTab::Value;

// Bits that can be combined: RACK | PURSE is 5, which shows the worn items and the money but not
// the bag.
enum { RACK = 1, BAG = 2, PURSE = 4 }; // what is visible beside the tab's panel
// The order must not change: a tab's row is found as TABS[tab - 1], so tab 3 reads the third row,
// and makeTabs() hands over the buttons in the same order.
constexpr struct TabRow { // in the order of EquipTab, which starts at 1
	int tab;
	const char *name; // suffix in the names of the tab's nodes
	int function; // the feature that unlocks the tab; 0 for none
	int visibleParts;
} TABS[] = {
	{TabStrengthen, "Strengthen", 0, RACK | PURSE},
	{TabCompose, "Compose", 0, BAG | PURSE},
	{TabInlay, "Inlay", FunctionIDS::StrengthenInlay, RACK | BAG | PURSE},
	{TabDecompose, "Decompose", FunctionIDS::StrengthenDecompose, 0},
	{UpgradeQuality, "Quality", FunctionIDS::StrengthenUpgradeQuality, RACK | PURSE},
	{TabXilian, "Wash", FunctionIDS::StrengthenWash, RACK},
};

bool isUnlocked(const TabRow &row)
{
	return row.function == 0 || the<RoleController>().is_function_open(row.function);
}

// Whether the tab's button gets a mark, because the tab can improve something.
bool hasNotice(const TabRow &row)
{
	if(!isUnlocked(row))
		return false;
	// Washing has its own check, because a washable item alone isn't enough for a mark.
	if(row.tab == TabXilian)
		return hasWashNotice();
	// The cell that was found serves as the answer; 0 means that no item passed.
	return findEquipCell([&row](int cell) { return canImproveEquipInTab(row.tab, cell); });
}
}

EquipUI::EquipUI(const ScreenArg &opened) : opened(opened) {}

EquipUI::Panels::Panels(EquipUI &workshop)
	: rack(workshop, [&workshop](int cell) { workshop.onCellTapped(cell); }), strengthen(workshop), compose(workshop),
	  inlay(workshop), decompose(workshop), quality(workshop), wash(workshop), bag(workshop.node("nodeBag"))
{
}

void EquipUI::showDlg(const ScreenArg &arg)
{
	// Without a tab number, the usual way of opening is taken even if the workshop exists. When
	// only the tab changes, the new onBuilt has to be called here, because finishAnimation() uses
	// the argument from the construction.
	EquipUI *workshop = arg.number ? getBuiltInstance() : nullptr;
	if(!workshop) {
		Screen::showDlg(arg);
		return;
	}
	workshop->tabs.set_cur_tab(*arg.number, true);
	callIfSet(arg.onBuilt);
}

int EquipUI::getCurTab()
{
	const EquipUI *workshop = getBuiltInstance();
	return workshop ? workshop->tab : 0;
}

void EquipUI::select_strengthen_equip(int cell)
{
	if(EquipUI *workshop = getBuiltInstance())
		workshop->select(cell);
}

void EquipUI::selectDecomposeEquip(const DATA_GOODS_BRIEF &goods)
{
	if(EquipUI *workshop = getBuiltInstance())
		workshop->panels->decompose.preselect(goods);
}

// The player may have left the tab for inlaying before the reply came, so this redraws the open tab.
void EquipUI::updateInlayInfo()
{
	if(EquipUI *workshop = getBuiltInstance())
		workshop->showTab(workshop->tab);
}

void EquipUI::initUI()
{
	// The panels and the default selection must exist before the first tab is shown, since
	// showTab() uses both.
	panels.emplace(*this);
	on("onClose", [this] { panels->wash.askBeforeClosing(); });

	selection.selectDefaults();
	makeTabs();
	showMoney();

	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));
	keepSubscription(the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { selectImprovableItem(); }));
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { refreshRackAndNotices(); }));

	// Strengthening is the default. Other numbers are checked first, because showTab() uses them
	// as an index into TABS.
	const int firstTab = opened.number.value_or(TabStrengthen);
	if(firstTab >= TabStrengthen && firstTab <= TabXilian)
		tabs.set_cur_tab(firstTab, true);
	else
		ccerr("EquipUI: unknow tab");
	showTabButtons();

	for(const char *place : {"nodeCoinShine1", "nodeCoinShine2"})
		addCurrencyEffect(node(place), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeSpiritShine"), CurrencyType::eFightingSpirit);
	hideTownWhileOpen();
}

void EquipUI::makeTabs()
{
	Tab::Options options;
	for(auto &row : TABS) {
		const std::string name = row.name;
		options.items.push_back(&node<MenuItem>("btnTab" + name));
		options.labels.push_back(&node<Label>("ttfTab" + name));
		options.views.push_back(&node("view" + name));
	}

	options.clickHandler = [this](int newTab, int) { showTab(newTab); };
	tabs = Tab(options);
}

// Links can open tabs without a button, too. The one for composing never has a button.
void EquipUI::showTabButtons()
{
	for(auto &row : TABS) {
		const bool hasButton = row.tab != TabCompose && isUnlocked(row);
		for(const char *kind : {"btnTab", "ttfTab"})
			node(std::string(kind) + row.name).setVisible(hasButton);
	}
}

void EquipUI::finishAnimation()
{
	callIfSet(opened.onBuilt);
}

void EquipUI::destroy(bool)
{
	panels->bag.destroy();
}

void EquipUI::showTab(int newTab)
{
	tab = newTab;
	const TabRow &row = TABS[newTab - 1];
	node("nodeCells").setVisible(row.visibleParts & RACK);
	node("nodeBag").setVisible(row.visibleParts & BAG);
	node("nodePurse").setVisible(row.visibleParts & PURSE);

	// This also happens when updateInlayInfo() shows the same tab again.
	panels->compose.clearSelection();
	switch(newTab) {
	case TabCompose:
		panels->bag.showForComposing();
		panels->compose.refresh();
		break;
	case TabDecompose: panels->decompose.refresh(); break;
	case TabInlay:
		panels->bag.showJadeStones();
		refreshRackAndNotices();
		break;
	default: refreshRackAndNotices();
	}
}

void EquipUI::refreshRackAndNotices()
{
	// Tabs whose layout has no such node are skipped.
	for(auto &row : TABS)
		if(Node *mark = find(std::string("sprNote") + row.name))
			mark->setVisible(hasNotice(row));

	// While composing or decomposing, reading and writing use different entries. If cell 3 is
	// selected for strengthening and 5 for inlaying, getCell() returns 3, and select() below
	// replaces the 5 with it.
	const int selectedCell = selection.getCell(tab);
	panels->rack.draw(tab, selectedCell);
	const bool isRackVisible = TABS[tab - 1].visibleParts & RACK;
	if(!isRackVisible) // The item selected for strengthening will then be selected for inlaying, too.
		selection.select(tab, selectedCell);

	// An update of the notices may come at any time, and must not replace a wash result that the
	// player still has to accept or discard.
	const bool isWashUndecided = tab == TabXilian && panels->wash.hasPendingResult();
	if(!isWashUndecided)
		showItem(selectedCell);
}

void EquipUI::showMoney()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfGold").setText(format_currency_num(role.get_gold()));
	for(const char *label : {"ttfCoin", "ttfStrengthenCoin"})
		node<Label>(label).setText(format_currency_num(role.get_coin()));
}

void EquipUI::selectImprovableItem()
{
	const int oldCell = selection.getCell(tab), newCell = selection.findImprovableCell(tab);
	// The items have changed, so the rack is redrawn in any case. It gets the old cell because
	// select() may refuse the new one, and then the mark has to stay where it was.
	panels->rack.draw(tab, oldCell);
	if(newCell != oldCell)
		ignoreImpatientTap(*dialog()); // a repeated tap on a button would improve the next item by mistake
	select(newCell);
}

void EquipUI::onCellTapped(int cell)
{
	the<SoundManager>().playTabClickEffect();
	// If the washed item has to stay selected, the tap ends here, without the hint for empty
	// cells.
	if(!select(cell))
		return;
	// An empty cell does get selected. The hint about where to find equipment follows only if the
	// cell is unlocked, as an item couldn't be worn there otherwise.
	const bool isEmpty = !the<EquipController>().get_load_equip_by_cell(cell);
	if(isEmpty && isEquipCellUnlocked(cell))
		showLackOfResCfgAlert(GoodType::eEquip);
}

bool EquipUI::select(int cell)
{
	// Selecting the same cell again doesn't count as leaving, so updates of the washed item itself
	// pass and redraw it.
	const bool leavesWashedItem = tab == TabXilian && cell != selection.getCell(tab);
	if(leavesWashedItem && !mayLeaveWashedItem())
		return false;

	selection.select(tab, cell);
	showItem(cell);
	return true;
}

void EquipUI::showItem(int cell)
{
	panels->rack.select(cell);
	switch(tab) {
	case TabStrengthen: panels->strengthen.show(cell); break;
	case UpgradeQuality: panels->quality.show(cell); break;
	case TabXilian: panels->wash.show(cell); break;
	default: panels->inlay.show(cell); // The tabs for composing and decomposing select an item for inlaying.
	}
}

bool EquipUI::mayLeaveWashedItem()
{
	if(panels->wash.hasPendingResult()) {
		panels->wash.askToDiscard();
		return false;
	}
	// While the reply is still due there is nothing to decide yet, so the selection is refused
	// without a question.
	return !panels->wash.isWaitingForReply();
}

// For the tutorial. Most cells are only returned while their equipment can be improved.
Node *EquipUI::findTutorialTarget(const std::string &what)
{
	using namespace EquipSubtype;
	// The rack is asked for a node only if the condition holds, so the 0 from an unsuccessful
	// findEquipCell() becomes null and never reaches it.
	const auto getCellIf = [this](bool isWanted, int cell) {
		return isWanted ? &panels->rack.getCellNode(cell) : nullptr;
	};

	if(what == "coat")
		return getCellIf(getWornEquip(eCloth), eCloth);
	if(what == "coatForJade") { // the coat, or else another item with a hole for a stone
		const int cell = checkEquipCanbeInlaid(eCloth) ? int(eCloth) : findEquipCell(checkEquipCanbeInlaid);
		return getCellIf(cell, cell);
	}
	if(what == "hole")
		return panels->inlay.getHoleForGuide();

	if(what == "ready") {
		const int cell = findEquipCell(checkEquipCanUpgrade);
		return getCellIf(cell, cell);
	}
	if(what == "readyShoes")
		return getCellIf(checkEquipCanUpgrade(eShoes), eShoes);
	// Unlike "readyShoes", this returns the cell whether or not the shoes can be upgraded, or are
	// worn at all.
	if(what == "shoes")
		return &panels->rack.getCellNode(eShoes);
	if(what == "material")
		return panels->quality.getPlusButtonForGuide();
	return nullptr;
}
