#pragma once
#include "battle/fighter/Obj.h"
#include "core/Log.h"
#include "features/story/Story.h"
#include "features/story/StoryFields.h"
#include "scene/Game.h"
#include <span>

// What the groups of actions share. An action returns the seconds until the next step, or WAITS when it ends the step
// itself, by `story.whenDone()`.
using Seconds = std::optional<double>;
inline constexpr std::nullopt_t WAITS = std::nullopt;

struct StoryAction {
	std::string_view name;
	Seconds (*play)(Story &story, const StoryStepRow &step);
};
using StoryActions = std::span<const StoryAction>;
StoryActions storyWays(); // coming, going, walking, jumping
StoryActions storyActs(); // what people show, and who fights
StoryActions storyPictures(); // words, camera, darkness

void flash(Vec2 at); // where somebody comes or goes
void roar(int sound); // in sound/monster/

// Calls `take` for each parameter "(id,...)" whose actor is there. The others are told by `complaint`, if there is one,
// with places for the id and the scene.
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

Obj *flatActor(Story &story, const StoryStepRow &step, const char *complaint); // of a flat "id;..."
double lastWait(const StoryStepRow &step, size_t place, double usual); // what the last parameter says there
