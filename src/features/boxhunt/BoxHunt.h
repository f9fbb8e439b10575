#pragma once
#include "scene/Bout.h"

// What was found in a hunt for boxes. A big one is worth more.
struct FoundBoxes {
	static constexpr int BIG = 85201007, SMALL = 85201006, POINTS_OF_BIG = 5; // goods
	int big = 0, small = 0;
	int points() const { return POINTS_OF_BIG * big + small; }
};
FoundBoxes countBoxes(); // among what the hero has picked up

// Two minutes in a street full of thieves who carry boxes. However it ends, the server is told once what was found.
class BoxHunt : public Bout {
public:
	void addPanels(Hud &hud) override;
	void entered() override;
	void won() override;
	void heroDied() override;
	void leave() override;

	void sendPointsAndBoxs();

private:
	void timeIsUp();
	bool told = false;
};
