#pragma once
#include "engine/Gauge.h"

// A life bar. It drops to the new value at once. The lost part flashes, then a paler bar behind it shrinks.
class HPBarMove : public Node {
public:
	explicit HPBarMove(const std::string &frame, bool fromRight = false); // `fromRight`: the right end is fixed

	void setBarAnchor(Vec2 to); // default: the middle
	void setPercentage(float to, bool animated = false);
	float getPercentage() const { return progressTimer.percent(); }

protected:
	void update(double dt) override;

private:
	Gauge &progressMove, &progressShine, &progressTimer; // the paler bar, the flash, the life
	double drainPerSecond = 0; // percent by which the paler bar shrinks each second
};
