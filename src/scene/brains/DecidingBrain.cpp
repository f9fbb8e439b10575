#include "scene/brains/DecidingBrain.h"
#include "battle/fighter/Act.h"
#include "battle/fighter/Obj.h"
#include "scene/actors/MainRole.h"

void DecidingBrain::stop()
{
	Brain::stop();
	mTargetInstId = {};
	mAIState = AI_Normal;
	if(*isOnOwnWalk) // a walk that the brain has started may never end, since its destination may be out of reach
		self.stand();
}

bool DecidingBrain::walk(Vec2 to, bool anywhere)
{
	*isOnOwnWalk = false;
	isOnOwnWalk = std::make_shared<bool>(true);
	const auto onEnded = [isOnThisWalk = isOnOwnWalk](Ended) { *isOnThisWalk = false; };
	return self.walkTo(to, onEnded, anywhere);
}

void DecidingBrain::onActEnded(const Act &)
{
	mAIState = self.hasNextSkillStep() ? AI_Busy : AI_Normal;
}

bool DecidingBrain::mayChooseNextAct()
{
	// The fighter walks, but not to the place that the brain has chosen: the player has steered the hero meanwhile.
	const bool isSteeredElsewhere = !*isOnOwnWalk && self.getState() == ObjState::eWALK;
	if(mAIState == AI_Random && (self.wasStoppedByEdge || isSteeredElsewhere))
		mAIState = AI_Normal;
	if(mAIState != AI_Normal)
		return false;

	if(self.moveLock.isRunning()) {
		self.stand();
		return false;
	}
	const auto *hero = dynamic_cast<const MainRole *>(&self);
	return !hero || !hero->isControlledByPlayer(); // the player's input has priority
}
