#pragma once
#include "engine/Node.h"

class Label;

// A reward that drops out of a boss, lies on the ground for a moment, and then flies to the label that counts it.
class FallenReward : public Node {
public:
	FallenReward(const char *icon, int value, Label &countLabel, Vec2 speed);
	void runCollectAction(); // flies to the label now; later calls do nothing

protected:
	void update(double dt) override;

private:
	const int worth;
	Label &counter;
	const Vec2 speed; // initial speed, in units per second
	float startHeight = 0;
	double time = 0;
	bool isOnGround = false, isCollected = false;
};
