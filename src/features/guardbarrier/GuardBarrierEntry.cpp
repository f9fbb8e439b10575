/*
 * Shows the levels in pages of three, lets the player select one, and offers to fight, sweep, buy
 * attempts or clear the cooldown there. onPullData() requests the levels, initUI() creates the
 * lists and connects the buttons, and refresh() fills the level list from the controller.
 * refresh() then clicks a level by code, which leads through select() to the rewards, the attempts
 * and the cooldown. The button handlers take the number of the selected level from the list and
 * leave the requests to the controller. initUI() has to run before refresh(), which uses the lists
 * at once.
 */
#include "features/guardbarrier/GuardBarrierEntry.h"
#include "app/update/UpdateController.h"
#include "config/tables/GuardBarrierCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/PageList.h"
#include <cmath>

namespace {
constexpr int LEVELS_PER_PAGE = 3;

GuardBarrierController &guard()
{
	return the<GuardBarrierController>();
}

// Returns why a level is locked, or an empty text if it is open. The first level is always open. The others require a
// minimum level of the hero, and a victory in the previous level.
std::string getLockReason(int index)
{
	const auto &levels = guard().getLevels();
	if(index == 0)
		return "";
	// `index` counts from 0 and must be a valid position in the controller's list. The hero's
	// level is checked first: if level 30 is required and the hero has 29, the player reads about
	// the hero's level even if the previous level isn't passed either.
	const int requiredHeroLevel = levels[index].level;
	if(the<RoleController>().get_lv() < requiredHeroLevel)
		return text("guard_barrier.open_desc_1", requiredHeroLevel);
	return levels[index - 1].isPassed() ? "" : text("guard_barrier.open_desc_2");
}

// Returns the position, from 1, of the level to select first: the level after the last one that was passed. The hero's
// level may still be too low for it.
int findPositionToSelect()
{
	const auto &levels = guard().getLevels();
	int position = 1;
	// The loop doesn't stop at a level that isn't passed, so the last passed one decides. If the
	// first two of five levels are passed, index 1 sets the position to 2, and then to 3 if the
	// hero has the level that levels[1] asks for. If none is passed, the position stays 1.
	for(int index = 0; index < std::ssize(levels); index++) {
		if(!levels[index].isPassed())
			continue;
		position = index + 1;
		const bool isLast = position == std::ssize(levels);
		if(!isLast && the<RoleController>().get_lv() >= levels[index].level)
			position++;
	}
	return position;
}

// Asks again with the new price if an earlier purchase has raised it in the meantime.
void askToBuyTimes(int levelNumber)
{
	const GuardLevel *level = guard().get_barrier_item(levelNumber);
	if(!level)
		return;
	const int price = level->buy_cost;
	// Runs when the player confirms. The number and the price are copied and the level is looked
	// up again, because `level` points into the controller's vector, which may have changed while
	// the alert was open. If the price has risen from 10 to 20, the question returns with 20 and
	// nothing is bought yet.
	const auto buy = [levelNumber, price] {
		const GuardLevel *currentLevel = guard().get_barrier_item(levelNumber);
		const bool hasPriceChanged = currentLevel && currentLevel->buy_cost != price;
		if(hasPriceChanged)
			askToBuyTimes(levelNumber);
		else
			guard().buy_fight_times(levelNumber);
	};
	showUseGoldAlert({.goldNum = price, .content = text("guard_barrier.confirm_buy", price), .buy = buy});
}

List<RewardItem> &createRewardList(Node &parent, int columns)
{
	auto &list =
		List<RewardItem>::createIn(parent, {.repeat_x = columns, .enable_scroll = false, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) {
		constexpr float ICON_SCALE = 0.875f;
		showGoodTips({item}, cell);
		// This has to follow showGoodTips(), because the icon to be scaled is expected to be the
		// cell's last child.
		cell.children().back()->setScale(ICON_SCALE);
	};
	return list;
}
}

std::vector<int> GuardBarrierEntry::onPullData()
{
	guard().query_info();
	return replyCommandNumbers<GuardedLampLevels>();
}

void GuardBarrierEntry::initUI()
{
	gains = &createRewardList(node("nodeRewardList"), 4);
	firstGains = &createRewardList(node("nodeFirstRewardList"), 3);

	levels = &List<GuardLevel>::createIn(node("nodeList"), {.repeat_x = LEVELS_PER_PAGE});
	autoDisablePageButtons(*levels, node<MenuItem>("btnPrev"), node<MenuItem>("btnNext"));
	levels->renderItemHandler = [this](ListItem &cell, const GuardLevel &level) { renderLevel(cell, level); };
	levels->clickItemHandler = [this](const GuardLevel &level, ListTap tap) {
		// refresh() selects a level through this handler too, and that must not make a sound.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		select(level);
	};

	on("onPrevPage", [this] { turnPage(*levels, -1); });
	on("onNextPage", [this] { turnPage(*levels, 1); });
	onButton("onEnterDungeon", [this] { challenge(); });
	onButton("onSweepDungeon", [this] { guard().sweep_dungeon(getSelectedLevel()); });
	onButton("onBuyFightTimes", [this] { buyAttempts(); });
	onButton("onCleanCD", [this] { askToClearCooldown(); });

	// The player may tap the sweep button again before the result is visible, which would start another sweep.
	keepSubscription(
		the<GameSocket>().subscribeTo<GuardedLampLevelSwept>([this](auto &) { ignoreImpatientTap(node("btnSweep")); }));
}

void GuardBarrierEntry::refresh()
{
	// Read before the new data is set, so that an update keeps the player's selection. A new
	// position is chosen only if nothing was selected or the list has become too short.
	int position = levels->get_selectedIndex();
	levels->set_data(guard().getLevels());
	if(position == 0 || position > levels->get_total_cell())
		position = findPositionToSelect();
	// Rounds up to the page that contains the position: 3 gives 5 / 3 = 1, and 4 gives 6 / 3 = 2.
	levels->set_page((position + LEVELS_PER_PAGE - 1) / LEVELS_PER_PAGE);
	levels->click_item(position);
}

void GuardBarrierEntry::renderLevel(ListItem &cell, const GuardLevel &level) const
{
	const GuardBarrierRow *row = the<GuardBarrierCfg>().get_barrier(level.level);
	if(!row)
		return;

	Layout &form = cell.load("ui/guardbarrier/item");
	// Cells count from 1, levels from 0. This relies on the list showing the controller's levels
	// in the same order; if it were sorted or filtered, the reasons would belong to other levels.
	const std::string lockReason = getLockReason(cell.get_cell_id() - 1);
	const bool isOpen = lockReason.empty();
	form.node("nodeLocked").setVisible(!isOpen);
	form.node("nodeOpen").setVisible(isOpen);
	form.node<Label>("ttfLock").setText(lockReason);

	constexpr Size SILHOUETTE_SIZE{150, 190};
	constexpr Rgb SILHOUETTE_COLOR{46, 19, 12};
	const std::string picture = "images/headandhalf/half_" + std::to_string(row->image) + ".png";
	for(const char *parent : {"nodeFigure", "nodeShadow"}) {
		auto &silhouette = form.node(parent).addNew<Sprite>(picture);
		silhouette.stretchTo(SILHOUETTE_SIZE);
		silhouette.setColor(SILHOUETTE_COLOR);
	}

	form.node<Label>("ttfName").setText(row->name);
	form.node("ttfBest").setVisible(isOpen);
	form.node<Label>("ttfBest").setText(std::to_string(level.passed_max_wave) + "/" + std::to_string(level.max_wave));
}

void GuardBarrierEntry::select(const GuardLevel &level)
{
	const GuardBarrierRow *row = the<GuardBarrierCfg>().get_barrier(level.level);
	// Without a row in the table the list is emptied, so that it doesn't keep the rewards of the
	// level selected before.
	firstGains->set_data(row ? rewardsStrToRewardItems(row->first_passed_rewards) : RewardItems());
	gains->set_data(RewardItems(level.reward_items));
	node("sprTaken").setVisible(level.isPassed());
	// Takes the selection from the list instead of `level`, so the list must already have this
	// level as its selected one.
	showAttemptsAndCooldown();
}

void GuardBarrierEntry::showAttemptsAndCooldown()
{
	const GuardLevel *level = getSelectedLevelData();
	if(!level)
		return;
	node<Label>("ttfTimes")
		.setText(std::to_string(level->remain_fight_times) + "/" + std::to_string(level->max_fight_times));
	Node &cooldownNode = node("nodeCD");
	cooldownNode.setVisible(level->cooldown.seconds() > 0);
	// The callback hides the cooldown when the time is up, without waiting for new data from the
	// server.
	countDown(node<Label>("ttfCD"), level->cooldown, format_time1, [&cooldownNode] { cooldownNode.setVisible(false); });
}

const GuardLevel *GuardBarrierEntry::getSelectedLevelData() const
{
	return guard().get_barrier_item(getSelectedLevel());
}

int GuardBarrierEntry::getSelectedLevel() const
{
	// Positions count from 1, so position 2 reads element 1. `levels` is null until initUI() has
	// created the list, and a position beyond the current data counts as no selection.
	const int position = levels ? levels->get_selectedIndex() : 0;
	if(position == 0 || position > std::ssize(levels->get_data()))
		return 0;
	return levels->get_data()[position - 1].level;
}

void GuardBarrierEntry::challenge()
{
	const int level = getSelectedLevel();
	// The dungeon is entered from the callback of the resource check. The level is copied at the
	// tap, so a later change of the selection has no effect on it.
	if(const GuardBarrierRow *row = the<GuardBarrierCfg>().get_barrier(level))
		the<UpdateController>().check_res_by_scene(row->scene_id, [level] { guard().enter_dungeon(level); });
}

void GuardBarrierEntry::buyAttempts()
{
	askToBuyTimes(getSelectedLevel());
}

void GuardBarrierEntry::askToClearCooldown()
{
	constexpr double SECONDS_PER_MINUTE = 60;
	const GuardLevel *level = getSelectedLevelData();
	if(!level)
		return;
	// Rounded up, so that a started minute counts as a whole one: 61 seconds give 2 minutes, 60
	// seconds give 1.
	const int minutes = std::ceil(level->cooldown.seconds() / SECONDS_PER_MINUTE);
	showAlert(AlertOKCancel{.content = text("guard_barrier.confirm_clean_cd", minutes),
							.okCallback = [number = level->level] { guard().clean_cd(number); }});
}
