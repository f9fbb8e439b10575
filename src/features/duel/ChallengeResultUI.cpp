/*
 * Fills the result screen from the ChallengeResult that the constructor has stored. initUI shows
 * the outcome first, then the description and rewards, and finally sets up the two ways to close:
 * the countdown and the button. Both call hideDlg, and the follow-up action runs in
 * hideCompletely.
 */
#include "features/duel/ChallengeResultUI.h"
#include "app/GameMgr.h"
#include "engine/Controls.h"
#include "scene/SceneEntry.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"

// The parameter has been moved from by the time onClosed is built, so the callback is read from
// this->result. This relies on result being declared before onClosed.
ChallengeResultUI::ChallengeResultUI(ChallengeResult result)
	: result(std::move(result)),
	  onClosed(the<SceneEntry>().whileInScene(this->result.callFunc ? this->result.callFunc
																	: [] { the<GameMgr>().returnToMainScene(); }))
{
}

void ChallengeResultUI::initUI()
{
	showOutcome();
	showGains();

	node("nodeCountDown").setVisible(result.countDown.has_value());
	// With 0 or a negative number, the countdown's node is visible but no countdown starts.
	if(result.countDown.value_or(0) > 0) {
		const auto formatSeconds = [](double seconds) { return std::to_string(int(seconds)); };
		countDown(node<Label>("ttfCountDown"), TimeLeft(*result.countDown), formatSeconds, [this] { hideDlg(true); });
	}

	node("btnClose").setVisible(result.btn.visible);
	if(!result.btn.title.empty())
		node<Label>("ttfBtnClose").setText(result.btn.title);
	onButton("onBtnClose", [this] { hideDlg(true); });
}

void ChallengeResultUI::showOutcome()
{
	node("nodeWinOrLose").setVisible(result.won.has_value());
	// This tests whether there is an outcome at all, not whether the player has won: a defeat
	// hides this node, too.
	node("nodeGameOver").setVisible(!result.won);
	if(result.won) {
		node<Sprite>("sprWinState").setFrame(*result.won ? "jjc_shengli.png" : "jjc_shibai.png");
		return;
	}
	node("nodeBrought").setPosition(node("nodeAside").position());
	showHeroInRays(node("nodeEffect"), node("nodeHalf"));
}

void ChallengeResultUI::showGains()
{
	constexpr float TITLE_GAP = 10; // between the title and the content
	constexpr int REWARDS_PER_PAGE = 4;
	auto &title = node<Label>("ttfDescTitle"), &content = node<Label>("ttfDescContent");
	node("sprDesc").setVisible(!result.desc.content.empty());
	title.setText(result.desc.title);
	content.setText(result.desc.content);
	// For example, a title 60 wide puts the content at 70. If the content is 130 wide, the line
	// ends at 200 and the node moves to -100, half of the total to the left.
	content.setX(result.desc.title.empty() ? 0 : title.size().width + TITLE_GAP);
	node("nodeDesc").setX(-(content.position().x + content.size().width) / 2);

	const bool needsScrolling = std::ssize(result.rewardItems) > REWARDS_PER_PAGE;
	auto &rewards = List<RewardItem>::createIn(node("nodeRewards"),
											   {.repeat_x = REWARDS_PER_PAGE, .enable_scroll = needsScrolling});
	rewards.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	rewards.set_data(RewardItems(result.rewardItems));
}

void ChallengeResultUI::hideCompletely()
{
	onClosed();
}
