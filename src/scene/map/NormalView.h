#pragma once
#include "scene/map/View.h"

// Follows the hero through the area in which he fights, and on to the next.
class NormalView : public View {
public:
	void follow(double dt) override;
	void put(Vec2 at); // the game layer, and what passes behind and before it

private:
	Vec2 target() const;
};
