#pragma once
#include "battle/fighter/Act.h"
#include <memory>

class SkillMove;

// Performs a move: its movement, its effects at their times, and its bullets.
class SkillAct : public Act {
public:
	explicit SkillAct(std::shared_ptr<SkillMove> move);
	void start(Obj &obj) override;
	bool step(Obj &obj, double dt) override;
	bool breakable() const; // by a hit

	Slide way; // of moves that travel

private:
	bool launchBullets(Obj &obj); // whether one still waits for its time

	const std::shared_ptr<SkillMove> move;
	Playback body;
	double passed = 0;
};
