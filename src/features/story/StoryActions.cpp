#include "features/story/StoryActions.h"
#include "battle/show/SceneEffect.h"
#include "core/SoundManager.h"
#include "features/story/StoryActionKit.h"
#include "scene/Game.h"

void flash(Vec2 at)
{
	Node *layer = the<Game>().layer(LayerOrder::eEffectLayer);
	if(!layer)
		return;
	const auto effect = SceneEffect::create(AddMonEffectId);
	effect->setPosition(at);
	layer->add(effect);
}

void roar(int sound)
{
	the<SoundManager>().playEffect("sound/monster/" + std::to_string(sound) + ".wav");
}

Obj *flatActor(Story &story, const StoryStepRow &step, const char *complaint)
{
	const int id = StoryFields(step.params).whole(0);
	Obj *obj = story.actor(id);
	if(!obj)
		cclog(complaint, id);
	return obj;
}

double lastWait(const StoryStepRow &step, size_t place, double usual)
{
	return step.params.empty() ? usual : StoryFields(step.params.back()).number(place).value_or(usual);
}

std::optional<double> performStoryAction(Story &story, const StoryStepRow &step)
{
	for(StoryActions group : {storyWays(), storyActs(), storyPictures()})
		for(auto &action : group)
			if(action.name == step.action)
				return action.play(story, step);
	ccwarn("story step %d has an unknown action %s", step.step_id, step.action);
	return 0;
}
