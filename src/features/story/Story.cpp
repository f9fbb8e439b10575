/*
 * Plays a list of step ids in order. play() loops over startStep(), which runs the action of a
 * step and either ends the step after some seconds or leaves that to a callback from
 * getStepEndCallback(). The callback raises currentStep and calls play() again, so a change of
 * currentStep is the sign that a step has ended. A shared_ptr must own the story before play() is
 * called, because play() uses shared_from_this().
 */
#include "features/story/Story.h"
#include "core/Log.h"
#include "engine/Action.h"
#include "engine/Errors.h"
#include "engine/Theatre.h"
#include "features/story/StoryActions.h"
#include "features/story/StoryFields.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

Story::Story(std::vector<int> stepIds, std::function<void()> onEnded)
	: steps(std::move(stepIds)), onEnded(std::move(onEnded))
{
	the<Theatre>().stage()->add(timerNode);
	for(int id : steps) {
		const StoryStepRow *step = the<StoryCfg>().get(id);
		if(step && step->action == "addMonster")
			prepareActors(*step);
	}
}

Story::~Story()
{
	// Actions on this node may hold a plain pointer to the story, as in playWhenHeroIsIdle(), so
	// they must not outlive it.
	timerNode->remove();
	if(shownPanel)
		shownPanel->remove();
}

void Story::showPanel(std::shared_ptr<Node> panel, double depth, Node *layer)
{
	// Only the latest panel is remembered. An earlier one has to remove itself, as StoryDialog
	// does.
	shownPanel = std::move(panel);
	(layer ? layer : the<Theatre>().stage())->add(shownPanel, depth);
}

// Creates all actors in advance, so that nothing loads while the story plays.
void Story::prepareActors(const StoryStepRow &step)
{
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		const auto type = ObjType::Value(fields.getInteger(1));
		const int resource = fields.getInteger(2), monster = fields.getInteger(3);
		preparedActors[fields.getInteger(0)] =
			the<ObjMgr>().create(type, type == ObjType::eMonster ? monster : resource);
	}
}

std::shared_ptr<Obj> Story::findPreparedActor(int id) const
{
	const auto actor = preparedActors.find(id);
	return actor == preparedActors.end() ? nullptr : actor->second;
}

Obj *Story::findActor(int id) const
{
	return id == 0 && isHeroActing ? the<Game>().getMainRole() : the<Scene>().findObj(ObjId(id));
}

Vec2 Story::getCameraPosition() const
{
	// The object is looked up by id each time, so once it has left the scene the camera falls back
	// to the fixed point or the hero.
	const Obj *target = followedObj ? the<Scene>().findObj(followedObj) : nullptr;
	if(target)
		return target->position();
	if(fixedCamera)
		return *fixedCamera;
	const Obj *hero = the<Game>().getMainRole();
	return hero ? hero->position() : Vec2{};
}

// ---------------------------------------------------------------- playing the steps

void Story::playWhenHeroIsIdle()
{
	// A hero who is missing or outside the scene counts as idle; otherwise the story could wait
	// forever.
	const auto isHeroIdle = [] {
		const Obj *hero = the<Game>().getMainRole();
		return !hero || !hero->scene() || hero->getState() == ObjState::eIDLE || !hero->currentAct();
	};
	if(isHeroIdle())
		return play();
	timerNode->run(sequence(waitUntil(isHeroIdle), call([this] { play(); })));
}

// A step that ends at once calls play() again. To avoid a recursion, this nested call does nothing. Instead, the loop
// of the outer call goes on with the next step.
void Story::play()
{
	if(isPlaying)
		return;
	// A step or onEnded() may drop the last other reference to the story, while this function
	// still uses its members.
	const auto keepAlive = shared_from_this();
	isPlaying = true;
	bool hasStepEnded = true;
	while(hasStepEnded && currentStep < steps.size()) {
		const size_t startedStep = currentStep;
		startStep();
		hasStepEnded = currentStep != startedStep;
	}
	isPlaying = false;
	if(currentStep == steps.size())
		onEnded();
}

void Story::startStep()
{
	const size_t startedStep = currentStep;
	// If the step has no row in the table, this 0 remains and the step ends at once.
	std::optional<double> seconds = 0;
	callSafely([&] {
		if(const StoryStepRow *step = the<StoryCfg>().getStoryStepData(steps[currentStep]))
			seconds = performStoryAction(*this, *step);
	});
	// The step may have ended already: a jump that can't start ends its step at once.
	if(seconds && currentStep == startedStep)
		endStepAfter(*seconds);
}

std::function<void()> Story::getStepEndCallback()
{
	// The callback remembers its step: made in step 2, its first call raises currentStep to 3, and
	// a second call finds 3 instead of 2 and does nothing.
	return [weakStory = weak_from_this(), endingStep = currentStep] {
		const auto story = weakStory.lock();
		if(!story || story->currentStep != endingStep)
			return;
		story->currentStep++;
		story->play();
	};
}

void Story::endStepAfter(double seconds)
{
	if(seconds > 0)
		timerNode->run(sequence(wait(seconds), call(getStepEndCallback())));
	else
		getStepEndCallback()();
}
