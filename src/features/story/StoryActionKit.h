#pragma once
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "features/story/Story.h"
#include "features/story/StoryFields.h"
#include "scene/Game.h"
#include <span>

// Shared by the three groups of story actions. An action returns the seconds until the next step, or WAITS if it ends
// the step itself by `story.getStepEndCallback()`.
using Seconds = std::optional<double>;
inline constexpr std::nullopt_t WAITS = std::nullopt;

struct StoryAction {
	std::string_view name;
	Seconds (*play)(Story &story, const StoryStepRow &step);
};
using StoryActions = std::span<const StoryAction>;
StoryActions getStoryMovementActions(); // appearing, leaving, walking, jumping
StoryActions getStoryFightActions(); // animations, skills, and allies and monsters that fight
StoryActions getStoryDisplayActions(); // dialogs, texts, camera, darkness

void playFlashEffect(Vec2 position); // plays the effect of an actor who appears or disappears
void playMonsterSound(int soundId); // plays the file with this number in sound/monster/

// Calls `callback` for each parameter "(id,...)" whose actor exists. If an actor is missing, it logs `missingMessage`,
// a format string for the ids of the actor and the scene. Null logs nothing.
template <class Callback>
void forEachActor(Story &story, const StoryStepRow &step, const char *missingMessage, Callback callback)
{
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		if(Obj *obj = story.findActor(fields.getInteger(0)))
			callback(*obj, fields);
		else if(missingMessage)
			cclog(missingMessage, fields.getInteger(0), the<Game>().getSceneID());
	}
}

// Finds the actor of a step whose parameters are a list "id;...". Logs `missingMessage` if there is no such actor.
Obj *findStepActor(Story &story, const StoryStepRow &step, const char *missingMessage);
// Reads the seconds to wait from this field of the step's last parameter.
double readWaitTime(const StoryStepRow &step, size_t fieldIndex, double defaultWait);
