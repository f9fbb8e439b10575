#include "features/equip/EquipUI.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/guide/GuideManager.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "scene/Game.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/TipsManager.h"

namespace {
using namespace EquipTab;
using namespace GuideId;

constexpr struct {
	int tab;
	const char *name; // of its nodes
	int function;	  // opens its tab; 0: it is always there, or never
	bool rack, bag;	  // what stands beside its panel
} TABS[] = {
	{TabStrengthen, "Strengthen", 0, true, false},
	{TabCompose, "Compose", 0, false, true},
	{TabInlay, "Inlay", FunctionIDS::StrengthenInlay, true, true},
	{TabDecompose, "Decompose", FunctionIDS::StrengthenDecompose, false, false},
	{UpgradeQuality, "Quality", FunctionIDS::StrengthenUpgradeQuality, true, false},
	{TabXilian, "Wash", FunctionIDS::StrengthenWash, true, false},
};

// Guide steps that a tap on a cell ends; cell 0 stands for all others.
constexpr struct {
	int tab, cell, guide, step;
} CELL_GUIDES[] = {
	{TabStrengthen, 0, GUIDE_EQUIP_STRENGTHEN, 4},
	{TabInlay, 0, GUIDE_DRAW_GOLDEN, 6},
	{UpgradeQuality, 0, GUIDE_EQUIP_UPGRADE, 4},
	{UpgradeQuality, EquipSubtype::eShoes, GUIDE_EQUIP_UPGRADE, 6},
	{UpgradeQuality, EquipSubtype::eShoes, GUIDE_EQUIP_UPGRADE_SUBGUIDE, 2},
};

constexpr Size CELL_HOLE{85, 86};
constexpr const char *CELL_SHAPE = "common_tubiaokuang.png", *BUTTON_SHAPE = "commonnew_jiugonggeanniu_Normal.png";

bool isOpen(int function)
{
	return the<RoleController>().is_function_open(function);
}

void finish(int guide, int step)
{
	the<GuideManager>().finishStep(guide, step);
}

// Which selection the tab shows; the hidden racks of the other two go with the anvil's.
int shownBy(int tab)
{
	return tab == TabInlay || tab == UpgradeQuality || tab == TabXilian ? tab : int(TabStrengthen);
}

bool worthAMark(int tab)
{
	if(tab == TabXilian)
		return isAnyEquipCanbeWashed() && the<PackController>().get_good_num_by_base_good_id(WASH_STONE) >= 5;
	return firstEquipCell([tab](int cell) { return checkEquipOnTab(tab, cell); });
}
}

EquipUI::EquipUI(const ScreenArg &opened) : opened(opened) {}

EquipUI::Panels::Panels(EquipUI &workshop)
	: rack(workshop, [&workshop](int cell) { workshop.tapCell(cell); }), strengthen(workshop), compose(workshop),
	  inlay(workshop), decompose(workshop), quality(workshop), wash(workshop)
{
}

int EquipUI::getCurTab()
{
	const EquipUI *workshop = standing();
	return workshop ? workshop->tab : 0;
}

void EquipUI::select_strengthen_equip(int cell)
{
	if(EquipUI *workshop = standing())
		workshop->select(cell);
}

void EquipUI::selectDecomposeEquip(const DATA_GOODS_BRIEF &goods)
{
	if(EquipUI *workshop = standing())
		workshop->panels->decompose.preselect(goods);
}

void EquipUI::updateInlayInfo()
{
	if(EquipUI *workshop = standing())
		workshop->turnTo(workshop->tab);
}

void EquipUI::initUI()
{
	panels.emplace(*this);
	on("onClose", [this] { panels->wash.askBeforeClosing(); });
	makeBag();
	makeTabs();
	showMoney();
	keep(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showMoney(); }));
	keep(the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { reselect(); }));
	keep(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { checkNotices(); }));
	const int wanted = opened.number.value_or(TabStrengthen);
	if(wanted >= TabStrengthen && wanted <= TabXilian)
		tabs.set_cur_tab(wanted, true);
	else
		ccerr("EquipUI: unknow tab");
	showOpenTabs();
	for(const char *place : {"nodeCoinShine1", "nodeCoinShine2"})
		addCurrencyEffect(node(place), CurrencyType::eCoin);
	addCurrencyEffect(node("nodeSpiritShine"), CurrencyType::eFightingSpirit);
	if(Node *town = the<Game>().getGameLayer())
		town->setVisible(false);
}

