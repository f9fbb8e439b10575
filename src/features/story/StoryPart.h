#pragma once
#include "engine/Signal.h"

// What happens to a story's actor after the story. Attached to the actor's Obj.
struct StoryPart {
	bool keepAfterStory = false; // stays in the scene after the story, as monsters and NPCs always do
	bool startAIAfterStory = false; // starts to fight when the story is over
	Subscription waveReaction; // makes the actor show a skill when the next wave of monsters comes
};
