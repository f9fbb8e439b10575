#pragma once
#include "scene/brains/MonsterBrain.h"

// Walks straight through its area, strikes the hero once if it touches him, and is gone at the far side.
class PassByBrain : public MonsterBrain {
public:
	using MonsterBrain::MonsterBrain;

private:
	void think() override;
	float end() const;
	void strike();

	bool struck = false;
};
