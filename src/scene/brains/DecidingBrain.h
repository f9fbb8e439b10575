#pragma once
#include "engine/Geometry.h"
#include "net/ObjId.h"
#include "scene/brains/Brain.h"
#include <memory>

// A brain that only decides when the fighter is free: it lets its own skills and walks run to their ends.
class DecidingBrain : public Brain {
public:
	explicit DecidingBrain(Obj &self) : Brain(self, PERIOD) {}

	void stop() override; // also forgets the target
	void onActEnded(const Act & /*act*/) override;
	ObjId mTargetInstId; // id of the enemy that the fighter goes after; 0 for none

protected:
	// AI_Random: on a walk that the brain may break off. AI_Busy: can't decide until the current act ends.
	enum AIState { AI_Normal, AI_Random, AI_Busy };
	bool mayChooseNextAct();
	bool walk(Vec2 to, bool anywhere = false); // returns false if the fighter is busy with something else
	AIState mAIState = AI_Normal;

private:
	static constexpr double PERIOD = 0.3; // seconds
	// True while the fighter walks to a place that the brain has chosen.
	std::shared_ptr<bool> isOnOwnWalk = std::make_shared<bool>();
};
