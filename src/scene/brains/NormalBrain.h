#pragma once
#include "scene/brains/MonsterBrain.h"

// How most monsters fight: they stroll until they see somebody, strike whom they reach, else come closer, stay near, or
// step back.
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
	bool turnTo(const Rect &target); // whether its next move reaches that, before it or behind
	Rect reach(bool behind = false) const;
	bool reaches(const Rect &target) const;
	Track track(const Obj &target, bool force);
	void hangAround();
	void escape(const Obj &target);
	void patrol();
	bool nextStretch();
	bool canWalk() const;

	std::shared_ptr<SkillMove> next; // the last one it chose: how far it reaches
	std::optional<Stretch> stroll;
	bool wasInReach = false;
};