void EquipUI::makeBag()
{
	const auto tapItem = [this](const DATA_GOODS_BRIEF &item, const GoodsRow &, ListItem &cell) {
		if(tab == TabCompose)
			the<PackController>().prepare_for_compose(&item);
		else
			the<TipsManager>().showTips(TipsType::eStone, item, cell);
	};
	bag = &node("nodeBag").make<PackUI>(PackOptions{.columns = 5, .tapItem = tapItem});
	bag->setPackBagVisible(false);
}

// Under the holes it shows stones alone; the shelf composes whatever the bag holds.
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
	options.clickHandler = [this](int to, int) { turnTo(to); };
	tabs = Tab(options);
}

// A tab that was asked for shows even when its button doesn't.
void EquipUI::showOpenTabs()
{
	for(auto &it : TABS)
		for(const char *kind : {"btnTab", "ttfTab"})
			node(std::string(kind) + it.name).setVisible(it.tab == TabStrengthen || (it.function && isOpen(it.function)));
}

void EquipUI::finishAnimation()
{
	fire(opened.built);
}

void EquipUI::destroy(bool)
{
	bag->destroy();
	if(Node *town = the<Game>().getGameLayer())
		town->setVisible(true);
}

void EquipUI::turnTo(int to)
{
	tab = to;
	const auto &its = TABS[to - 1];
	node("nodeBag").setVisible(its.bag);
	node("nodeCells").setVisible(its.rack);
	node("nodePurse").setVisible(to != TabXilian && to != TabDecompose);
	for(int group : {TabStrengthen, TabInlay, TabXilian, UpgradeQuality})
		if(!selected.contains(group))
			selected[group] = getDefaultSelectedEquip(group);
	panels->compose.forget();
	if(its.bag)
		showBag();
	if(to == UpgradeQuality)
		finish(GUIDE_EQUIP_UPGRADE, 3);
	if(to == TabCompose)
		panels->compose.show();
	else if(to == TabDecompose)
		panels->decompose.showMoney();
	else
		checkNotices();
}

void EquipUI::checkNotices()
{
	for(auto &it : TABS)
		if(Node *mark = find(std::string("sprNote") + it.name))
			mark->setVisible((!it.function || isOpen(it.function)) && worthAMark(it.tab));
	panels->rack.draw(tab, selected[shownBy(tab)]);
	if(tab != TabXilian || !panels->wash.pending())
		select(selected[shownBy(tab)]);
}

void EquipUI::showMoney()
{
	const auto &role = the<RoleController>();
	node<Label>("ttfGold").setText(format_currency_num(role.get_gold()));
	for(const char *label : {"ttfCoin", "ttfStrengthenCoin"})
		node<Label>(label).setText(format_currency_num(role.get_coin()));
	panels->wash.showMoney();
}

const DATA_GOODS_BRIEF *EquipUI::worn(int cell) const
{
	const DATA_GOODS_BRIEF *item = the<EquipController>().get_load_equip_by_cell(cell);
	return item && item->equip_info ? item : nullptr;
}

void EquipUI::reselect()
{
	const int group = shownBy(tab), now = selected[group];
	const auto worthIt = [group](int cell) { return checkEquipOnTab(group, cell); };
	const int next = worthIt(now) ? now : firstEquipCell(worthIt);
	panels->rack.draw(tab, now);
	select(next ? next : now);
}

