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
constexpr int GUIDE = GuideId::GUIDE_TOWER;
constexpr int SHOWN_FLOORS = 4;
constexpr float ICON = 0.78f;

// The floor on which the hero fights next; the top floor if all are won.
int nextFloor()
{
	return std::min<int>(tower().getTowerInfo().cur_barrier, the<TowerCfg>().getTowerFloors());
}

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
	return replyCommandNumbers<SCMD12541>();
}

void TowerUI::initUI()
{
	onButton("onChallenge", [this] { challengeNextFloor(); });
	onButton("onSweep", [] { tower().fastSweep(); });
	onButton("onReset", [] {
		showAlert(
			AlertOKCancel{.content = text("tower.reset_tips"), .okCallback = [] { tower().resetTowerBarrier(); }});
	});
	onButton("onGetSweepReward", [] { TowerRewardUI::showDlg(); });
	onButton("onRankReward", [] { TowerRankRewardUI::showDlg(); });
	const auto hero = createHeroFigure();
	hero->runAnimation("run");
	node("nodeHero").add(hero);
	showRanking();
}

void TowerUI::finishAnimation()
{
	if(tower().getTowerInfo().has_reward == 1)
		the<GuideManager>().showGuide(GUIDE);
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
	const SCMD12541 &info = tower().getTowerInfo();
	const bool sweeps = info.sweep_status == 1;
	node("nodeHistoryFloor").removeChildren();
	node("nodeHistoryFloor").add(getArtNum("common_zhandouli", info.max_barrier));
	node<Label>("ttfCurFloor").setText(text("tower.cur_barrier", nextFloor()));
	node<Label>("ttfMyPower").setText(std::to_string(info.my_power));
	node<Label>("ttfLeftReset").setText(std::to_string(info.remain_reset_times));
	node<MenuItem>("btnChallenge").setEnabled(!sweeps);
	node<MenuItem>("btnReset").setEnabled(!sweeps);
	node<MenuItem>("btnGetReward").setEnabled(info.has_reward == 1);
	node("sprRewardWaits").setVisible(info.has_reward == 1);
	node<MenuItem>("btnSweep").setEnabled(info.max_barrier >= info.cur_barrier);
	showFloors();
	showFloorRewards();
	showSweepState();
}

// Starts with the floor below the hero. Nothing is shown above the top floor.
void TowerUI::showFloors()
{
	const int top = the<TowerCfg>().getTowerFloors(), first = nextFloor() - 1;
	for(int i = 0; i < SHOWN_FLOORS; i++) {
		const std::string place = std::to_string(i);
		node("nodeFloor" + place).setVisible(first + i <= top);
		node("nodeSign" + place).setVisible(first + i > 0);
		node<Label>("ttfFloor" + place).setText(text("tower.cur_barrier", first + i));
	}
}

void TowerUI::showFloorRewards()
{
	const TowerFloorRow *row = the<TowerCfg>().get(nextFloor());
	if(!row)
		return;
	node<Label>("ttfRecommendPower").setText(std::to_string(row->power));
	RewardItems all = rewardsStrToRewardItems(row->reward);
	for(auto &item : rewardsStrToRewardItems(row->spec_reward))
		all.push_back(item);
	Node &place = node("nodeRewardBg");
	place.removeChildren();
	auto &list = List<RewardItem>::createIn(place, {.repeat_x = 4, .enable_click = false, .align_page = true});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) {
		showGoodTips({item}, cell);
		cell.children().back()->setScale(ICON);
	};
	list.set_data(all);
}

void TowerUI::showSweepState()
{
	const bool sweeps = tower().getTowerInfo().sweep_status == 1;
	node<Label>("ttfSweepStatus").setText(text(sweeps ? "tower.sweep_status2" : "tower.sweep_status1"));
	auto &left = node<Label>("ttfLeftTime");
	if(!sweeps)
		return left.setText(text("tower.sweep_tip"));
	countDown(
		left, tower().getSweepTimeLeft(), [](double seconds) { return text("tower.second", int(seconds)); },
		[this] {
			tower().sweepTimeUp();
			refresh();
		});
}

void TowerUI::challengeNextFloor()
{
	const int floor = tower().getTowerInfo().cur_barrier;
	if(floor > the<TowerCfg>().getTowerFloors())
		return showMsg(text("tower.highest_tower_tip"));
	if(const TowerFloorRow *row = the<TowerCfg>().get(floor))
		the<UpdateController>().check_res_by_scene(row->scene_id, [floor] { tower().enterTowerBarrier(floor); });
}
