/*
 * Reports a finished run to the server and shows what it has brought. `onPullData()` sends the
 * score and distance that the screen was created with. The list combines two sources: the rewards
 * passed to the constructor, and VIP bonuses worked out here from the trial that
 * `ParkourController` noted on entry. Closing the screen makes the controller leave the run.
 */
#include "features/parkour/ParkourResult.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/parkour/ParkourController.h"
#include "features/trial/TrialBarrierController.h"
#include "hud/Huds.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"
#include "ui/widgets/List.h"

namespace {
struct Gain {
	RewardItem item;
	int vip = 0; // VIP level that gives this bonus; 0 for a reward that every player gets
};

std::string getScoreText(int score)
{
	return std::to_string(score) + text("parkour.score");
}

// The VIP bonus, if the run belongs to a trial. It grows with the difficulty.
std::vector<Gain> listVipBonuses()
{
	const auto &level = the<ParkourController>().getRequestedLevelInfo();
	const TrialDungeonRow *trial = level ? level->trial : nullptr;
	// A missing level, trial or bonus row leads to the same result, an empty list.
	const TrialVipWelfareRow *bonusRow = trial ? getTrialVipBonus(trial->type) : nullptr;
	if(!bonusRow)
		return {};

	std::vector<Gain> bonuses;
	// `item` is a copy, since its number is changed: 2 pieces at difficulty 3 become 6.
	for(RewardItem item : rewardsStrToRewardItems(bonusRow->params.rewards)) {
		item.num *= trial->difficulty;
		// Inserting at the front reverses the order of the table: A, B becomes B, A.
		bonuses.insert(bonuses.begin(), {item, bonusRow->vip_req});
	}
	return bonuses;
}

void renderGain(ListItem &cell, const Gain &gain)
{
	showGoodTips({gain.item}, cell);
	if(!gain.vip)
		return;
	auto &badge = cell.addNew<Node>();
	badge.setPosition(0, 46);
	badge.setScale(0.7f);
	badge.addNew<Sprite>("shilianfuben_VIP" + std::to_string(gain.vip) + ".png");
	badge.addNew<Sprite>("shilianfuben_ewaijiacheng.png");
	alignInRow(badge.children(), 0);
}
}

std::vector<int> ParkourResult::onPullData()
{
	the<ParkourController>().finish_barrier(score, dist);
	return replyCommandNumbers<RunnerResultAccepted>();
}

void ParkourResult::initUI()
{
	onButton("onClose", [this] { hideDlg(); });
	if(Hud *hud = the<Huds>().at(HudKind::parkour))
		hud->setVisible(false);
	hideSceneFigures(); // otherwise the fallen rider's name shows behind the hero's picture

	node<Label>("ttfScore").setText(getScoreText(score));
	node<Label>("ttfHighestScore").setText(getScoreText(the<ParkourController>().getHighestScore()));
	node<Label>("ttfDist").setText(std::to_string(dist) + text("parkour.dist"));
	showHeroInRays(node("nodeEffect"), node("nodeRoleHalf"));

	// The bonuses come first. The ordinary rewards follow with `vip` 0 and so get no badge.
	std::vector<Gain> gains = listVipBonuses();
	for(auto &item : award)
		gains.push_back({item});
	node("plateRewards").setVisible(!gains.empty());
	auto &list = List<Gain>::createIn(node("nodeRewards"), {.repeat_x = 5, .enable_click = false});
	list.renderItemHandler = renderGain;
	list.set_data(gains);
}

void ParkourResult::hideCompletely()
{
	// `leave()` checks the scene itself, so nothing happens here if the player is already
	// elsewhere.
	the<ParkourController>().leave();
}
