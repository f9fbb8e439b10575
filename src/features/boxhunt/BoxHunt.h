#pragma once
#include "scene/Bout.h"

// The boxes found in a hunt. A big one is worth more points.
struct FoundBoxes {
	static constexpr int BIG = 85201007, SMALL = 85201006, POINTS_OF_BIG = 5; // BIG and SMALL are ids of goods
	int big = 0, small = 0;
	int points() const { return POINTS_OF_BIG * big + small; }
};
FoundBoxes countFoundBoxes(); // counts the boxes that the hero has picked up

// The box hunt: two minutes in a street full of thieves who carry boxes. The result is always sent to the server
// exactly once, even if the player leaves.
class BoxHunt : public Bout {
public:
	void addHudPanels(Hud &hud) override;
	void onHeroEntered() override;
	void onLastAreaCleared() override;
	void onHeroDied() override;
	void leave() override;

	void sendPointsAndBoxs();

private:
	void onTimeUp();
	bool resultSent = false;
};

void registerBoxHunt(); // with the dialogs that its event page opens