void EquipUI::tapCell(int cell)
{
	the<SoundManager>().playTabClickEffect();
	const bool named = std::any_of(std::begin(CELL_GUIDES), std::end(CELL_GUIDES),
								   [&](auto &it) { return it.tab == tab && it.cell == cell; });
	for(auto &it : CELL_GUIDES)
		if(it.tab == tab && it.cell == (named ? cell : 0))
			finish(it.guide, it.step);
	if(select(cell) && !the<EquipController>().get_load_equip_by_cell(cell) && isCellOpen(cell))
		showLackOfResCfgAlert(GoodType::eEquip);
}

// A washed piece stays in the bowl until the player has decided about it.
bool EquipUI::select(int cell)
{
	auto &wash = panels->wash;
	if(tab == TabXilian && cell != selected[TabXilian] && (wash.pending() || wash.busy())) {
		if(wash.pending())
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

std::span<const GuidePoint> EquipUI::guidePoints() const
{
	static constexpr GuidePoint POINTS[] = {
		{GUIDE_EQUIP_STRENGTHEN, 3, "btnStrengthen", {150, 55}, BUTTON_SHAPE},
		{GUIDE_EQUIP_STRENGTHEN, 5, "btnStrengthen", {150, 55}, BUTTON_SHAPE},
		{GUIDE_EQUIP_UPGRADE, 3, "btnTabQuality", {142, 59}, "commonnew_biaoqiananniu_Normal.png"},
		{GUIDE_EQUIP_UPGRADE, 5, "btnUpgradeQuality", {144, 45}, BUTTON_SHAPE},
		{GUIDE_EQUIP_UPGRADE_SUBGUIDE, 3, "btnUpgradeQuality", {144, 45}, BUTTON_SHAPE},
	};
	return POINTS;
}

std::span<const GuideReport> EquipUI::guideReports() const
{
	static constexpr GuideReport REPORTS[] = {
		{GUIDE_EQUIP_STRENGTHEN, 2},
		{GUIDE_EQUIP_UPGRADE, 2},
		{GUIDE_EQUIP_UPGRADE_SUBGUIDE, 1},
		{GUIDE_DRAW_GOLDEN, 5},
		{GUIDE_EQUIP_STRENGTHEN, 3, "menuItemStren"},
		{GUIDE_EQUIP_STRENGTHEN, 5, "menuItemStren"},
		{GUIDE_EQUIP_UPGRADE, 5, "menuItemUpgradeQualityClick"},
		{GUIDE_EQUIP_UPGRADE_SUBGUIDE, 3, "menuItemUpgradeQualityClick"},
	};
	return REPORTS;
}

// Cells are pointed at only while there is something to do with them.
GuideTarget EquipUI::guideTarget(int guide, int step)
{
	const auto pointAt = [this](int cell) {
		return cell ? GuideTarget{&panels->rack.cellNode(cell), CELL_HOLE, CELL_SHAPE} : GuideTarget{};
	};
	if(guide == GUIDE_EQUIP_STRENGTHEN && step == 4)
		return pointAt(worn(EquipSubtype::eCloth) ? EquipSubtype::eCloth : 0);
	if(guide == GUIDE_DRAW_GOLDEN && step == 6)
		return pointAt(checkEquipCanbeInlaid(EquipSubtype::eCloth) ? EquipSubtype::eCloth : 0);
	if(guide == GUIDE_DRAW_GOLDEN && step == 7)
		return {panels->inlay.guideHole(), CELL_HOLE, CELL_SHAPE};
	if(guide == GUIDE_EQUIP_UPGRADE && step == 4)
		return pointAt(firstEquipCell(checkEquipCanUpgrade));
	if(guide == GUIDE_EQUIP_UPGRADE && step == 6)
		return pointAt(EquipSubtype::eShoes);
	if(guide == GUIDE_EQUIP_UPGRADE && step == 7)
		return {panels->quality.guidePlus(), {36, 36}, "commonnew_yuanxingjiahao_Normal.png"};
	if(guide == GUIDE_EQUIP_UPGRADE_SUBGUIDE && step == 2)
		return pointAt(checkEquipCanUpgrade(EquipSubtype::eShoes) ? EquipSubtype::eShoes : 0);
	return Screen::guideTarget(guide, step);
}
