#pragma once
#include "battle/skill/SkillMove.h"
#include "scene/brains/Brain.h"

// The smallest brain that fights: it walks up to the nearest enemy and strikes with one of its moves.
class Brawler : public Brain {
public:
	Brawler(Obj &self, std::vector<const SkillMoveLevelRow *> moves);

private:
	void think() override;
	const Obj *nearestEnemy() const;

	const std::vector<const SkillMoveLevelRow *> moves;
};
