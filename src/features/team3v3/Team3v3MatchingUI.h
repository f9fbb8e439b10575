#pragma once
#include "ui/Screen.h"
#include "ui/widgets/CountDown.h"

// Shows the player's team and a countdown while the server looks for opponents.
class Team3v3MatchingUI : public Screen<Team3v3MatchingUI> {
public:
	static constexpr const char *NAME = "Team3v3MatchingUI";

	void initUI() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override; // Closing this screen would stop the search.

private:
	void updateCountdown();

	static constexpr int COUNTDOWN_SECONDS = 30; // the countdown then starts again
	CountDown digits;
	int secondsLeft = COUNTDOWN_SECONDS;
};
