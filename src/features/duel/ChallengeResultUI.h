#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

// The result of a challenge, for modes that have no result screen of their own:
//
//	ChallengeResultUI::showDlg(ChallengeResult{.won = true, .desc = {text("mars.get_points"), "3"}});
struct ChallengeResult {
	std::optional<bool> won; // empty if there is no winner or loser; the screen then shows the hero
	struct {
		std::string title, content;
	} desc; // what the player has achieved
	RewardItems rewardItems;
	std::optional<double> countDown; // seconds until the screen closes by itself
	struct {
		bool visible = true;
		std::string title;
	} btn;
	// Called after the screen has closed, unless the player is already leaving the scene. By default, the player
	// returns to town.
	std::function<void()> callFunc;
};

class ChallengeResultUI : public Screen<ChallengeResultUI> {
public:
	static constexpr const char *NAME = "ChallengeResultUI";
	explicit ChallengeResultUI(ChallengeResult result);
	void initUI() override;
	void hideCompletely() override;

private:
	void showOutcome();
	void showGains();

	const ChallengeResult result;
	std::function<void()> onClosed;
};
