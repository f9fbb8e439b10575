#pragma once
#include "engine/Signal.h"

// What a story leaves with an actor who stays in the scene. Stored as an extra of the Obj.
struct StoryPart {
	bool keepAfterStory = false; // stays after the story; without this only monsters and NPCs do
	bool startAIAfterStory = false; // starts to fight when the story is over
	Subscription waveReaction; // shows a skill when the next wave comes
};
