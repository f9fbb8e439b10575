/*
 * Shows the tower in town: the hero's next floors, their rewards, the ranking and the state of a
 * sweep. The screen first asks for the tower's state; initUI() then sets up what is built once,
 * and refresh() redraws what changes with the state. Buttons call the tower controller or open
 * another screen. When a floor's sweep time runs out, the countdown tells the controller and calls
 * refresh(), which starts the next countdown.
 */
#include "features/tower/TowerUI.h"
#include "app/update/UpdateController.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/TowerCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "features/guide/GuideManager.h"
#include "features/tower/TowerController.h"
#include "features/tower/TowerRankRewardUI.h"
#include "features/tower/TowerRewardUI.h"
#include "scene/Dress.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"

namespace {
// The floor on which the hero fights next; the top floor if all are won.
int getNextFloor()
{
	// After the top floor is won, cur_barrier is one past it. In a tower of 100 floors, 101
	// becomes 100, so that the screen still has a floor to show.
	return std::min<int>(tower().getTowerInfo().cur_barrier, the<TowerCfg>().getTowerFloors());
}

// Fills one row of the ranking. The mark for the player's own row depends on the player id, as
// names or levels wouldn't identify the player.
void renderClimber(ListItem &cell, const DATA_TOWER_RANK &climber)
{
	Layout &form = cell.load("ui/mail/towerRankListItem");
	showPlayerRank(form, climber.rank);
	form.node("nodeOwn").setVisible(climber.player_id == getMyCard().player_id);
	showPortrait(form.node("nodeIcon"), climber.player_career);
	form.node<Label>("ttfName").setText(climber.player_name);
	form.node<Label>("ttfLevel").setText(levelText(climber.player_lv));
	form.node<Label>("ttfFloor").setText(text("tower.cur_barrier", climber.max_barrier));
}
}

std::vector<int> TowerUI::onPullData()
{
	tower().requestTowerInfo();
	return replyCommandNumbers<TowerState>();
}

void TowerUI::initUI()
{
	onButton("onChallenge", [this] { challengeNextFloor(); });
	onButton("onSweep", [] { tower().fastSweep(); });
	// The reset is only requested once the player has confirmed the alert.
	onButton("onReset", [] {
		showAlert(
			AlertOKCancel{.content = text("tower.reset_tips"), .okCallback = [] { tower().resetTowerBarrier(); }});
	});
	onButton("onGetSweepReward", [] { TowerRewardUI::showDlg(); });
	onButton("onRankReward", [] { TowerRankRewardUI::showDlg(); });

	const auto hero = createHeroFigure();
	hero->runAnimation("run");
	node("nodeHero").add(hero);
	// The ranking is built here and not in refresh(), so its move-in animation doesn't start again
	// after each swept floor.
	showRanking();
}

void TowerUI::finishAnimation()
{
	// The guide waits until the screen's animation has finished, and is only shown if there is a
	// sweep reward to claim.
	if(tower().getTowerInfo().has_reward == 1)
		the<GuideManager>().showGuide(GuideId::GUIDE_TOWER);
}

void TowerUI::showRanking()
{
	node<Label>("ttfMyRank").setText(tower().getRankText());
	auto &list =
		List<DATA_TOWER_RANK>::createIn(node("nodeRankListBg"), {.repeat_y = 7, .direction = DIRECTION_VERTICAL});
	list.renderItemHandler = renderClimber;
	list.set_data(tower().getTowerInfo().rank);
	list.prepareMoveIn();
	list.runActionMoveIn();
}

void TowerUI::refresh()
{
	const TowerState &info = tower().getTowerInfo();
	// The number is a new node each time. Without the removal, a refresh would put it on top of
	// the old one.
	node("nodeHistoryFloor").removeChildren();
	node("nodeHistoryFloor").add(getArtNum("common_zhandouli", info.max_barrier));
	node<Label>("ttfCurFloor").setText(text("tower.cur_barrier", getNextFloor()));
	node<Label>("ttfMyPower").setText(std::to_string(info.my_power));
	node("nodeLeftReset").setVisible(info.remain_reset_times > 0);
	node<Label>("ttfLeftReset").setText(std::to_string(info.remain_reset_times));

	const bool isSweeping = info.sweep_status == 1;
	const bool hasReward = info.has_reward == 1;
	node<MenuItem>("btnChallenge").setEnabled(!isSweeping);
	node<MenuItem>("btnReset").setEnabled(!isSweeping);
	node<MenuItem>("btnGetReward").setEnabled(hasReward);
	node("sprRewardWaits").setVisible(hasReward);
	// Sweeping needs a floor that was won before. With max_barrier 8, the button works at
	// cur_barrier 5 to 8, but not at 9, which has to be fought.
	node<MenuItem>("btnSweep").setEnabled(info.max_barrier >= info.cur_barrier);

	showFloors();
	showFloorRewards();
	showSweepState();
}

