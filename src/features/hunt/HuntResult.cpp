/*
 * Ends a hunt that brought points, names the reply to wait for, and then shows the points, the
 * high score and the rewards earned on this ground.
 */
#include "features/hunt/HuntResult.h"
#include "config/tables/HuntCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/hunt/HuntController.h"
#include "features/hunt/HuntEntrance.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"
#include "ui/widgets/List.h"

std::vector<int> HuntResult::onPullData()
{
	// The test comes before end_game, so a hunt without points is not ended here and the empty
	// list leaves no reply to wait for.
	if(the<HuntController>().get_round_points() <= 0)
		return {}; // without points there is nothing to report
	the<HuntController>().end_game();
	return replyCommandNumbers<HuntReported>();
}

void HuntResult::initUI()
{
	const auto &hunt = the<HuntController>();
	onButton("onClose", [] { HuntEntrance::showDlg(); });
	node<Label>("ttfScore").setText(std::to_string(hunt.get_round_points()) + text("hunt.score"));
	node<Label>("ttfHighestScore")
		.setText(std::to_string(hunt.getTimesLeftAndHighScore().max_points) + text("hunt.score"));
	showHeroInRays(node("nodeEffect"), node("nodeRoleHalf"));

	auto &list = List<RewardItem>::createIn(node("nodeRewards"), {.repeat_x = 4, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(RewardItems(the<HuntCfg>().getRewardByPoint(hunt.get_round_points(), ground)));
}
