#pragma once
#include "scene/Victory.h"
#include "ui/Screen.h"

class Armature;
class Graph;

// The screen after a victory, with stars and rewards. The game mode provides the rewards and decides what happens next.
class DungeonResultUI : public Screen<DungeonResultUI> {
public:
	static constexpr const char *NAME = "DungeonResultUI";

	DungeonResultUI();

	static void showDlg();
	void initUI() override;
	void hideCompletely() override;

private:
	void addResultsToAnimation(Graph &stage, int grade) const;
	void addTotalsToAnimation(Armature &stage, const Victory &won) const;
	std::shared_ptr<Node> createRewardRow(const Victory &won) const;
	void reportVictoryOnce();
	void onAnimationEnded();

	const std::function<void()> onClosed;
	bool reported = false;
};
