#pragma once
#include "features/qte/QuickClick.h"
#include <functional>

class Monster;

// Moments in which the player has to tap in time. None comes yet.
class QTEController {
public:
	// Whether the blow that felled this monster starts one. Then `done` is called when that is over.
	bool checkQTEActive(const Monster & /*felled*/, std::function<void()> /*done*/) { return false; }
	void startQuickClickSkillQTE(TapGame game); // over the battle
};
