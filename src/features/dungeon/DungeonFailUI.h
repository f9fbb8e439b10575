#pragma once
#include "ui/Screen.h"

// The screen after a defeat. It recommends functions that make the hero stronger. A tap on one opens it as soon as the
// player is back in town.
class DungeonFailUI : public Screen<DungeonFailUI> {
public:
	static constexpr const char *NAME = "DungeonFailUI";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	void showAdvice();
	void follow(int function);
	void leave();

	bool leaves = false;
};

// Functions that would make the player stronger, the best first: those that are open and have something to do now.
std::vector<int> getDungeonFailRecommend(int level);
