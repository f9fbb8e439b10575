#pragma once
#include "config/tables/MultiCopyCfg.h"
#include "ui/Screen.h"
#include <array>

// Matchmaking: a lantern turns while the server looks for a team. The small lanterns beside it select the difficulties
// that the player accepts.
class MultiCopyMatchingUI : public Screen<MultiCopyMatchingUI> {
public:
	static constexpr const char *NAME = "MultiCopyMatchingUI";
	MultiCopyMatchingUI(MultiCopyCfg::Group group, int difficulty) : group(std::move(group)), difficulty(difficulty) {}

	void initUI() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override; // leaving the screen would end the matchmaking

private:
	void startOrStopMatching();
	void onMatchingStateChanged();
	void updateCountdown();
	void showRunningHeroes();

	const MultiCopyCfg::Group group; // the barriers of one level, by difficulty
	const int difficulty; // the difficulty that is selected at first, from 1
	std::array<bool, 3> acceptedDifficulties{};
	int secondsLeft = 0;
};
