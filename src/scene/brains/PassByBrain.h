#pragma once
#include "scene/brains/MonsterBrain.h"

// Walks straight through its area, hits the hero once if it touches him, and disappears at the far side.
class PassByBrain : public MonsterBrain {
public:
	using MonsterBrain::MonsterBrain;

private:
	void think() override;
	float getExitX() const;
	void tryAttack();

	bool hasAttacked = false;
};
