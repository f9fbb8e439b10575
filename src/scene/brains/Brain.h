#pragma once
#include "engine/Geometry.h"
#include <optional>

class Act;
class Obj;

// What makes somebody act by itself. It thinks in the fight's time, after the one frame in which its body moved, so it
// sleeps when the game pauses and needs no timer. Its kind is chosen where the fighter is made:
//
//	monster->brain = std::make_unique<DashBrain>(*monster);
class Brain {
public:
	Brain(Obj &self, double period) : self(self), period(period) {}
	virtual ~Brain() = default;

	virtual void start() { active = true; }
	virtual void stop() { active = false; }
	bool isActive() const { return active; }
	virtual void step(double dt);

	// What its body tells it
	virtual void ended(const Act &) {} // one of its acts
	virtual void launched() {} // it set about a move, though its state may refuse it
	virtual void hitEnemy() {} // a blow of it struck
	virtual void reset() {} // it begins anew: it was dead, or has come into the next map

protected:
	virtual void think() = 0;

	std::optional<Rect> ground() const; // where it may walk: its part of its area, or the whole

	Obj &self;
	const double period; // seconds from one thought to the next

private:
	double passed = 0;
	bool active = false;
};
