#pragma once
#include "engine/Signal.h"

// What a story leaves with somebody who stays in the scene. An extra of its Obj.
struct StoryPart {
	bool keepAfterStory = false; // where the others go
	bool startAIAfterStory = false; // it fights from then on
	Subscription waveReaction; // what it does when the next wave comes
};
