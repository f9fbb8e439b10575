#pragma once
#include "core/Enums.h"
#include "engine/Geometry.h"
#include <map>
#include <optional>
#include <string>

class Monster;
class SkillEffect;
enum class Ended;

// A monster's initial properties from the map or the server, all as text.
using SceneConfig = std::map<std::string, std::string>;

// Start and end of a jump into the scene.
struct JumpWay {
	Vec2 from, to;
};

// How a monster enters the fight. Some monsters are there from the start. Others wait, visible or hidden, until they
// see a target, and then walk, jump or fall in.
class Entrance {
public:
	explicit Entrance(Monster &me) : me(me) {}

	void prepare(int initState, const std::string &param); // call when the monster stands at its initial position
	void restartAfterRevival();
	MonsterInitState::Value getKind() const { return kind; }
	std::optional<Vec2> getInitialPosition() const { return initialPosition; } // where the map placed the monster
	bool facedLeftInitially() const { return facedLeft; }
	bool wakesOnlyWhenHit() const { return needsBlow; }

	bool waits = false;
	void walkToMainRole(); // lets a summoned fighter walk to the hero first; he is invulnerable until he gets there
	bool continueWalkToMainRole();
	// Lets the monster enter the fight after it has seen a target. Call this repeatedly until it returns false.
	bool continueEntering(const Rect &area);

	// `jumpIn` starts at once, the two other functions after a short delay. Without `way`, a jump starts at the edge of
	// the screen.
	void jumpIn(const std::optional<JumpWay> &way = {});
	void pendingJumpIn(const std::optional<JumpWay> &way = {});
	void pendingFallIn(const std::optional<JumpWay> &way = {});

private:
	void stopWaiting(const Rect &area);
	void setWalkInPos();
	JumpWay chooseJumpFromSide() const;
	JumpWay chooseJumpFromAbove() const;
	void turnTowardsEnd(const JumpWay &way);
	void fallIn(const std::optional<JumpWay> &way);
	void onArrived(Ended how);
	void walkIntoArea(const Rect &area);

	Monster &me;
	MonsterInitState::Value kind = MonsterInitState::eNormal;
	std::optional<Vec2> initialPosition;
	bool facedLeft = false, needsBlow = false, fromAnySide = false;
	int fallEffect = 0;
	std::shared_ptr<SkillEffect> fallMark; // an effect on the ground, where the monster will land
};
