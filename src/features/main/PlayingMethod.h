#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct PlayingMethodRow;

// Carousel of game modes: each card shows a mode, and a button enters it. Nothing opens this screen yet.
class PlayingMethod : public Screen<PlayingMethod> {
public:
	static constexpr const char *NAME = "PlayingMethod";

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	void selectMode(const PlayingMethodRow &mode, bool silent);
	void enterSelectedMode() const;

	List<const PlayingMethodRow *> *modes = nullptr;
	int selectedFunction = 0;
};

// The time at which the mode opens next, such as "18:30开启". The time of day is passed in seconds. For a mode without
// fixed times, this is the text about its opening hours from the table.
std::string getOpeningTimeText(const PlayingMethodRow &mode, int timeOfDay);
