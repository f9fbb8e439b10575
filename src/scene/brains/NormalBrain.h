#pragma once
#include "scene/brains/MonsterBrain.h"

// The AI of most monsters. They patrol until they see a target. They attack a target within reach; otherwise they come
// closer, stay near, or step back.
class NormalBrain : public MonsterBrain {
public:
	using MonsterBrain::MonsterBrain;
	void reset() override { patrolRoute.reset(); }

private:
	enum Track { impossible, walking, inReach };
	struct PatrolRoute {
		Vec2 left, right;
	};

	void think() override;
	bool canSee(const Obj &target) const;
	void attackOrMove(const Obj &target); // if the monster can't attack, it follows the target or steps back
	bool tryAttack(const Obj &target);
	bool turnToReach(const Rect &target); // turns round if necessary; false if the next move can't reach the target
	Rect getReach(bool behind = false) const;
	bool isInReach(const Rect &target) const;
	Track approach(const Obj &target, bool evenIfNear);
	bool isInHoverRange(Vec2 targetPosition) const;
	Vec2 choosePlaceToAttack(const Obj &target, const Rect &area) const;
	void walkToRandomPlaceNearby();
	void stepBackFrom(const Obj &target);
	void patrol();
	bool updatePatrolRoute();
	bool canWalk() const;

	std::shared_ptr<SkillMove> nextMove; // the last chosen move, which defines the reach
	std::optional<PatrolRoute> patrolRoute;
	bool wasInReach = false;
};
