#pragma once
#include "engine/Geometry.h"
#include "scene/brains/DecidingBrain.h"

// Somebody who has to get away alive: he makes for the way out, waits for it to open at the far edge of the area, and
// steps aside once for each hurt.
class EscortBrain : public DecidingBrain {
public:
	using DecidingBrain::DecidingBrain;
	bool mGetHurt = false;

private:
	void think() override;
	const Obj *wayOut() const;
	void go(Vec2 to);
	void dodge();
};
