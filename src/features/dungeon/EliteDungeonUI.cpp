/*
 * Shows the elite barriers in a paged list and the details of one of them below a common
 * selection. Taps, page changes and campaign events lead to select(), which fills the detail panel
 * and sets the barrier id that challenge() and sweep() act on. The cells draw their own state from
 * Campaign, so a change of attempts needs a refresh of the list, while a change of chapter data
 * needs another select(). Buying attempts is offered both by a cell and by sweep().
 */
#include "features/dungeon/EliteDungeonUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/ChapterCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/dungeon/DungeonWidgets.h"
#include "features/role/BuyPsUI.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int BARRIERS_PER_PAGE = 4;

// Rounds up: positions 1 to 4 are on page 1, and position 5 gives (5 + 3) / 4 = 2.
int getPage(int position) // both count from 1
{
	return (position + BARRIERS_PER_PAGE - 1) / BARRIERS_PER_PAGE;
}

std::string getOpenCondition(const BarrierRow &row)
{
	// A barrier whose predecessor has no row, such as the first one, has no condition to name.
	const BarrierRow *previous = the<BarrierCfg>().get(row.prev_barrier);
	return previous ? text("elitedungeon.open_condition", previous->name) : text("common.not_applicable");
}
}

void EliteDungeonUI::initUI()
{
	on("onCloseDialog", [this] {
		hideDlg();
		the<SacredWeaponController>().erase_return_info(); // the player won't return to the sacred weapons now
	});
	onButton("menuItemEnterDungeon", [this] { challenge(); });
	onButton("menuItemDungeonSweep", [this] { sweep(); });
	on("menuItemPrevChapter", [this] { turnPage(*barriers, -1); });
	on("menuItemNextChapter", [this] { turnPage(*barriers, 1); });
	onButton("onBuyPs", [] { BuyPsUI::showDlg(); });
	BuyPsUI::showStaminaRecoveryWhileHeld(node<PushButton>("btnPs"), BuyPsUI::PressSound::click);

	Node &listParent = node("nodeBarrierList");
	// Scrolling is off because pages are turned by the two buttons and by the swipes set up below.
	barriers = &List<const BarrierRow *>::createIn(
		listParent, {.repeat_x = BARRIERS_PER_PAGE, .enable_scroll = false, .enable_click = false, .align_page = true});
	autoDisablePageButtons(*barriers, node<MenuItem>("btnPrevChapter"), node<MenuItem>("btnNextChapter"));
	// The handlers are set before the list gets its data and its first click, since that click
	// must reach select() to fill the panel.
	barriers->renderItemHandler = [this](ListItem &cell, const BarrierRow *row) { renderCell(cell, *row); };
	barriers->clickItemHandler = [this](const BarrierRow *row, ListTap tap) {
		// Selections made by click_item(), on opening or after a page change, stay silent.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		select(row->id);
	};
	barriers->pageChangeHandler = [this](int page) { moveSelectionToPage(page); };
	// Doesn't affect taps on the buttons in a cell.
	turnPagesBySwipes(listParent, *barriers, {.sound = true, .mustEndInside = true});

	const auto eliteBarriers = getBarriersByType(DungeonType::eElite);
	barriers->set_data(eliteBarriers);
	const int position = findPositionToSelect(eliteBarriers, target);
	// The page is set before the click. Nothing is selected yet at that moment, so
	// moveSelectionToPage() leaves the selection alone.
	barriers->set_page(getPage(position));
	barriers->click_item(position);

	showBalance(node<Label>("ttfPS"), node("nodePs"), CurrencyType::ePs);
	keepSubscription(the<Event>().Register(ON_BARRIER_INFO_CHANGE, [this](int barrier) { select(barrier); }));
	// Selecting the same barrier again rebuilds the star boxes, which don't update themselves.
	// Before the first selection the id is 0 and select() returns early.
	keepSubscription(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { select(selected); }));
	keepSubscription(the<Event>().Register(ON_ELITEDUN_SWEEP_TIME_CHANGE, [this] { barriers->refresh(); }));
	// The server also sends the chapters on a new day, which brings new attempts.
	keepSubscription(the<GameSocket>().subscribeTo<CampaignChapters>([this](auto &) { barriers->refresh(); }));
}

// ---------------------------------------------------------------- the list of barriers

