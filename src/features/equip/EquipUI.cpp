#include "features/equip/EquipUI.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/NodeTools.h"
#include "ui/TipsManager.h"

namespace {
using enum EquipTab::Value;

constexpr struct {
	int tab;
	const char *name; // suffix in the names of the tab's nodes
	// The feature that unlocks the tab's button. It is 0 for the first two tabs: the button for strengthening is always
	// visible, the one for composing never.
	int function;
	bool rack, bag; // whether the rack or the bag is shown beside the tab's panel
} TABS[] = {
	{TabStrengthen, "Strengthen", 0, true, false},
	{TabCompose, "Compose", 0, false, true},
	{TabInlay, "Inlay", FunctionIDS::StrengthenInlay, true, true},
	{TabDecompose, "Decompose", FunctionIDS::StrengthenDecompose, false, false},
	{UpgradeQuality, "Quality", FunctionIDS::StrengthenUpgradeQuality, true, false},
	{TabXilian, "Wash", FunctionIDS::StrengthenWash, true, false},
};

// Returns the tab whose selection the rack shows. The tabs for composing and decomposing hide the rack, so they can use
// the selection of the tab for strengthening.
int getSelectionTab(int tab)
{
	return tab == TabInlay || tab == UpgradeQuality || tab == TabXilian ? tab : int(TabStrengthen);
}

bool hasNotice(int tab)
{
	if(tab == TabXilian)
		return isAnyEquipCanbeWashed() && the<PackController>().get_good_num_by_base_good_id(WASH_STONE) >= 5;
	return findEquipCell([tab](int cell) { return canImproveEquipInTab(tab, cell); });
}
}

EquipUI::EquipUI(const ScreenArg &opened) : opened(opened) {}

EquipUI::Panels::Panels(EquipUI &workshop)
	: rack(workshop, [&workshop](int cell) { workshop.onCellTapped(cell); }), strengthen(workshop), compose(workshop),
	  inlay(workshop), decompose(workshop), quality(workshop), wash(workshop)
{
}

void EquipUI::showDlg(const ScreenArg &arg)
{
	EquipUI *workshop = arg.number ? getBuiltInstance() : nullptr;
	if(!workshop)
		return void(Screen::showDlg(arg));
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

void EquipUI::updateInlayInfo()
{
	if(EquipUI *workshop = getBuiltInstance())
		workshop->showTab(workshop->tab);
}

void EquipUI::initUI()
{
	panels.emplace(*this);
	on("onClose", [this] { panels->wash.askBeforeClosing(); });
	makeBag();
	makeTabs();
	showMoney();
	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));
	keepSubscription(the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { selectImprovableItem(); }));
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { refreshPanelsAndNotices(); }));
	const int wanted = opened.number.value_or(TabStrengthen);
	if(wanted >= TabStrengthen && wanted <= TabXilian)
		tabs.set_cur_tab(wanted, true);
	else
		ccerr("EquipUI: unknow tab");
	showUnlockedTabs();
	for(const char *place : {"nodeCoinShine1", "nodeCoinShine2"})
		addCurrencyEffect(node(place), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeSpiritShine"), CurrencyType::eFightingSpirit);
	hideTownWhileOpen();
}

void EquipUI::makeBag()
{
	const auto tapItem = [this](const DATA_GOODS_BRIEF &item, const GoodsRow &, ListItem &cell) {
		if(tab == TabCompose)
			the<PackController>().prepare_for_compose(&item);
		else
			the<TipsManager>().showTips(TipsType::eStone, item, cell);
	};
	bag = &node("nodeBag").addNew<PackUI>(PackOptions{.columns = 5, .tapItem = tapItem});
	bag->hideTidyButton();
}

// The tab for inlaying shows only the jade stones in the bag, the tab for composing all items.
void EquipUI::showBag()
{
	constexpr float HIGH = 400, LOW = 264, BELOW_HOLES = -150;
	const bool composes = tab == TabCompose;
	bag->setFilterVisible(composes);
	if(composes)
		bag->setAlternativeFilter(PackFilter::eFilterMountGoods, PackFilter::eFilterEquip);
	bag->onFilterClick(composes ? PackFilter::eFilterAll : PackFilter::eFilterStone);
	bag->setY(composes ? 0 : BELOW_HOLES);
	bag->setViewSize(composes ? HIGH : LOW);
}

void EquipUI::makeTabs()
{
	Tab::Options options;
	for(auto &it : TABS) {
		const std::string name = it.name;
		options.items.push_back(&node<MenuItem>("btnTab" + name));
		options.labels.push_back(&node<Label>("ttfTab" + name));
		options.views.push_back(&node("view" + name));
	}
	options.clickHandler = [this](int to, int) { showTab(to); };
	tabs = Tab(options);
}

