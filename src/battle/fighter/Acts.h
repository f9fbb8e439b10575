#pragma once
#include "battle/fighter/Act.h"

class Stand : public Act {
public:
	explicit Stand(std::string movement) : Act(ObjState::eIDLE, std::move(movement)) {}
	void start(Obj &obj) override;
	bool step(Obj &, double) override { return true; } // ends at once, so that any other act may follow
};

struct WalkPlan {
	Vec2 velocity;
	std::optional<Vec2> destination; // if left out, the walk goes on until another act replaces it
	double speedFactor = 1; // multiplies the speed of the walk and of its animation
	bool mayLeaveArea = false;
	// The walk was reported by the server or another client. The edges of the current area stop such a fighter only
	// after he has entered it.
	bool isReported = false;
	Vec2 positionCorrection; // difference from the reported position, corrected within the first second
};

class Walk : public Act {
public:
	Walk(std::string movement, WalkPlan walkPlan) : Act(ObjState::eWALK, std::move(movement)), plan(walkPlan) {}
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;
	void reportVelocity(const Obj &obj) const; // reports the current velocity to the BattleAuthority
	Vec2 velocity() const { return plan.velocity; }
	std::optional<Vec2> destination() const { return plan.destination; }
	WalkPlan remainingPlan() const;

private:
	bool isBoundToArea(const Obj &obj) const;
	bool moveToDestination(Obj &obj, double dt) const; // returns true on arrival
	void handleAreaEdge(Obj &obj, float wantedX, double dt);

	const WalkPlan plan;
	Vec2 startPosition;
	double passed = 0;
	std::optional<float> edgeX; // x where the edge of the area stops the object
};

// An animation that is played once, for example getting up or picking up an item.
class PlayOnce : public Act {
public:
	using Act::Act;
	void start(Obj &obj) override { body.start(obj, movement); }
	bool step(Obj &obj, double dt) override { return body.step(obj, dt); }

private:
	Playback body;
};

// Base of the acts of a fighter who was hit. The blow may also push him.
class HitReaction : public Act {
public:
	HitReaction(ObjState::Value state, std::string movement, Slide push) : Act(state, std::move(movement)), push(push)
	{
	}
	void start(Obj &obj) override;

	Slide push;
	std::optional<Vec2> hitPosition; // position of the fighter when the first of several blows in a row hit him

protected:
	void applyPush(Obj &obj, double dt);
	Playback body;
	double passed = 0;
};

class Hurt : public HitReaction {
public:
	// `upMovement` is played after the hurt animation. It may be empty.
	Hurt(std::string movement, std::string upMovement, Slide push, double minHurtSeconds);
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;

	bool isFlinching() const { return !standsUp; } // false while `upMovement` plays

private:
	const std::string upMovement;
	double minSeconds;
	bool standsUp = false;
};

class Collapse : public HitReaction {
public:
	Collapse(Slide push, double secondsOnGround) : HitReaction(ObjState::eCOLLAPSE, "collapse", push)
	{
		layTime = secondsOnGround;
	}
	bool step(Obj &obj, double dt) override;
	// True if the knock-down is so recent that the fighter's own client may not know of it yet.
	bool wasJustKnockedDown() const;
	// True if a skill has knocked the fighter down, which happens on every client. False if it was too many hits in a
	// row, which each client counts by itself.
	bool bySkill = false;
};

class Lay : public Act {
public:
	explicit Lay(double seconds) : Act(ObjState::eLAY, "lay") { layTime = seconds; }
	bool step(Obj &obj, double dt) override;
	void playHitReaction(Obj &obj); // the fighter stays on the ground

private:
	std::optional<Playback> twitch;
	double passed = 0;
};

// How a fighter is thrown up: seconds to the highest point, height, and horizontal distance until landing.
struct Throw {
	double riseSeconds = 0, height = 0, horizontalDistance = 0;
	bool onlyWhileFloating = false;
	bool affectsDead = false; // also throws dead fighters; the throw may then cross the edge of the area
};

class FloatFly : public Act {
public:
	explicit FloatFly(const Throw &how) : Act(ObjState::eFLOAT, "hurtFloat"), how(how) { layTime = LAY_SECONDS; }
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;
	bool hasLanded() const { return phase == landing; }
	// True if the throw is so recent that the fighter's own client may not know of it yet.
	bool wasJustThrown() const;

private:
	enum { rising, falling, landing } phase = rising;
	static constexpr double LAY_SECONDS = 1.2; // on the ground, unless a skill effect sets another time
	const Throw how;
	Playback body;
	double startHeight = 0, topHeight = 0;
	double landTime = 0, speed = 0, passed = 0;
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
	double startHeight = 0, startSpeed = 0, passed = 0;
	bool isFalling = false;
};
