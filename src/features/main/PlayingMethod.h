#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct PlayingMethodRow;

// A travelling picture box: each slide shows a mode of play, and a door leads into it. Nothing opens it yet.
class PlayingMethod : public Screen<PlayingMethod> {
public:
	static constexpr const char *NAME = "PlayingMethod";

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	void select(const PlayingMethodRow &mode, bool byCode);
	void enter() const;

	List<const PlayingMethodRow *> *modes = nullptr;
	int selected = 0; // a function
};

// When the mode opens next, by the time of day in seconds: "18:30开启". One without fixed times tells them itself.
std::string openingTime(const PlayingMethodRow &mode, int now);
