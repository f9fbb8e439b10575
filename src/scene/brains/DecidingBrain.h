#pragma once
#include "net/ObjId.h"
#include "scene/brains/Brain.h"

// A brain that waits until its body is free for something new: it lets a skill and a walk that it chose run to their
// ends.
class DecidingBrain : public Brain {
public:
	explicit DecidingBrain(Obj &self) : Brain(self, PERIOD) {}

	void stop() override; // and forgets
	void ended(const Act &) override;
	ObjId mTargetInstId; // 0 for none

protected:
	enum AIState { AI_Normal, AI_Random, AI_Busy }; // free; on a way that it chose; performing a skill
	bool mayDecide();
	AIState mAIState = AI_Normal;

private:
	static constexpr double PERIOD = 0.3; // seconds
};
