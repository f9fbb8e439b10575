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

void flash(Vec2 at); // the effect where an actor appears or disappears
void roar(int sound); // plays this file in sound/monster/

// Calls `take` for each parameter "(id,...)" whose actor exists. For the others it logs `complaint`, a format for the
// actor's id and the scene's, unless that is null.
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

// the actor of the parameters "id;..."; logs `complaint` if it is missing
Obj *flatActor(Story &story, const StoryStepRow &step, const char *complaint);
double lastWait(const StoryStepRow &step, size_t place, double usual); // the wait at this place of the last parameter
