#include "features/general/GeneralUI.h"
#include "config/tables/GeneralCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/general/GeneralListUI.h"
#include "features/general/GeneralUpgradeUI.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/LackOfRes.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int ROWS = 4;
constexpr float HEAD = 76;
}

std::vector<int> GeneralUI::onPullData()
{
	the<GeneralController>().query_info();
	return replyCommandNumbers<SCMD13500>();
}

void GeneralUI::initUI()
{
	panel.emplace(*this, GeneralPanel::Places{.name = "ttfGeneralName",
											  .level = "ttfGeneralLv",
											  .attributes = "nodeGeneralAttrList",
											  .spirits = "nodeSpiritProgress",
											  .scale = 2.2f});
	generals = &List<int>::createIn(node("nodeMyGeneralList"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	generals->renderItemHandler = [this](ListItem &cell, int id) { renderGeneral(cell, id); };
	generals->clickItemHandler = [this](int id, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		selected = id;
		showSelectedGeneral();
	};
	initButtons();
	// ON_CHECK_NOTICE_UPDATE also reports changes of the bag.
	for(auto *changed : {&ON_GENERAL_INFO_UPDATE, &ON_CHECK_NOTICE_UPDATE})
		keepSubscription(the<Event>().Register(*changed, [this] { refresh(); }));
	keepSubscription(
		the<Event>().Register(ON_GENERAL_GETREADY_SUCCESS, [this] { // the active general is now the first in the list
			generals->set_page(1);
			generals->click_item(1);
		}));
}

void GeneralUI::initButtons()
{
	const auto forHim = [this](const char *handler, void (*act)(const GeneralInfo &)) {
		onButton(handler, [this, act] {
			if(const GeneralInfo *his = info())
				act(*his);
		});
	};
	onButton("menuItemOpenGeneralListUI", [] { GeneralListUI::showDlg(); });
	forHim("menuItemOpenGeneralUpgradeUI", [](const GeneralInfo &his) { GeneralUpgradeUI::showDlg(his); });
	forHim("menuItemUpStar", askGeneralUpStar);
	forHim("menuItemGetReady", [](const GeneralInfo &his) { toggleFightingGeneral(his); });
	forHim("onAddSpirit", [](const GeneralInfo &his) {
		if(const GeneralRow *general = the<GeneralCfg>().get(his.base_id))
			showLackOfResAlert(general->spirit_id);
	});
}

void GeneralUI::resizeStage()
{
	DialogUI::resizeStage();
	if(const auto call = std::exchange(whenBuilt, nullptr))
		call();
}

Node *GeneralUI::findTutorialTarget(const std::string &button)
{
	return info() && info()->fight != 1 ? &node(button) : nullptr;
}

const GeneralInfo *GeneralUI::info() const
{
	return selected ? the<GeneralController>().get_general_info(selected) : nullptr;
}

void GeneralUI::refresh()
{
	fillList();
	showSelectedGeneral();
	showCombatPower(node("nodeSysAddPower"), the<GeneralController>().get_general_data().total_add_power);
}

// The active general comes first.
void GeneralUI::fillList()
{
	std::vector<int> ids;
	for(auto &[id, his] : the<GeneralController>().get_general_data().general_infos)
		if(the<GeneralCfg>().get(id))
			ids.insert(his.fight == 1 ? ids.begin() : ids.end(), id);
	const auto now = std::find(ids.begin(), ids.end(), selected);
	const int row = now == ids.end() ? 0 : now - ids.begin() + 1;
	generals->set_data(ids);
	node("sprNoteGeneralList").setVisible(the<GeneralController>().isGeneralAnyCanDo());
	if(row)
		return generals->set_selected_item(row);
	selected = 0;
	generals->click_item(1);
}

void GeneralUI::renderGeneral(ListItem &cell, int id)
{
	const auto &controller = the<GeneralController>();
	const GeneralRow &general = *the<GeneralCfg>().get(id);
	const GeneralInfo *his = controller.get_general_info(id);
	if(!his)
		return;
	Layout &form = cell.load("ui/mingjiang_item");
	writeInQualityColor(form.node<Label>("ttfName"), general.name, general.color);
	form.node<Label>("ttfPower").setText(std::to_string(his->power));
	form.node("nodeUse").setVisible(his->fight == 1);
	form.node<Sprite>("careerIcon").setFrame(get_career_icon_res(general.career));
	if(const auto head = createGeneralPortrait(general, HEAD))
		form.node("nodeHead").add(head);
	form.node("sprNote").setVisible(controller.isGeneralCanUpStar(id) || controller.isGeneralCanUpLv(id));
}

void GeneralUI::showSelectedGeneral()
{
	const GeneralInfo *his = info();
	node("nodeGeneralInfo").setVisible(his);
	node("nodeNobody").setVisible(!his);
	if(!his)
		return panel->clear();
	panel->show(*the<GeneralCfg>().get(selected), his);
	node<Label>("ttfGetReady").setText(text(getFightButtonTextKey(*his)));
}