// Starts with the floor below the hero. Nothing is shown above the top floor.
void TowerUI::showFloors()
{
	constexpr int VISIBLE_FLOORS = 4;
	const int topFloor = the<TowerCfg>().getTowerFloors();
	// With next floor 1 the four nodes show floors 0 to 3, where 0 is the ground. With next floor
	// 100 of 100 they show 99 and 100, and the two nodes above are hidden.
	const int lowestVisibleFloor = getNextFloor() - 1;
	for(int i = 0; i < VISIBLE_FLOORS; i++) {
		const int floor = lowestVisibleFloor + i;
		const std::string suffix = std::to_string(i);
		node("nodeFloor" + suffix).setVisible(floor <= topFloor);
		node("nodeSign" + suffix).setVisible(floor > 0); // the ground has no sign
		node<Label>("ttfFloor" + suffix).setText(text("tower.cur_barrier", floor));
	}
}

void TowerUI::showFloorRewards()
{
	// As getNextFloor() stops at the top floor, that floor's rewards stay visible after everything
	// is won.
	const TowerFloorRow *row = the<TowerCfg>().get(getNextFloor());
	if(!row)
		return;
	node<Label>("ttfRecommendPower").setText(std::to_string(row->power));

	// Normal rewards come first and special ones after them, in a single list.
	RewardItems rewards = rewardsStrToRewardItems(row->reward);
	for(auto &item : rewardsStrToRewardItems(row->spec_reward))
		rewards.push_back(item);

	Node &rewardList = node("nodeRewardBg");
	// The list is created anew on each refresh, so the previous one has to be removed.
	rewardList.removeChildren();
	auto &list = List<RewardItem>::createIn(rewardList, {.repeat_x = 4, .enable_click = false, .align_page = true});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) {
		constexpr float ICON_SCALE = 0.78f;
		showGoodTips({item}, cell);
		// Scales the last child, which relies on showGoodTips() having just added the icon at the
		// end of the cell.
		cell.children().back()->setScale(ICON_SCALE);
	};
	list.set_data(rewards);
}

void TowerUI::showSweepState()
{
	const bool isSweeping = tower().getTowerInfo().sweep_status == 1;
	node<Label>("ttfSweepStatus").setText(text(isSweeping ? "tower.sweep_status2" : "tower.sweep_status1"));
	auto &timeLabel = node<Label>("ttfLeftTime");
	if(!isSweeping)
		return timeLabel.setText(text("tower.sweep_tip"));

	// The fraction is cut off: 9.7 seconds are shown as 9.
	const auto formatSeconds = [](double seconds) { return text("tower.second", int(seconds)); };
	// The controller has to move on before refresh(), which calls this method again and starts a
	// countdown with the new time left.
	const auto onFloorSwept = [this] {
		tower().sweepTimeUp();
		refresh();
	};
	countDown(timeLabel, tower().getSweepTimeLeft(), formatSeconds, onFloorSwept);
}

void TowerUI::challengeNextFloor()
{
	// Uses cur_barrier itself and not getNextFloor(), whose limit would hide that the top floor is
	// already won.
	const int floor = tower().getTowerInfo().cur_barrier;
	if(floor > the<TowerCfg>().getTowerFloors())
		return showMsg(text("tower.highest_tower_tip"));
	// The fight starts from the callback of the resource check. The floor is captured by value, so
	// the callback doesn't depend on this method's variables.
	if(const TowerFloorRow *row = the<TowerCfg>().get(floor))
		the<UpdateController>().check_res_by_scene(row->scene_id, [floor] { tower().enterTowerBarrier(floor); });
}
