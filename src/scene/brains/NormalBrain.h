#pragma once
#include "scene/brains/MonsterBrain.h"

// The AI of most monsters. They patrol until they see a target. They attack a target within reach; otherwise they come
// closer, stay near, or step back.
class NormalBrain : public MonsterBrain {
public:
	using MonsterBrain::MonsterBrain;
	void reset() override { stroll.reset(); }

private:
	enum Track { nothing, walking, inReach };
	struct Stretch {
		Vec2 left, right;
	};

	void think() override;
	bool sees(const Obj &target) const;
	bool strike(const Obj &target);
	bool turnTo(const Rect &target); // turns round if necessary; false if the next move can't reach the target
	Rect reach(bool behind = false) const;
	bool reaches(const Rect &target) const;
	Track track(const Obj &target, bool force);
	void hangAround();
	void escape(const Obj &target);
	void patrol();
	bool nextStretch();
	bool canWalk() const;

	std::shared_ptr<SkillMove> next; // the last chosen move, which defines the reach
	std::optional<Stretch> stroll;
	bool wasInReach = false;
};
