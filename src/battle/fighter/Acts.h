#pragma once
#include "battle/fighter/Act.h"

class Stand : public Act {
public:
	explicit Stand(std::string movement) : Act(ObjState::eIDLE, std::move(movement)) {}
	void start(Obj &obj) override;
	bool step(Obj &, double) override { return true; } // ends at once, so that any other act may follow
};

struct Way {
	Vec2 velocity;
	std::optional<Vec2> to; // the destination; without one the walk goes on until another act replaces it
	double factor = 1; // multiplies the speed of the walk and of its animation
	bool anywhere = false; // may leave the area
	// The walk was reported by the server or another client. The edges of the current area stop such a fighter only
	// after he has entered it.
	bool told = false;
	Vec2 fix; // difference from the reported position, corrected within the first second
};

class Walk : public Act {
public:
	Walk(std::string movement, Way way) : Act(ObjState::eWALK, std::move(movement)), way(way) {}
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;
	void tell(const Obj &obj) const; // reports the current velocity to the BattleAuthority
	Vec2 velocity() const { return way.velocity; }
	std::optional<Vec2> goal() const { return way.to; }
	Way rest() const;

private:
	bool isHeld(const Obj &obj) const;
	void meetEdge(Obj &obj, float goal, double dt);

	const Way way;
	Vec2 from;
	double passed = 0;
	std::optional<float> edge; // x where the edge of the area stops the object
};

// An animation that is played once, for example getting up or picking up an item.
class Once : public Act {
public:
	using Act::Act;
	void start(Obj &obj) override { body.start(obj, movement); }
	bool step(Obj &obj, double dt) override { return body.step(obj, dt); }

private:
	Playback body;
};

// Base of the acts of a fighter who was hit. The blow may also push him.
class Struck : public Act {
public:
	Struck(ObjState::Value state, std::string movement, Slide push) : Act(state, std::move(movement)), push(push) {}
	void start(Obj &obj) override;

	Slide push;
	std::optional<Vec2> at; // position of the fighter when the first of several blows in a row hit him

protected:
	void bePushed(Obj &obj, double dt);
	Playback body;
	double passed = 0;
};

class Hurt : public Struck {
public:
	// `upMovement` is played after the hurt animation. It may be empty.
	Hurt(std::string movement, std::string upMovement, Slide push, double hold);
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;

	bool inProgress() const { return !standsUp; } // false while `upMovement` plays

private:
	const std::string upMovement;
	double hold;
	bool standsUp = false;
};

class Collapse : public Struck {
public:
	Collapse(Slide push, double lies) : Struck(ObjState::eCOLLAPSE, "collapse", push) { layTime = lies; }
	bool step(Obj &obj, double dt) override;
	bool justStruck() const; // so recently that the client that controls the fighter may not know it yet
	// True if a skill has knocked the fighter down, which happens on every client. False if it was too many hits in a
	// row, which each client counts by itself.
	bool bySkill = false;
};

class Lay : public Act {
public:
	explicit Lay(double seconds) : Act(ObjState::eLAY, "lay") { layTime = seconds; }
	bool step(Obj &obj, double dt) override;
	void hurt(Obj &obj); // plays a hit reaction; the fighter stays on the ground

private:
	std::optional<Playback> twitch;
	double passed = 0;
};

// How a fighter is thrown up: seconds to the highest point, height, and horizontal distance until landing.
struct Throw {
	double rise = 0, height = 0, drift = 0;
	bool again = false; // only works on a fighter who is already floating
	bool evenDead = false; // also throws dead fighters, and beyond the edge of the area
};

class FloatFly : public Act {
public:
	explicit FloatFly(const Throw &how) : Act(ObjState::eFLOAT, "hurtFloat"), how(how) { layTime = LIES; }
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;
	bool landed() const { return phase == landing; }
	bool justThrown() const; // so recently that the client that controls the fighter may not know it yet

private:
	enum { rising, falling, landing } phase = rising;
	static constexpr double LIES = 1.2; // seconds on the ground, unless a skill effect sets another time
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
