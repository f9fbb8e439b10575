#pragma once
#include "engine/Node.h"

class Label;

// Something that flies out of a boss, lies on the ground for a moment and then goes to the number that counts it.
class FallenReward : public Node {
public:
	FallenReward(const char *icon, int worth, Label &count, Vec2 speed);
	void runCollectAction(); // once, wherever it is

protected:
	void update(double dt) override;

private:
	const int worth;
	Label &count;
	const Vec2 speed; // units a second, at first
	float from = 0;
	double time = 0;
	bool lies = false, collected = false;
};
