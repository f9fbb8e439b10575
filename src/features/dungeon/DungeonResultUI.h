#pragma once
#include "scene/Victory.h"
#include "ui/Screen.h"

class Armature;
class Graph;

// A victory: the hero in the light, his stars, and what the battle brought. The mode of the scene says what that is,
// and where he goes from here.
class DungeonResultUI : public Screen<DungeonResultUI> {
public:
	static constexpr const char *NAME = "DungeonResultUI";

	DungeonResultUI();

	static void showDlg();
	void initUI() override;
	void hideCompletely() override;

private:
	void fillStage(Graph &stage, int grade) const;
	void showTotals(Armature &stage, const Victory &won) const;
	std::shared_ptr<Node> rewardRow(const Victory &won) const;
	void report();
	void played();

	const std::function<void()> then;
	bool reported = false;
};
