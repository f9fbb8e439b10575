#pragma once
#include "scene/map/View.h"

// Follows the hero through the area in which he fights, and on to the next.
class NormalView : public View {
public:
	void follow(double dt) override;

private:
	Vec2 target() const;
};
