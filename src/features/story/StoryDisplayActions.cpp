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
	const double restSeconds = StoryFields(step.params).getNumber(0).value_or(0);
	const auto panel = std::make_shared<StoryText>(step.dialogues, restSeconds, story.getStepEndCallback());
	story.showPanel(panel, LayerOrder::eULAlert);
	return WAITS;
}

constexpr int REPEATED_LINES_TAG = 1110; // tag of the action that repeats an actor's lines

// Parameters: "(id,registry key,interval,x,y)". The registry contains the lines, separated by "#". The actor says one
// of them after each interval, over and over, even after the story.
Seconds addDialoguesToObj(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		const auto lines = split(the<Registry>().get(fields.getText(1), std::string()), "#");
		const double interval = fields.getNumber(2).value_or(0);
		if(lines.empty() || interval <= 0)
			return;

		obj.sayNode().moveBubble(fields.getPoint(3));
		obj.stopActionsWithTag(REPEATED_LINES_TAG);
		const auto sayNextLine = [&obj, lines, index = size_t()]() mutable {
			obj.say(lines[index], {.showTime = 2, .fadeTime = 1});
			index = (index + 1) % lines.size();
		};
		obj.run(forever(sequence(wait(interval), call(sayNextLine))), REPEATED_LINES_TAG);
	});
	return 0;
}

Seconds removeDialoguesFromObj(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr,
				 [](Obj &obj, const StoryFields &) { obj.stopActionsWithTag(REPEATED_LINES_TAG); });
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
	const double thirdOfTime = StoryFields(step.params).getNumber(0).value_or(0) / 3;
	const auto mask = std::make_shared<Fill>(the<Theatre>().visibleSize(), Rgb{0, 0, 0}, 0);
	the<Theatre>().stage()->add(mask, LayerOrder::eULDialog - 1);
	mask->run(sequence(fadeIn(thirdOfTime), wait(thirdOfTime), fadeOut(thirdOfTime), removeSelf()));
	return thirdOfTime;
}

// Returns a wall that is two screens high. When it has moved up by one screen, it can start again from below.
std::shared_ptr<Node> createWall(const std::string &picture, Size screen)
{
	const auto wall = std::make_shared<Node>();
	for(int i = 0; i < 2; i++) {
		auto &part = wall->addNew<Sprite>();
		if(!part.setFrame("images/storyRes/" + picture))
			cclog("[Story]:actionJumpDownWithRepeatBG: Can't find bg sprite for %s", picture);
		else
			part.setScale(screen.height / part.size().height);
		part.setAnchor({0.5f, 0});
		part.setPosition(0, -i * screen.height);
	}
	return wall;
}

// Parameters: "id;picture;times;x;y". The actor falls past a wall that is `times` screens high, and ends above the
// screen. The value of y is ignored.
Seconds jumpDownWithRepeatBG(Story &story, const StoryStepRow &step)
{
	constexpr double SECONDS_PER_SCREEN = 0.8;
	constexpr float HEIGHT_ABOVE_SCREEN = 100;
	Obj *obj = findStepActor(story, step, "[Story]:Can't find obj when actionJumpDown %d");
	Node *front = the<Game>().layer(LayerOrder::eForegroundLayer);
	if(!obj || !front)
		return 0;

	const StoryFields fields(step.params);
	const Rect screen = the<Scene>().visibleRect;
	const auto shaft = std::make_shared<Node>();
	shaft->setPosition(screen.middle().x, screen.y);
	auto &darkness = shaft->addNew<Fill>(Size{2 * screen.width, 2 * screen.height}, Rgb{0, 0, 0});
	darkness.setPosition(-screen.width, -screen.height);
	const auto wall = createWall(fields.getText(1), {screen.width, screen.height});
	shaft->add(wall);
	story.showPanel(shaft, LayerOrder::eObjLayer - 1, front->parent());

	story.followedObj = {};
	story.fixedCamera = screen.middle();
	front->setVisible(false);
	obj->setPosition(screen.middle());
	obj->runAnimation("jumpDown");

	// The wall moves up past the actor, who then leaves the screen.
	const int wallScreens = std::max(0, fields.getInteger(2));
	const auto startAgain = [wall = wall.get()] { wall->setPosition(0, 0); };
	wall->run(repeat(wallScreens, sequence(moveBy(SECONDS_PER_SCREEN, {0, screen.height}), call(startAgain))));
	obj->run(sequence(wait(SECONDS_PER_SCREEN * wallScreens), moveBy(SECONDS_PER_SCREEN, {0, -screen.height})));

	const auto onFallen = [=, &story, endStep = story.getStepEndCallback()] {
		story.fixedCamera = Vec2{}; // The actor now waits above this corner of the scene, for a jumpDown.
		shaft->remove();
		obj->setPosition(fields.getNumber(3).value_or(0), screen.height + HEIGHT_ABOVE_SCREEN);
		obj->runAnimation("fightIdle");
		front->setVisible(true);
		endStep();
	};
	story.getTimerNode().run(sequence(wait(SECONDS_PER_SCREEN * (wallScreens + 1)), call(onFallen)));
	return WAITS;
}

constexpr StoryAction DISPLAY_ACTIONS[] = {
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
	return DISPLAY_ACTIONS;
}
