#pragma once
#include "scene/brains/MonsterBrain.h"

// Waits beside the area, dashes in when an attack is due, strikes once and dashes out.
class DashBrain : public MonsterBrain {
public:
	// With `once`, the monster attacks a single time, near the edge of the screen where it came in. Then it leaves the
	// screen there and counts as dead.
	explicit DashBrain(Monster &me, bool once = false) : MonsterBrain(me), once(once) {}

	void start() override;
	void reset() override { state = waiting; }

private:
	void think() override;
	void dashIn();
	void strike();
	void dashOut();
	int getDashMonSkillId() const;
	bool isNear(float x) const;

	enum { waiting, dashingIn, attacking, dashingOut } state = waiting;
	const bool once;
	bool toRight = false;
	struct Sides {
		float left, right;
	};
	std::optional<Sides> waitingX;
	Vec2 attackPos;
};
