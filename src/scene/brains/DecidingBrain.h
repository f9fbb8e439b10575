#pragma once
#include "engine/Geometry.h"
#include "net/ObjId.h"
#include "scene/brains/Brain.h"
#include <memory>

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
	bool walk(Vec2 to, bool anywhere = false); // false when his body does something else
	AIState mAIState = AI_Normal;

private:
	static constexpr double PERIOD = 0.3; // seconds
	std::shared_ptr<bool> walks = std::make_shared<bool>(); // where this brain wanted to
};
