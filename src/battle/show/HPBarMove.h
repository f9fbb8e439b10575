#pragma once
#include "engine/Gauge.h"

// A bar of life. It falls to its new value at once, what was lost flashes, and a paler bar drains away behind it.
class HPBarMove : public Node {
public:
	explicit HPBarMove(const std::string &frame, bool fromRight = false); // its fixed end

	void setBarAnchor(Vec2 to); // the middle unless set
	void setPercentage(float to, bool animated = false);
	float getPercentage() const { return progressTimer.percent(); }

protected:
	void update(double dt) override;

private:
	Gauge &progressMove, &progressShine, &progressTimer; // the pale one, the flash, the life
	double drains = 0; // percent a second
};
