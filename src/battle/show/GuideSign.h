#pragma once
#include "core/Event.h"
#include <memory>

class AtkGuide;
class Obj;

inline constexpr EventName<int> ON_ATKGUIDE_DONE{"ON_ATKGUIDE_DONE"}; // argument: id of the guide

// The arrow that points new players to a monster or a drop. Each character sees a guide once. A guide with a
// predecessor appears when the predecessor is done. Attached to the monster or drop:
//
//	drop.attachedData<GuideSign>().addAtkGuide(drop, 3);
class GuideSign {
public:
	void addAtkGuide(Obj &target, int guideId);
	void completeGuide(); // call when the monster is dead or the drop was collected

private:
	void showArrow(Obj &target, int guideId);

	std::shared_ptr<AtkGuide> sign;
	Subscription awaitsPredecessor;
};
