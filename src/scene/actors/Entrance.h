#pragma once
#include "core/Enums.h"
#include "scene/actors/JumpIn.h"
#include <string>

// How and when a monster enters the fight. Some monsters are there from the start. Others wait, visible or hidden,
// until they see a target, and then walk, jump or fall in.
class Entrance {
public:
	explicit Entrance(Monster &me) : me(me), jump(me) {}

	void prepare(int initState, const std::string &param); // call when the monster stands at its initial position
	void restartAfterRevival();
	MonsterInitState::Value getKind() const { return kind; }
	std::optional<Vec2> getInitialPosition() const { return initialPosition; } // where the map placed the monster
	bool facedLeftInitially() const { return facedLeft; }

	bool isWaiting() const { return waits; }
	bool wakesOnlyWhenHit() const { return needsBlow; }
	void stopWaiting() { waits = false; } // for a monster that has already entered the fight on the server
	// Lets the monster enter the fight after it has seen a target. Call this repeatedly until it returns false.
	bool continueEntering(const Rect &area);
	void jumpIn(const JumpWay &way); // monsters of the kind eFallIn fall in instead

	void walkToMainRole(); // lets a summoned fighter walk to the hero first; he is invulnerable until he gets there
	bool continueWalkToMainRole(); // call this repeatedly until it returns false

private:
	void setWalkInPos();
	void wakeUp(const Rect &area);
	void walkIntoArea(const Rect &area);

	Monster &me;
	MonsterInitState::Value kind = MonsterInitState::eNormal;
	std::optional<Vec2> initialPosition;
	bool facedLeft = false;
	bool waits = false, needsBlow = false;
	JumpIn jump;
};
