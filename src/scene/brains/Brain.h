#pragma once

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

	void start() { active = true; }
	virtual void stop() { active = false; }
	bool isActive() const { return active; }
	void step(double dt);
	virtual void ended(const Act &) {} // one of its body's acts

protected:
	virtual void think() = 0;
	Obj &self;

private:
	const double period; // seconds from one thought to the next
	double passed = 0;
	bool active = false;
};
