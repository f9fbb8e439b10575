#pragma once
#include "battle/skill/SkillMove.h"
#include "scene/brains/Brain.h"

// A minimal AI: walks to the nearest enemy and attacks with a random move.
class Brawler : public Brain {
public:
	Brawler(Obj &self, std::vector<const SkillMoveLevelRow *> moves);

private:
	void think() override;
	const Obj *findNearestEnemy() const;

	const std::vector<const SkillMoveLevelRow *> moves;
};
