#pragma once
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "features/story/Story.h"
#include "features/story/StoryFields.h"
#include "scene/Game.h"
#include <span>

// Shared by the three groups of story actions. An action returns the seconds until the next step, or WAITS if it ends
// the step itself by `story.whenDone()`.
using Seconds = std::optional<double>;
inline constexpr std::nullopt_t WAITS = std::nullopt;

struct StoryAction {
	std::string_view name;
	Seconds (*play)(Story &story, const StoryStepRow &step);
};
using StoryActions = std::span<const StoryAction>;
StoryActions storyWays(); // appearing, leaving, walking, jumping
StoryActions storyActs(); // animations, skills, and who fights
StoryActions storyPictures(); // dialogs, texts, camera, darkness

void flash(Vec2 at); // plays the effect of an actor who appears or disappears
void roar(int sound); // plays the file with this number in sound/monster/

// Calls `take` for each parameter "(id,...)" whose actor exists. If an actor is missing, it logs `complaint`, a format
// string for the ids of the actor and the scene. Null logs nothing.
template <class Take> void eachActor(Story &story, const StoryStepRow &step, const char *complaint, Take take)
{
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		if(Obj *obj = story.actor(fields.whole(0)))
			take(*obj, fields);
		else if(complaint)
			cclog(complaint, fields.whole(0), the<Game>().getSceneID());
	}
}

// Finds the actor of a step whose parameters are a list "id;...". Logs `complaint` if there is no such actor.
Obj *flatActor(Story &story, const StoryStepRow &step, const char *complaint);
// Reads the seconds to wait from the step's last parameter.
double lastWait(const StoryStepRow &step, size_t place, double usual);
