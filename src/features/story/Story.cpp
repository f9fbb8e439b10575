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

Story::Story(std::vector<int> itsSteps, std::function<void()> over) : steps(std::move(itsSteps)), over(std::move(over))
{
	the<Theatre>().stage()->add(clock);
	for(int id : steps)
		if(const StoryStepRow *step = the<StoryCfg>().get(id); step && step->action == "addMonster")
			makeCast(*step);
}

Story::~Story()
{
	clock->remove();
	if(shown)
		shown->remove();
}

void Story::show(std::shared_ptr<Node> panel, double depth, Node *layer)
{
	shown = std::move(panel);
	(layer ? layer : the<Theatre>().stage())->add(shown, depth);
}

// Creates all actors in advance, so that nothing loads while the story plays.
void Story::makeCast(const StoryStepRow &step)
{
	for(const std::string &param : step.params) {
		const StoryFields who(param);
		const auto type = ObjType::Value(who.whole(1));
		made[who.whole(0)] = the<ObjMgr>().create(type, who.whole(type == ObjType::eMonster ? 3 : 2));
	}
}

std::shared_ptr<Obj> Story::cast(int id) const
{
	const auto it = made.find(id);
	return it == made.end() ? nullptr : it->second;
}

Obj *Story::actor(int id) const
{
	return id == 0 && heroActs ? the<Game>().getMainRole() : the<Scene>().findObj(ObjId(id));
}

Vec2 Story::cameraPosition() const
{
	if(const Obj *obj = followed ? the<Scene>().findObj(followed) : nullptr)
		return obj->position();
	const Obj *hero = the<Game>().getMainRole();
	return fixedCamera.value_or(hero ? hero->position() : Vec2{});
}

// ---------------------------------------------------------------- steps

void Story::playWhenHeroRests()
{
	const auto rests = [] {
		const Obj *now = the<Game>().getMainRole();
		return !now || !now->scene() || now->getState() == ObjState::eIDLE || !now->currentAct();
	};
	if(rests())
		return play();
	clock->run(sequence(waitUntil(rests), call([this] { play(); })));
}

// Steps that end at once don't start the next step themselves, which would be a recursion. The loop does it.
void Story::play()
{
	if(playing)
		return;
	const auto keep = shared_from_this();
	playing = true;
	for(size_t now = steps.size(); now != place && place < steps.size();) {
		now = place;
		begin();
	}
	playing = false;
	if(place == steps.size())
		over();
}

void Story::begin()
{
	const size_t now = place;
	std::optional<double> seconds = 0;
	callSafely([&] {
		if(const StoryStepRow *step = the<StoryCfg>().getStoryStepData(steps[place]))
			seconds = performStoryAction(*this, *step);
	});
	if(seconds && place == now) // The action may have ended the step already, such as a jump that couldn't start.
		endStepIn(*seconds);
}

std::function<void()> Story::whenDone()
{
	return [story = weak_from_this(), now = place] {
		const auto alive = story.lock();
		if(!alive || alive->place != now)
			return;
		alive->place++;
		alive->play();
	};
}

void Story::endStepIn(double seconds)
{
	if(seconds > 0)
		clock->run(sequence(wait(seconds), call(whenDone())));
	else
		whenDone()();
}
