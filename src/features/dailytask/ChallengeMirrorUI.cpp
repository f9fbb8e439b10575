/*
 * Shows the last mirror duel and the ranking, and lets the player choose the strength of the
 * opponent and start a duel. The data must already be in the controller when initUI() runs.
 * `hasFought` decides whether the duel can be started and whether closing needs a question, while
 * `strengthPercent` feeds the number, the size of the reflection and the request.
 */
#include "features/dailytask/ChallengeMirrorUI.h"
#include "battle/show/RoleGraph.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/MirrorRankRewardUI.h"
#include "features/friend/PlayerRow.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "ui/ActivityAboutUI.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/widgets/List.h"

void applyShadowLook(RoleGraph &figure)
{
	constexpr Rgb SHADOW{28, 44, 60};
	figure.turnLeft();
	// The body may not be loaded yet, so try again in each frame until it can be coloured, and
	// then stop.
	figure.everyFrame([&figure](double) {
		if(Armature *body = figure.getArmature()) { // the figure has loaded
			body->setColor(SHADOW);
			figure.stopEveryFrameCallback();
		}
	});
}

void ChallengeMirrorUI::initUI()
{
	// This call also clears the flag, so its answer is kept for closeOrGiveUp().
	hasFought = boardGameController().checkAndResetMirrorDuelEnded();
	node<MenuItem>("btnChallenge").setEnabled(!hasFought);
	if(hasFought)
		node<Label>("ttfChallenge").setText(text("daily_task.have_challenged_mirror"));
	const int level = the<RoleController>().get_lv();
	node<Label>("ttfWin").setText(std::to_string(level));
	// Half the level, rounded up: level 45 gives 23, and level 44 gives 22.
	node<Label>("ttfLose").setText(std::to_string((level + 1) / 2));

	node("nodeHero").add(createHeroFigure());
	// The reflection needs a figure of its own, because it is turned and darkened.
	const auto reflection = createHeroFigure();
	applyShadowLook(*reflection);
	node("nodeMirrored").add(reflection);

	showLastResult();
	showRanking();
	// A difference of 0 just draws the initial strength and scales the reflection, which must
	// already be in its node.
	changeOpponentStrength(0);

	constexpr int STEP = 10; // percent
	onButton("onBtnChallenge", [this] { boardGameController().go_vs_mirror(strengthPercent); });
	onButton("onBtnSub", [this] { changeOpponentStrength(-STEP); });
	onButton("onBtnAdd", [this] { changeOpponentStrength(STEP); });
	onButton("onBtnAbout", [] { ActivityAboutUI::showDlg(text("about_challenge_mirror")); });
	onButton("onBtnReward", [] { MirrorRankRewardUI::showDlg(); });
	onButton("onBtnClose", [this] { closeOrGiveUp(); });
}

void ChallengeMirrorUI::showLastResult()
{
	const auto &last = boardGameController().getMirrorInfo();
	// This text also stands in for a missing percentage or time.
	const std::string none = text("daily_task.challenge_mirror_result_3");
	// Any value other than these two is shown as a defeat.
	enum { NO_DUEL, WON };

	std::string result = none;
	if(last.last_win == WON)
		result = text("daily_task.challenge_mirror_result_1");
	else if(last.last_win != NO_DUEL)
		result = text("daily_task.challenge_mirror_result_2");
	node<Label>("ttfLastResult").setText(result);

	// 0 means that there is no value. It can't be confused with a chosen strength, which is at
	// least 70.
	node<Label>("ttfLastPercent").setText(last.last_percent ? std::to_string(last.last_percent) + "%" : none);
	node<Label>("ttfLastTime")
		.setText(last.last_duration ? text("daily_task.challenge_mirror_time", last.last_duration) : none);
}

void ChallengeMirrorUI::showRanking()
{
	constexpr int ROWS = 5;
	const auto &info = boardGameController().getMirrorInfo();
	node<Label>("ttfMyRank").setText(info.my_rank > 0 ? std::to_string(info.my_rank) : text("arena.not_on_the_list"));

	auto &list = List<DATA_MIRROR_RANK>::createIn(
		node("nodeRank"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [this](ListItem &cell, const DATA_MIRROR_RANK &player) { renderRank(cell, player); };
	list.set_data(info.rank);
	list.prepareMoveIn();
	list.runActionMoveIn();
}

void ChallengeMirrorUI::renderRank(ListItem &cell, const DATA_MIRROR_RANK &player)
{
	Layout &form = cell.load("ui/tiaozhanjingxiang_rank_item");
	showPlayerRank(form, player.rank);
	showPortrait(form.node("nodeIcon"), player.player_career);
	form.node<Label>("ttfName").setText(player.player_name);
	form.node<Label>("ttfLevel").setText(levelText(player.player_lv));
	form.node<Label>("ttfTime").setText(text("daily_task.challenge_mirror_time", player.duration));
}

void ChallengeMirrorUI::changeOpponentStrength(int difference)
{
	constexpr int MIN_PERCENT = 70, MAX_PERCENT = 200;
	// At a limit, a further tap changes nothing: 200 + 10 stays 200, and 70 - 10 stays 70.
	strengthPercent = std::clamp(strengthPercent + difference, MIN_PERCENT, MAX_PERCENT);

	Node &percentNode = node("nodePercent");
	percentNode.removeChildren();
	percentNode.add(createCentredDigitImages("common_num_yellow_", strengthPercent));
	// The scale is 1.08 at 70 percent, 1.2 at 100 and 1.6 at 200.
	node("nodeMirrored").setScale(0.8f + strengthPercent / 250.0f); // a stronger opponent is larger
}

// If the player closes the screen without a duel, the challenge is lost. So ask first.
void ChallengeMirrorUI::closeOrGiveUp()
{
	// After a duel there is no challenge left to lose, so the screen closes without a question.
	if(hasFought)
		return hideDlg();
	showAlert(AlertOKCancel{.content = text("daily_task.quit_challenge_mirror_alert"),
							.okCallback = [] { boardGameController().skipChallenge(); }});
}
