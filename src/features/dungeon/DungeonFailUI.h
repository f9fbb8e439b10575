#pragma once
#include "ui/Screen.h"

// The screen after a defeat. It recommends functions that make the hero stronger. If the player taps one of them, it
// opens as soon as the player is back in town.
class DungeonFailUI : public Screen<DungeonFailUI> {
public:
	static constexpr const char *NAME = "DungeonFailUI";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	void showRecommendedFunctions();
	void returnToTownAndOpen(int function);
	void leaveDungeon();

	bool isLeaving = false;
};

// Returns the unlocked functions in which the player can make the hero stronger right now, the best one first. If there
// are none, returns the default recommendation for this level.
std::vector<int> getDungeonFailRecommend(int level);