// Shows the buttons of unlocked tabs. Links can open the other tabs, too, so the current tab may have no button.
void EquipUI::showUnlockedTabs()
{
	for(auto &it : TABS)
		for(const char *kind : {"btnTab", "ttfTab"})
			node(std::string(kind) + it.name)
				.setVisible(it.tab == TabStrengthen ||
							(it.function && the<RoleController>().is_function_open(it.function)));
}

void EquipUI::finishAnimation()
{
	callIfSet(opened.onBuilt);
}

void EquipUI::destroy(bool)
{
	bag->destroy();
}

void EquipUI::showTab(int to)
{
	tab = to;
	const auto &its = TABS[to - 1];
	node("nodeBag").setVisible(its.bag);
	node("nodeCells").setVisible(its.rack);
	node("nodePurse").setVisible(to != TabXilian && to != TabDecompose);
	for(int group : {TabStrengthen, TabInlay, TabXilian, UpgradeQuality})
		if(!selected.contains(group))
			selected[group] = getDefaultSelectedEquip(group);
	panels->compose.clearSelection();
	if(its.bag)
		showBag();
	if(to == TabCompose)
		panels->compose.show();
	else if(to == TabDecompose)
		panels->decompose.showCurrencyAmounts();
	else
		refreshPanelsAndNotices();
}

void EquipUI::refreshPanelsAndNotices()
{
	for(auto &it : TABS)
		if(Node *mark = find(std::string("sprNote") + it.name))
			mark->setVisible((!it.function || the<RoleController>().is_function_open(it.function)) &&
							 hasNotice(it.tab));
	panels->wash.showMoney(); // the player may have bought stones in the meantime
	panels->decompose.showCurrencyAmounts();
	panels->compose.show(); // the reply to composing may come before the bag's update
	panels->rack.draw(tab, selected[getSelectionTab(tab)]);
	if(tab != TabXilian || !panels->wash.hasPendingResult())
		select(selected[getSelectionTab(tab)]);
}

void EquipUI::showMoney()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfGold").setText(format_currency_num(role.get_gold()));
	for(const char *label : {"ttfCoin", "ttfStrengthenCoin"})
		node<Label>(label).setText(format_currency_num(role.get_coin()));
	panels->wash.showMoney();
}

void EquipUI::selectImprovableItem()
{
	const int group = getSelectionTab(tab), now = selected[group];
	const auto worthIt = [group](int cell) { return canImproveEquipInTab(group, cell); };
	const int next = worthIt(now) ? now : findEquipCell(worthIt);
	panels->rack.draw(tab, now);
	if(next && next != now)
		ignoreTapAfterReply(*dialog()); // a repeated tap on a button would improve the next item by mistake
	select(next ? next : now);
}

void EquipUI::onCellTapped(int cell)
{
	the<SoundManager>().playTabClickEffect();
	if(select(cell) && !the<EquipController>().get_load_equip_by_cell(cell) && isEquipCellUnlocked(cell))
		showLackOfResCfgAlert(GoodType::eEquip);
}

// A washed item stays selected until the player has decided about the result.
bool EquipUI::select(int cell)
{
	auto &wash = panels->wash;
	if(tab == TabXilian && cell != selected[TabXilian] && (wash.hasPendingResult() || wash.isWaitingForReply())) {
		if(wash.hasPendingResult())
			wash.askToDiscard();
		return false;
	}
	const int group = tab == TabCompose || tab == TabDecompose ? int(TabInlay) : tab;
	selected[group] = cell;
	panels->rack.select(cell);
	switch(group) {
	case TabStrengthen: panels->strengthen.show(cell); break;
	case UpgradeQuality: panels->quality.show(cell); break;
	case TabXilian: wash.show(cell); break;
	default: panels->inlay.show(cell);
	}
	return true;
}

// For the tutorial. Most cells are only returned while their equipment can be improved.
Node *EquipUI::findTutorialTarget(const std::string &what)
{
	using namespace EquipSubtype;
	const auto cell = [this](int of, bool worthIt) { return worthIt ? &panels->rack.getCellNode(of) : nullptr; };
	if(what == "coat")
		return cell(eCloth, getWornEquip(eCloth));
	if(what == "coatForJade") { // the coat, or else another item with a hole for a stone
		const int fits = checkEquipCanbeInlaid(eCloth) ? int(eCloth) : findEquipCell(checkEquipCanbeInlaid);
		return cell(fits, fits);
	}
	if(what == "hole")
		return panels->inlay.getHoleForGuide();
	if(what == "ready")
		return cell(findEquipCell(checkEquipCanUpgrade), findEquipCell(checkEquipCanUpgrade));
	if(what == "readyShoes")
		return cell(eShoes, checkEquipCanUpgrade(eShoes));
	return what == "shoes"		? cell(eShoes, true)
		   : what == "material" ? panels->quality.getPlusButtonForGuide()
								: nullptr;
}
