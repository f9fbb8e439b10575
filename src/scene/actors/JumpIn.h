#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <optional>

class Monster;
class SkillEffect;
enum class Ended;

// Start and end of a jump into the scene.
struct JumpWay {
	Vec2 from, to;
};

// A monster's jump or fall into the scene. The monster's AI is paused until it has landed.
class JumpIn {
public:
	explicit JumpIn(Monster &me) : me(me) {}

	bool fromAnySide = false; // jumps from the left or right edge of the screen by chance, not from behind the monster
	int fallEffect = 0; // shown on the ground while the monster falls; 0 for none

	void jumpIn(const JumpWay &way);
	// These functions start after a short random delay. Without `way`, the monster jumps in from the edge of the
	// screen, or falls to the ground below it.
	void pendingJumpIn(const std::optional<JumpWay> &way = {});
	void pendingJumpFromAbove();
	void pendingFallIn(const std::optional<JumpWay> &way = {});

private:
	void jumpInFromSide();
	JumpWay chooseWayFromSide() const;
	JumpWay chooseWayFromAbove() const;
	void turnTowardsEnd(const JumpWay &way);
	void markLandingPlace();
	void fallIn(const std::optional<JumpWay> &way);
	void onArrived(Ended how);

	Monster &me;
	std::shared_ptr<SkillEffect> landingMark;
};

float chooseRandomY(const Rect &area); // for a monster that enters the area there
