#pragma once
#include "engine/Geometry.h"
#include "scene/brains/DecidingBrain.h"

// For escorted NPCs: goes to the exit, or waits at the far edge of the area until there is one. While waiting there, it
// steps aside after being hit.
class EscortBrain : public DecidingBrain {
public:
	using DecidingBrain::DecidingBrain;
	bool mGetHurt = false;

private:
	void think() override;
	const Obj *findExit() const;
	void goTo(Vec2 to);
	void walkToRandomPlace();
};
