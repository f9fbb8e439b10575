#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

// How a challenge has ended, for any mode that has no result of its own to show:
//
//	ChallengeResultUI::showDlg(ChallengeResult{.won = true, .desc = {text("mars.get_points"), "3"}});
struct ChallengeResult {
	std::optional<bool> won; // when nobody could: the hero himself
	struct {
		std::string title, content;
	} desc; // what he has done
	RewardItems rewardItems;
	std::optional<double> countDown; // seconds until it closes by itself
	struct {
		bool visible = true;
		std::string title;
	} btn;
	std::function<void()> callFunc; // once it has closed, unless the player is on his way elsewhere; back to town
};

class ChallengeResultUI : public Screen<ChallengeResultUI> {
public:
	static constexpr const char *NAME = "ChallengeResultUI";
	explicit ChallengeResultUI(ChallengeResult result);
	void initUI() override;
	void hideCompletely() override;

private:
	void showOutcome();
	void showWhatItBrought();

	const ChallengeResult result;
	std::function<void()> then;
};
