/*
 * Shows the gates of the abyss and the rewards behind the selected one. initUI lists all series
 * and clicks the first gate from code; each click goes through selectSeries, which stores the
 * series and shows the rewards of its first barrier. The open button then leads to
 * AbyssBarrierSelectUI if the player's level is high enough. showAbyssRewards is shared with the
 * room screen.
 */
#include "features/abyss/AbyssEntryUI.h"
#include "config/tables/AbyssCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/abyss/AbyssBarrierSelectUI.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssGoods.h"
#include "features/abyss/AbyssInviteTeammateUI.h"
#include "features/role/RoleController.h"
#include "ui/ActivityAboutUI.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

namespace {
constexpr int VISIBLE_GATES = 3;
constexpr Rgb LOCKED_COLOR{58, 40, 52}; // shows only a silhouette

bool isSeriesOpen(const AbyssSeriesRow &series)
{
	return the<RoleController>().get_lv() >= series.open_lv;
}

void renderGate(ListItem &cell, const AbyssSeriesRow *series)
{
	// The level alone decides between gate and lock. The note further down asks for more: a
	// barrier that the player can enter now, with enough tickets.
	const bool isOpen = isSeriesOpen(*series);
	Layout &form = cell.load("ui/abyss_entry_item");
	form.node("nodeOpen").setVisible(isOpen);
	form.node("nodeMouth").setVisible(isOpen);
	form.node("nodeLock").setVisible(!isOpen);

	form.node<Label>("labelName").setText(series->name);
	form.node<Label>("labelOpenDesc").setText(text("abyss.open_abyss_barrier_level", series->open_lv));
	form.node<Label>("ttfOpenLevelTip").setText(text("abyss.open_level_tip"));
	form.node<Label>("labelBestResult").setText(text("multiCopy.level_tip", series->open_lv));

	auto &portrait = form.node<Sprite>("nodeIcon");
	portrait.setFrame("images/headandhalf/" + series->icon + ".png");
	portrait.setColor(isOpen ? Color::WHITE : LOCKED_COLOR);
	form.node("sprNote").setVisible(the<AbyssController>().isSerieCanPlay(series->id));
}
}

void showAbyssRewards(Node &parent, const std::vector<RewardEntry> &rewards)
{
	constexpr int VISIBLE_REWARDS = 6;
	// Called again for each selected gate, so the previous list has to go first.
	parent.removeChildren();

	auto &list = List<RewardItem>::createIn(parent, {.repeat_x = VISIBLE_REWARDS, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) {
		showGoodTips({item}, cell, {.promised = true});
		Node &rewardRow = *cell.children().back(); // added by showGoodTips
		// Scales the icons to the height of the cell: a cell 60 high with icons of 120 gives a
		// scale of 0.5.
		rewardRow.setScale(cell.size().height / IconLook().size.height);
	};
	list.set_data(rewardsStrToRewardItems(rewards));
}

void AbyssEntryUI::showDlg()
{
	// While the room screen exists the player belongs to a team, so the room comes to the front
	// instead of a second way into the abyss.
	if(auto *room = AbyssInviteTeammateUI::getBuiltInstance())
		room->bringToFront();
	else
		Screen::showDlg();
}

void AbyssEntryUI::initUI()
{
	onButton("onOpenAbyss", [this] { openSelectedSeries(); });
	onButton("onAbout", [] { ActivityAboutUI::showDlg(text("about_abyss")); });

	auto &gates =
		List<const AbyssSeriesRow *>::createIn(node("nodeBarrierBG"), {.repeat_x = VISIBLE_GATES, .align_page = true});
	gates.renderItemHandler = renderGate;
	gates.clickItemHandler = [this](const AbyssSeriesRow *chosenSeries, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playButtonClickEffect();
		selectSeries(*chosenSeries);
	};

	std::vector<const AbyssSeriesRow *> allSeries;
	// Binding by reference matters: the list keeps pointers to the table's own rows, and a copy
	// would be gone after each step.
	for(auto &[id, row] : the<AbyssCfg>().getSeries())
		allSeries.push_back(&row);
	const int missingGates = std::max(0, VISIBLE_GATES - int(allSeries.size()));
	// With two series in a list 900 wide, one gate is missing and the list moves right by 900 / 3
	// / 2 = 150, half a gate. With three or more it stays at 0.
	gates.setX(missingGates * gates.size().width / VISIBLE_GATES / 2); // centre a smaller number of gates
	gates.set_data(allSeries);
	// Needs the handler and the data set above, since this click selects the first series and
	// fills the reward row.
	gates.click_item(1);
}

void AbyssEntryUI::selectSeries(const AbyssSeriesRow &chosen)
{
	series = &chosen;
	const auto barriers = the<AbyssCfg>().getBarriersFromSeriesID(chosen.id);
	// A series without barriers can still be selected, but the rewards shown before then stay.
	if(!barriers.empty())
		showAbyssRewards(node("nodeRewardBG"), barriers.front()->dis_rewards);
}

void AbyssEntryUI::openSelectedSeries() const
{
	if(!series)
		return;
	// A locked gate can be selected to see its rewards, so the level is checked only here, on
	// opening.
	if(!isSeriesOpen(*series))
		return showFailMsg(text("abyss.open_serie_fail", series->open_lv));
	AbyssBarrierSelectUI::showDlg(*series);
}
