#pragma once
#include "engine/Geometry.h"
#include <optional>

class Act;
class Obj;

// The AI of a fighter. It thinks in the fight's time, after the fighter's own step, so it stops when the game is paused
// and needs no timer. The kind of brain is chosen where the fighter is created:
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

	// Called by the fighter
	virtual void onActEnded(const Act & /*act*/) {}
	virtual void onSkillRequested() {} // a skill was requested, though the state table may refuse it
	virtual void onEnemyHit() {} // the fighter has hit somebody
	virtual void reset() {} // the fighter has died and will be revived, or has entered the next map

protected:
	virtual void think() = 0;

	std::optional<Rect> getWalkableArea() const; // where the fighter may walk: his subArea or else his area

	Obj &self;
	const double period; // seconds from one thought to the next

private:
	double passed = 0;
	bool active = false;
};