void EliteDungeonUI::renderCell(ListItem &cell, const BarrierRow &row)
{
	// A barrier that the server has sent nothing about is drawn as locked.
	const auto &info = getBarrierInfoOrDefault(row.id);
	const bool isOpen = info.enable == 1;
	// Holds only the id, so the handler depends neither on this screen nor on the row.
	const auto buyAttempts = [id = row.id](int, Node &) { askToBuyAttempts(id); };
	Layout &form = cell.load("ui/jyfbListItem", {{"menuItemBuyTimes", buyAttempts}});

	form.node<Label>("ttfName").setText(row.name);
	form.node<Label>("ttfPower").setText(std::to_string(row.power));
	form.node<Label>("ttfTimes").setText(std::to_string(info.remain_times));
	form.node<Label>("ttfLevel").setText(std::to_string(row.enable_lv));
	form.node<Label>("ttfCondition").setText(getOpenCondition(row));
	form.node("nodeOpen").setVisible(isOpen);
	form.node("nodeLock").setVisible(!isOpen);
	// The evaluation is used directly as the number of lit stars.
	form.node("nodeEvalution").add(create_dungeon_evaluation_stars(info.evaluation));
	showEnemyPortrait(form.node("nodePortrait"), row);

	constexpr int UNLOCK_EFFECT = 908;
	auto &campaign = the<Campaign>();
	// Campaign remembers one newly opened barrier. The flag is cleared when its cell is drawn, so
	// that later refreshes don't play the effect again; cells of other barriers leave it set.
	const bool isNew = isOpen && campaign.getOpenNextState() && campaign.getOpenBarrierID() == row.id;
	if(isNew) {
		campaign.setOpenNextState(false);
		cell.add(SceneEffect::create(UNLOCK_EFFECT));
	}
}

// Selects the first barrier of the page, unless the selected one is on it.
void EliteDungeonUI::moveSelectionToPage(int page)
{
	// Position 0 means that nothing is selected yet. Otherwise, with position 3 selected, a turn
	// to page 3 clicks (3 - 1) * 4 + 1 = 9, and the click handler calls select().
	const int selectedPosition = barriers->get_selectedIndex();
	const int firstPosition = (page - 1) * BARRIERS_PER_PAGE + 1;
	if(selectedPosition && getPage(selectedPosition) != page)
		barriers->click_item(firstPosition);
}

// ---------------------------------------------------------------- the selected barrier

void EliteDungeonUI::select(int barrier)
{
	// An id without a barrier or chapter row leaves both the panel and the previous selection
	// unchanged.
	const BarrierRow *row = the<BarrierCfg>().get(barrier);
	const ChapterRow *chapter = row ? the<ChapterCfg>().get(row->chapter_id) : nullptr;
	if(!chapter)
		return;
	selected = barrier;
	node<Label>("ttfTitle").setText(chapter->name);

	// The old icons must go first, since select() runs repeatedly, even for the same barrier.
	const auto showRewards = [&](const char *parentName, const std::vector<RewardEntry> &rewards) {
		node(parentName).removeChildren();
		showGoodTips(rewardsStrToRewardItems(rewards), node(parentName), {10, Align::start});
	};
	showRewards("nodeBossReward", row->boss_reward);
	showRewards("nodePossibleReward", row->possible_reward);

	// Shown only until the barrier has been passed for the first time.
	node("nodeFirstPass").setVisible(getBarrierInfoOrDefault(barrier).evaluation == DungeonEvaluation::eNotPass);
	node("nodeStarReward").removeChildren();
	node("nodeStarReward").add(create_dungeon_star_rewards(chapter->id));
	node<Label>("ttfPSConsume").setText(std::to_string(row->phy_strength));
}

void EliteDungeonUI::challenge()
{
	const BarrierRow *row = the<BarrierCfg>().get(selected);
	if(!row)
		return;
	// The checks run from the barrier's state to the player's means, and the first failure is the
	// one reported.
	const auto &info = getBarrierInfoOrDefault(selected);
	if(info.enable != 1)
		return showFailMsg(text("elitedungeon.barrier_not_enabled"));
	// The missing attempts are reported only if the stamina suffices. With 10 stamina, a cost of
	// 12 and no attempts, the call goes on to enterBarrier(), which reports the stamina instead.
	if(the<RoleController>().get_ps() >= row->phy_strength && info.remain_times == 0)
		return showFailMsg(text("elitedungeon.no_enter_times"));
	// The screen closes only once the dungeon has been entered, so it stays open if enterBarrier()
	// refuses.
	enterBarrier(selected, [] { closeDlg(); });
}

void EliteDungeonUI::sweep()
{
	if(!selected)
		return;
	// A sweep requires at least the first grade; merely passing the barrier isn't enough.
	if(getBarrierInfoOrDefault(selected).evaluation < DungeonEvaluation::eFirstGrade)
		return showFailMsg(text("dungeon.startsweepfail_barrier_not_s"));
	// No record is passed along, as this sweep isn't started for particular goods.
	if(getBarrierInfoOrDefault(selected).remain_times > 0)
		DungeonSweepUI::showDlg({.number = selected});
	else
		askToBuyAttempts(selected);
}

// Asks again if an earlier purchase has raised the price meanwhile.
void EliteDungeonUI::askToBuyAttempts(int barrier)
{
	// The price that the player sees and agrees to. If the dialog offered 50 and the price is 100
	// by the time of the tap, nothing is bought and a new dialog names 100. The function is static
	// and the callback holds two numbers, so the dialog doesn't need this screen.
	const int price = getBarrierInfoOrDefault(barrier).buy_times_cost;
	const auto buy = [barrier, price] {
		const bool isSamePrice = getBarrierInfoOrDefault(barrier).buy_times_cost == price;
		if(isSamePrice)
			the<Campaign>().buy_elite_dungeon_times(barrier);
		else
			askToBuyAttempts(barrier);
	};
	showAlert(AlertOKCancel{.content = text("dungeon.buy_elite_dungeon_times_confirm", price), .okCallback = buy});
}
