#pragma once
#include "engine/Node.h"

class Sprite;

// The bow at the lower edge of the screen. It turns to the point at which the player aims. Points are in the parent's
// coordinates.
class HuntBow : public Node {
public:
	HuntBow();
	void aimAt(Vec2 target);
	void shootAt(Vec2 target);

private:
	Sprite *arrow;
};
