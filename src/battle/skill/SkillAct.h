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
	bool isInterruptedByHits() const;

	Slide slide; // for moves that also move the fighter

private:
	bool launchDueBullets(Obj &obj); // returns whether a bullet is still to be launched

	const std::shared_ptr<SkillMove> move;
	Playback body;
	double passed = 0;
};
