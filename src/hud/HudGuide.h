#pragma once
#include "ui/GuideTarget.h"

// What a step of the tutorial points at on the HUD that stands.
GuideTarget hudGuideTarget(int guide, int step);
