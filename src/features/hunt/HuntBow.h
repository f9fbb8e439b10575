#pragma once
#include "engine/Node.h"

class Sprite;

// The bow in the hunter's hands, right before the eye. It follows what he aims at, in the parent's space.
class HuntBow : public Node {
public:
	HuntBow();
	void aim(Vec2 at);
	void loose(Vec2 at);

private:
	Sprite *arrow;
};
