#pragma once
#include "ui/Screen.h"

// A defeat, and what would help next time. Tapping that leads there once the player is back.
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
