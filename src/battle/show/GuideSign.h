#pragma once
#include "core/Event.h"
#include <memory>

class AtkGuide;
class Obj;

inline constexpr EventName<int> ON_ATKGUIDE_DONE{"ON_ATKGUIDE_DONE"}; // the guide's id

// The arrow over a monster or a drop for which a new player shall go. Each of his roles sees a guide once, and one that
// has a predecessor only when that is done. An extra of its Obj:
//
//	drop.extra<GuideSign>().addAtkGuide(drop, 3);
class GuideSign {
public:
	void addAtkGuide(Obj &on, int guideId);
	void done(); // the monster is dead, the drop collected

private:
	void show(Obj &on, int guideId);

	std::shared_ptr<AtkGuide> sign;
	Subscription awaitsPredecessor;
};
