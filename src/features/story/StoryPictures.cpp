#include "config/Registry.h"
#include "core/Texts.h"
#include "engine/Action.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/story/StoryActionKit.h"
#include "features/story/StoryDialog.h"
#include "features/story/StoryText.h"
#include "scene/Game.h"
#include "scene/Scene.h"

namespace {
Seconds showDialogue(Story &story, const StoryStepRow &step)
{
	if(step.dialogues.empty())
		return 0;
	story.showPanel(std::make_shared<StoryDialog>(step, story.getStepEndCallback()), LayerOrder::eULDialog);
	return WAITS;
}

Seconds showScreenText(Story &story, const StoryStepRow &step)
{
	const double rest = StoryFields(step.params).getNumber(0).value_or(0);
	story.showPanel(std::make_shared<StoryText>(step.dialogues, rest, story.getStepEndCallback()),
					LayerOrder::eULAlert);
	return WAITS;
}

constexpr int SAYINGS = 1110; // tag of the action that repeats an actor's lines

// Parameters: "(id,registry key,interval,x,y)". The registry contains the lines, separated by "#". The actor says one
// of them after each interval, over and over, even after the story.
Seconds addDialoguesToObj(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		const auto lines = split(the<Registry>().get(fields.getText(1), std::string()), "#");
		const double every = fields.getNumber(2).value_or(0);
		if(lines.empty() || every <= 0)
			return;
		obj.sayNode().mNode.setPosition(fields.getPoint(3));
		obj.stopActionsWithTag(SAYINGS);
		obj.run(forever(sequence(wait(every), call([&obj, lines, next = size_t()]() mutable {
									 obj.say(lines[next], {.showTime = 2, .fadeTime = 1});
									 next = (next + 1) % lines.size();
								 }))),
				SAYINGS);
	});
	return 0;
}

Seconds removeDialoguesFromObj(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &) { obj.stopActionsWithTag(SAYINGS); });
	return 0;
}

// ---------------------------------------------------------------- camera and darkness

// Parameters: "x;y"
Seconds moveCamera(Story &story, const StoryStepRow &step)
{
	story.followedObj = {};
	story.fixedCamera = StoryFields(step.params).getPoint(0);
	return 1;
}

// Parameters: "id". Without an id the camera stays where it is.
Seconds cameraFollowObj(Story &story, const StoryStepRow &step)
{
	if(step.params.empty()) {
		if(story.followedObj)
			story.fixedCamera = story.getCameraPosition();
		story.followedObj = {};
	} else if(const Obj *obj = findStepActor(story, step, "[Story]:Can't find camera follow obj %d"))
		story.followedObj = obj->getInstID();
	return 0;
}

// Parameters: "seconds". The screen fades to black, stays black and fades back in, a third of the time each. The story
// continues as soon as the screen is black.
Seconds addScreenMask(Story &, const StoryStepRow &step)
{
	const double third = StoryFields(step.params).getNumber(0).value_or(0) / 3;
	const auto mask = std::make_shared<Fill>(the<Theatre>().visibleSize(), Rgb{0, 0, 0}, 0);
	the<Theatre>().stage()->add(mask, LayerOrder::eULDialog - 1);
	mask->run(sequence(fadeIn(third), wait(third), fadeOut(third), removeSelf()));
	return third;
}

// Parameters: "id;picture;times;x;y". The actor falls past a wall that is `times` screens high, and ends above the
// screen. The value of y is ignored.
Seconds jumpDownWithRepeatBG(Story &story, const StoryStepRow &step)
{
	constexpr double LAP = 0.8;
	constexpr float OVER_SCREEN = 100;
	Obj *obj = findStepActor(story, step, "[Story]:Can't find obj when actionJumpDown %d");
	Node *front = the<Game>().layer(LayerOrder::eForegroundLayer);
	if(!obj || !front)
		return 0;
	const StoryFields fields(step.params);
	const Rect sight = the<Scene>().visibleRect;
	const auto shaft = std::make_shared<Node>();
	shaft->setPosition(sight.middle().x, sight.y);
	shaft->addNew<Fill>(Size{2 * sight.width, 2 * sight.height}, Rgb{0, 0, 0}).setPosition(-sight.width, -sight.height);
	Node &wall = shaft->addNew<Node>();
	for(int i = 0; i < 2; i++) {
		auto &picture = wall.addNew<Sprite>();
		if(!picture.setFrame("images/storyRes/" + fields.getText(1)))
			cclog("[Story]:actionJumpDownWithRepeatBG: Can't find bg sprite for %s", fields.getText(1));
		else
			picture.setScale(sight.height / picture.size().height);
		picture.setAnchor({0.5f, 0});
		picture.setPosition(0, -i * sight.height);
	}
	story.showPanel(shaft, LayerOrder::eObjLayer - 1, front->parent());
	story.followedObj = {};
	story.fixedCamera = sight.middle();
	front->setVisible(false);
	obj->setPosition(sight.middle());
	obj->runAnimation("jumpDown");
	const int laps = std::max(0, fields.getInteger(2));
	wall.run(repeat(laps, sequence(moveBy(LAP, {0, sight.height}), call([&wall] { wall.setPosition(0, 0); }))));
	obj->run(sequence(wait(LAP * laps), moveBy(LAP, {0, -sight.height})));
	story.getTimerNode().run(sequence(wait(LAP * (laps + 1)), call([=, &story, done = story.getStepEndCallback()] {
										  story.fixedCamera = Vec2{};
										  shaft->remove();
										  obj->setPosition(fields.getNumber(3).value_or(0), sight.height + OVER_SCREEN);
										  obj->runAnimation("fightIdle");
										  front->setVisible(true);
										  done();
									  })));
	return WAITS;
}

constexpr StoryAction PICTURES[] = {
	{"showDialogue", showDialogue},
	{"showScreenText", showScreenText},
	{"addDialoguesToObj", addDialoguesToObj},
	{"removeDialoguesFromObj", removeDialoguesFromObj},
	{"moveCamera", moveCamera},
	{"cameraFollowObj", cameraFollowObj},
	{"addScreenMask", addScreenMask},
	{"jumpDownWithRepeatBG", jumpDownWithRepeatBG},
};
}

StoryActions getStoryDisplayActions()
{
	return PICTURES;
}
