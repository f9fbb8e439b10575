#pragma once
#include "ui/GuideTarget.h"

// What a step of the tutorial points at on the HUD that stands.
GuideTarget hudGuideTarget(int guide, int step);

bool isRingGuide();				// the guide that runs leads through the town's ring of icons
void ringIconLanded(int icon); // it has unfolded: the guides that wait for that go on
