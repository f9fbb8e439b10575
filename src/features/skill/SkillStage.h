#pragma once
#include "battle/show/BattleShow.h"
#include "scene/Scene.h"

class Role;

// A small stage on which the player's hero shows what a skill does. Its place is the middle of the floor.
class SkillStage : public Node {
public:
	explicit SkillStage(float halfWidth);
	~SkillStage() override;

	void dress(); // as the hero is now
	void perform(int skillId, int level); // nothing for a skill without moves

private:
	void step(double dt);

	Scene scene;
	std::unique_ptr<BattleShow> show;
	std::shared_ptr<Role> hero;
	double restedFor = 0; // seconds
};
