/*
 * Finds the function for a step by comparing its action with the names in three tables, and
 * provides the effect, sound and parameter helpers that those functions share.
 */
#include "features/story/StoryActions.h"
#include "battle/show/SceneEffect.h"
#include "core/SoundManager.h"
#include "features/story/StoryActionKit.h"
#include "scene/Game.h"

void playFlashEffect(Vec2 position)
{
	Node *layer = the<Game>().layer(LayerOrder::eEffectLayer);
	if(!layer)
		return;
	const auto effect = SceneEffect::create(AddMonEffectId);
	effect->setPosition(position);
	layer->add(effect);
}

void playMonsterSound(int soundId)
{
	the<SoundManager>().playEffect("sound/monster/" + std::to_string(soundId) + ".wav");
}

Obj *findStepActor(Story &story, const StoryStepRow &step, const char *missingMessage)
{
	const int id = StoryFields(step.params).getInteger(0);
	Obj *obj = story.findActor(id);
	if(!obj)
		cclog(missingMessage, id);
	return obj;
}

double readWaitTime(const StoryStepRow &step, size_t fieldIndex, double defaultWait)
{
	// The last parameter decides: for "(1,5,2)" and "(2,5,3)", field 2 gives 3 seconds.
	if(step.params.empty())
		return defaultWait;
	return StoryFields(step.params.back()).getNumber(fieldIndex).value_or(defaultWait);
}

std::optional<double> performStoryAction(Story &story, const StoryStepRow &step)
{
	for(StoryActions group : {getStoryMovementActions(), getStoryFightActions(), getStoryDisplayActions()})
		for(auto &action : group)
			if(action.name == step.action)
				return action.play(story, step);
	ccwarn("story step %d has an unknown action %s", step.step_id, step.action);
	// An unknown action takes no time, so the story goes on with the next step.
	return 0;
}
