#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"

class Armature;
class Graph;

// A victory: the hero in the light, his stars, and what the battle brought. Then the cards, or back to town.
class DungeonResultUI : public Screen<DungeonResultUI> {
public:
	static constexpr const char *NAME = "DungeonResultUI";

	static void showDlg();
	void initUI() override;

private:
	struct Gains {
		RewardItems won, collected;
	};
	Gains gains() const;
	void fillStage(Graph &stage);
	void hang(Armature &stage, const char *bone, std::shared_ptr<Node> what) const;
	void showTotals(Armature &stage, const Gains &of) const;
	std::shared_ptr<Node> rewardRow(const Gains &of) const;
	void report();
	void played();
	void goOn();

	bool reported = false;
};
