/*
 * Shows the player's generals in a list and hands the selected one to a GeneralPanel. `selected`
 * links the two: a click on an item sets it, and info() uses it to fetch the latest record.
 * refresh() first rebuilds the list, which may change the selection, and then draws the details.
 * onPullData() requests the data, and later changes arrive as events that call refresh() again.
 * The list and the panel are created in initUI(), so nothing can be drawn before it.
 */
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
constexpr int ROWS_PER_PAGE = 4;
}

std::vector<int> GeneralUI::onPullData()
{
	the<GeneralController>().query_info();
	return replyCommandNumbers<GeneralList>();
}

void GeneralUI::initUI()
{
	// The panel is an optional because its constructor already looks up nodes, which the screen
	// can't offer while it is being constructed itself.
	panel.emplace(*this, GeneralPanel::Places{.name = "ttfGeneralName",
											  .level = "ttfGeneralLv",
											  .attributes = "nodeGeneralAttrList",
											  .spirits = "nodeSpiritProgress",
											  .scale = 2.2f});

	generals =
		&List<int>::createIn(node("nodeMyGeneralList"), {.repeat_y = ROWS_PER_PAGE, .direction = DIRECTION_VERTICAL});
	generals->renderItemHandler = [this](ListItem &cell, int id) { renderGeneral(cell, id); };
	generals->clickItemHandler = [this](int id, ListTap tap) {
		// Clicks that the screen makes itself, such as click_item(1) in fillList(), stay silent.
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
	onButton("menuItemOpenGeneralListUI", [] { GeneralListUI::showDlg(); });

	// These buttons do nothing if the player has no general.
	const auto onGeneralButton = [this](const char *handler, void (*callback)(const GeneralInfo &)) {
		// Looks the record up at the time of the tap, so the action works with current values and
		// not with those from initUI().
		onButton(handler, [this, callback] {
			if(const GeneralInfo *selectedInfo = info())
				callback(*selectedInfo);
		});
	};
	onGeneralButton("menuItemOpenGeneralUpgradeUI", [](const GeneralInfo &info) { GeneralUpgradeUI::showDlg(info); });
	onGeneralButton("menuItemUpStar", askGeneralUpStar);
	onGeneralButton("menuItemGetReady", toggleFightingGeneral);
	onGeneralButton("onAddSpirit", [](const GeneralInfo &info) {
		if(const GeneralRow *general = the<GeneralCfg>().get(info.base_id))
			showLackOfResAlert(general->spirit_id);
	});
}

void GeneralUI::resizeStage()
{
	DialogUI::resizeStage(); // first called when the screen has been built, later when the window's size changes
	// The member is emptied before the call, so the callback runs once although this method is
	// called for every resize, and even if the callback itself causes another one.
	const auto callback = std::exchange(whenBuilt, nullptr);
	if(callback)
		callback();
}

Node *GeneralUI::findTutorialTarget(const std::string &button)
{
	const GeneralInfo *selectedInfo = info();
	const bool isWaiting = selectedInfo && !fightsBesideHero(*selectedInfo);
	return isWaiting ? &node(button) : nullptr;
}

const GeneralInfo *GeneralUI::info() const
{
	// 0 means that nothing is selected. Callers have to expect null.
	return selected ? the<GeneralController>().get_general_info(selected) : nullptr;
}

void GeneralUI::refresh()
{
	// Must come first: if the selected general is no longer in the list, fillList() selects
	// another, and the next line shows that one.
	fillList();
	showSelectedGeneral();
	showCombatPower(node("nodeSysAddPower"), the<GeneralController>().get_general_data().total_add_power);
}

// The active general comes first.
void GeneralUI::fillList()
{
	std::vector<int> ids;
	// Generals without a table row are left out. renderGeneral() and showSelectedGeneral() rely on
	// this when they dereference the row without a check.
	for(auto &[id, generalInfo] : the<GeneralController>().get_general_data().general_infos)
		if(the<GeneralCfg>().get(id))
			ids.insert(fightsBesideHero(generalInfo) ? ids.begin() : ids.end(), id);
	const auto selectedId = std::find(ids.begin(), ids.end(), selected);
	// Has to be read before set_data(), which fills the list.
	const bool isFirstTime = generals->get_total_cell() == 0;
	generals->set_data(ids);
	node("sprNoteGeneralList").setVisible(the<GeneralController>().isGeneralAnyCanDo());
	if(selectedId != ids.end()) {
		const int index = selectedId - ids.begin();
		// Moves the page only when the list is first filled, so later refreshes don't take the
		// player away from the place they have scrolled to. Pages count from 1: index 5 is the
		// sixth general and gives page 5 / 4 + 1 = 2.
		if(isFirstTime)
			generals->set_page(index / ROWS_PER_PAGE + 1);
		return generals->set_selected_item(index + 1);
	}
	// Nothing is selected yet, or the selected general isn't in the list any more. The click
	// selects the first one through clickItemHandler; if there is none to click, `selected` stays
	// 0 and showSelectedGeneral() switches to the node for an empty list.
	selected = 0;
	generals->click_item(1);
}

void GeneralUI::renderGeneral(ListItem &cell, int id)
{
	const auto &controller = the<GeneralController>();
	const GeneralRow &general = *the<GeneralCfg>().get(id);
	const GeneralInfo *generalInfo = controller.get_general_info(id);
	if(!generalInfo)
		return;

	constexpr float PORTRAIT_SIZE = 76;
	Layout &form = cell.load("ui/mingjiang_item");
	writeInQualityColor(form.node<Label>("ttfName"), general.name, general.color);
	form.node<Label>("ttfPower").setText(std::to_string(generalInfo->power));
	form.node("nodeUse").setVisible(fightsBesideHero(*generalInfo));
	form.node<Sprite>("careerIcon").setFrame(get_career_icon_res(general.career));
	if(const auto portrait = createGeneralPortrait(general, PORTRAIT_SIZE))
		form.node("nodeHead").add(portrait);
	// The mark on the cell combines both hints, which the panel shows separately for the selected
	// general.
	form.node("sprNote").setVisible(controller.isGeneralCanUpStar(id) || controller.isGeneralCanUpLv(id));
}

void GeneralUI::showSelectedGeneral()
{
	const GeneralInfo *selectedInfo = info();
	node("nodeGeneralInfo").setVisible(selectedInfo);
	node("nodeNobody").setVisible(!selectedInfo);
	// Without a record the panel is emptied, and the general's table row below is never touched.
	if(!selectedInfo)
		return panel->clear();
	panel->show(*the<GeneralCfg>().get(selected), selectedInfo);
	node<Label>("ttfGetReady").setText(text(getFightButtonTextKey(*selectedInfo)));
}
