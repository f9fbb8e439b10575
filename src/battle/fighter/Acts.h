#pragma once
#include "battle/fighter/Act.h"

class Stand : public Act {
public:
	explicit Stand(std::string movement) : Act(ObjState::eIDLE, std::move(movement)) {}
	void start(Obj &obj) override;
	bool step(Obj &, double) override { return true; } // whoever stands is free for anything
};

struct Way {
	Vec2 velocity;
	std::optional<Vec2> to; // ends there; without it a walk goes on until something else is done
	double factor = 1; // on the speed, and on that of the legs
	bool anywhere = false; // also out of its area
	bool told = false; // by whoever steers it: it is held in the area of the fight as soon as it is there
	Vec2 fix; // what the server's position differs; made good within the first second
};

class Walk : public Act {
public:
	Walk(std::string movement, Way way) : Act(ObjState::eWALK, std::move(movement)), way(way) {}
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;
	void tell(const Obj &obj) const; // the others, where he goes now
	Vec2 velocity() const { return way.velocity; }
	std::optional<Vec2> goal() const { return way.to; }
	Way rest() const; // what is left of it

private:
	bool isHeld(const Obj &obj) const;
	void meetEdge(Obj &obj, float goal, double dt);

	const Way way;
	Vec2 from;
	double passed = 0;
	std::optional<float> edge; // that holds him back: where he stands before it
};

// A movement played once: getting up, picking up.
class Once : public Act {
public:
	using Act::Act;
	void start(Obj &obj) override { body.start(obj, movement); }
	bool step(Obj &obj, double dt) override { return body.step(obj, dt); }

private:
	Playback body;
};

// Struck by a blow, which may drive him somewhere.
class Struck : public Act {
public:
	Struck(ObjState::Value state, std::string movement, Slide push) : Act(state, std::move(movement)), push(push) {}
	void start(Obj &obj) override;

	Slide push;
	std::optional<Vec2> at; // where it met him, or the first of several that kept him from going on

protected:
	void bePushed(Obj &obj, double dt);
	Playback body;
	double passed = 0;
};

class Hurt : public Struck {
public:
	// The second movement brings it back to its feet; empty: nothing does.
	Hurt(std::string movement, std::string upMovement, Slide push, double hold);
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;

	bool inProgress() const { return !standsUp; } // not yet getting back to its feet

private:
	const std::string upMovement;
	double hold;
	bool standsUp = false;
};

class Collapse : public Struck {
public:
	Collapse(Slide push, double lies) : Struck(ObjState::eCOLLAPSE, "collapse", push) { layTime = lies; }
	bool step(Obj &obj, double dt) override;
	bool justStruck() const; // his own client may not know it yet
	bool bySkill = false; // that strikes him down for all who see it, not by one hit too many, which each counts alone
};

class Lay : public Act {
public:
	explicit Lay(double seconds) : Act(ObjState::eLAY, "lay") { layTime = seconds; }
	bool step(Obj &obj, double dt) override;
	void hurt(Obj &obj); // shows that it was hit, and lies on

private:
	std::optional<Playback> twitch;
	double passed = 0;
};

// How a fighter is thrown up: to a height in a time, and how far it drifts until it lands.
struct Throw {
	double rise = 0, height = 0, drift = 0;
	bool again = false; // only somebody who still floats
	bool evenDead = false; // and out of its area
};

class FloatFly : public Act {
public:
	explicit FloatFly(const Throw &how) : Act(ObjState::eFLOAT, "hurtFloat"), how(how) { layTime = LIES; }
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;
	bool landed() const { return phase == landing; }
	bool justThrown() const; // likewise

private:
	enum { rising, falling, landing } phase = rising;
	static constexpr double LIES = 1.2; // seconds, unless an effect says otherwise
	const Throw how;
	Playback body;
	double from = 0, top = 0, landTime = 0, speed = 0, passed = 0;
};

class Jump : public Act {
public:
	Jump(double height, std::optional<Vec2> to);
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;

private:
	const double height;
	std::optional<Vec2> to;
	Slide way;
	double from = 0, speed = 0, passed = 0;
	bool falls = false;
};
