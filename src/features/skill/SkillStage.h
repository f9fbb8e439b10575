#pragma once
#include "scene/ShowStage.h"

// A small stage on which the player's hero shows what a skill does.
class SkillStage : public ShowStage {
public:
	explicit SkillStage(float halfWidth);

	void updateEquipment(); // shows the hero's current equipment on the figure
	void demonstrateSkill(int skillId, int level); // does nothing for a skill without moves

private:
	Role &hero;
};
