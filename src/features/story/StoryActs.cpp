/*
 * Implements the story steps in which actors perform: animations, skills, a changed body, new
 * allies, and monsters that fight or watch. performStoryAction() finds each function through the
 * table ACTS and passes it the story and the step's row. Most functions go through the step's
 * parameters, change the actors named there and return a fixed or configured wait. skillLearning()
 * may instead return WAITS and end its step later from the story's timer node. Settings that
 * concern a single actor beyond the step are kept in its StoryPart.
 */
#include "battle/show/SceneEffect.h"
#include "config/tables/SkillCfg.h"
#include "engine/Action.h"
#include "features/role/RoleController.h"
#include "features/story/StoryActionKit.h"
#include "features/story/StoryPart.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"
#include "ui/Portraits.h"

namespace {
// Parameters: "(id,animation,sound,wait)"
Seconds playAnimation(Story &story, const StoryStepRow &step)
{
	double seconds = 0.5;
	forEachActor(story, step, "[Story]:actionPlayAnimation can't find obj %d",
				 [&](Obj &obj, const StoryFields &fields) {
					 obj.restartAnimation(fields.getText(1));
					 if(const int id = fields.getInteger(2))
						 playMonsterSound(id);
					 // The last actor with a wait of its own decides. If the first has 2 and the
					 // second has none, the step takes 2 seconds; if none has one, 0.5.
					 seconds = fields.getNumber(3).value_or(seconds);
				 });
	return seconds;
}

// The id of a skill of the hero's career. Story steps number these skills from 1 to 5; other numbers give 0.
int getCareerSkill(int number)
{
	constexpr int LAST = 5, SACRED_WEAPON = 30901;
	if(number < 1 || number > LAST)
		return 0;
	// Skill 3 of career 2 is 30000 + 200 + 3 = 30203, while skill 5 is 30901 for every career.
	return number == LAST ? SACRED_WEAPON : 30000 + 100 * the<RoleController>().get_career() + number;
}

bool playDemoMove(Obj &obj, int skill) // false for a skill that isn't in the tables
{
	const auto *move = the<SkillCfg>().getSkillMoveLevel(skill, 1, 1);
	if(move)
		obj.demoSkillMove(*move);
	return move;
}

// `fields` are "(id,skill,wait)".
void playActorSkill(Obj &obj, const StoryFields &fields, const char *complaint)
{
	const int id = fields.getInteger(0), skill = fields.getInteger(1);
	// Only for the hero, id 0, is the skill a number from 1 to 5. For other actors it is already
	// the id in the skill table.
	if(!playDemoMove(obj, id == 0 ? getCareerSkill(skill) : skill))
		cclog(complaint, id);
}

Seconds playSkill(Story &story, const StoryStepRow &step)
{
	constexpr const char *COMPLAINT = "[Story]:actionPlaySkill can't find obj %d"; // also logged for an unknown skill
	forEachActor(story, step, COMPLAINT,
				 [](Obj &obj, const StoryFields &fields) { playActorSkill(obj, fields, COMPLAINT); });
	return readWaitTime(step, 2, 1);
}

// Parameters: "(id,skill,wait,x,y,seconds)"
Seconds playSkillWithMoveTo(Story &story, const StoryStepRow &step)
{
	constexpr const char *COMPLAINT = "[Story]:actionPlaySkillAndMoveTo can't find obj %d";
	forEachActor(story, step, COMPLAINT, [](Obj &obj, const StoryFields &fields) {
		playActorSkill(obj, fields, COMPLAINT);
		// The movement starts together with the skill. Its duration doesn't prolong the step, so a
		// wait shorter than the movement lets the next step begin while the actor still moves.
		obj.run(moveTo(fields.getNumber(5).value_or(0), fields.getPoint(3)));
	});
	return readWaitTime(step, 2, 1);
}

// Parameters: "(id,skill,wait)". The skill's icon flies into the actor first.
Seconds skillLearning(Story &story, const StoryStepRow &step)
{
	constexpr int LIGHT = 36;
	const StoryFields fields(step.params.empty() ? std::string() : step.params[0]);
	Obj *obj = story.findActor(fields.getInteger(0));
	const auto icon = getSkillIcon(getCareerSkill(fields.getInteger(1)));
	// Without an actor or an icon there is nothing to show, so the skill plays at once.
	// playSkill() also logs the missing actor.
	if(!obj || !icon)
		return playSkill(story, step);
	auto &light = obj->addNew<Node>();
	light.passOpacityToChildren(true);
	light.setPosition(300, 300);
	light.add(SceneEffect::create(LIGHT, {.removes = false}));
	light.add(icon);
	// This takes 1 + 2 + 1 = 4 seconds, as the shrinking and fading run in parallel. The wait
	// below must match it, or the skill starts before the icon is gone or long after.
	light.run(sequence(wait(1), curveTo(2, {50, 400}, {25, 200}, {0, 130}), parallel(scaleTo(1, 0), fadeOut(1)),
					   removeSelf()));
	// The timer node ends with the story, so the captured reference to it stays valid. playSkill()
	// always returns a number, which makes it right to dereference the result.
	story.getTimerNode().run(sequence(wait(4), call([&story, &step] { story.endStepAfter(*playSkill(story, step)); })));
	return WAITS;
}

// Parameters: "monster;seconds"
Seconds changeBody(Story &story, const StoryStepRow &step)
{
	const StoryFields fields(step.params);
	if(MainRole *hero = the<Game>().getMainRole(); hero && story.isHeroActing) {
		hero->changeBody(fields.getInteger(0), fields.getNumber(1).value_or(0));
		hero->mIgnoreJs = false;
	}
	return 0.5;
}

// ---------------------------------------------------------------- allies and monsters

// Parameters: "(id,monster,x,y)". Each of these new actors follows the hero from now on.
Seconds createEscapeNPC(Story &, const StoryStepRow &step)
{
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		the<MapLayer>().createEscapeNPC(fields.getPoint(2), fields.getInteger(1), ObjId(fields.getInteger(0)), true);
	}
	return 0.5;
}

// The parameters are laid out as in createEscapeNPC(): id, number of the figure, x and y.
Seconds createAssistNPC(Story &, const StoryStepRow &step)
{
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		const MapLayer::AssistWay joins{.id = ObjId(fields.getInteger(0)), .joins = true};
		if(const auto general = the<MapLayer>().createAssistNPC(fields.getPoint(2), fields.getInteger(1), joins))
			general->attachedData<StoryPart>().keepAfterStory = true;
	}
	return 0.5;
}

// Parameters: "(id,state,animation)". In state 0 the monster fights. In any other state, it watches from the background
// with this idle animation.
Seconds setMonsterFightingState(Story &, const StoryStepRow &step)
{
	constexpr double BEHIND = -500;
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		// The cast gives null both for a missing object and for one that isn't a monster; either
		// is skipped.
		const auto monster = dynamic_cast<Monster *>(the<Scene>().findObj(ObjId(fields.getInteger(0))));
		if(!monster)
			continue;
		monster->isFighting = fields.getInteger(1) == 0;
		if(monster->isFighting) {
			// An earlier step may have given the monster an idle animation for watching, which
			// must not remain in the fight.
			monster->ownIdleMovement.clear();
			monster->attachedData<StoryPart>().startAIAfterStory = true;
			monster->actArea.reset();
			continue;
		}
		// Without a name the former idle animation stays. A name that the monster has no animation
		// for clears it.
		if(const std::string look = fields.getText(2); !look.empty())
			monster->ownIdleMovement = monster->checkAnimation(look) ? look : "";
		monster->setDepth(BEHIND);
		monster->interruptAndStand();
	}
	return 0;
}

constexpr const char *NEXT_WAVE = "mon_next_wave";

// Parameters: "(id,event,skill)". The actor shows the skill whenever the event happens.
Seconds addEventReaction(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		// Other event names are ignored without a message.
		if(fields.getText(1) == NEXT_WAVE)
			obj.attachedData<StoryPart>().waveReaction = the<Event>().Register(
				ON_NEXT_MONSTER_WAVE, [&obj, skill = fields.getInteger(2)] { playDemoMove(obj, skill); });
	});
	return 0;
}

Seconds removeEventReaction(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		if(fields.getText(1) == NEXT_WAVE)
			obj.attachedData<StoryPart>().waveReaction.cancel();
	});
	return 0;
}

// The names must equal the action texts in the story table, as they are compared exactly.
constexpr StoryAction ACTS[] = {
	{"playAnimation", playAnimation},
	{"playSkill", playSkill},
	{"playSkillWithMoveTo", playSkillWithMoveTo},
	{"skillLearning", skillLearning},
	{"changeBody", changeBody},
	{"createEscapeNPC", createEscapeNPC},
	{"createAssistNPC", createAssistNPC},
	{"setMonsterFightingState", setMonsterFightingState},
	{"addEventReaction", addEventReaction},
	{"removeEventReaction", removeEventReaction},
};
}

StoryActions getStoryFightActions()
{
	// The returned span only points to ACTS, which exists as long as the program runs.
	return ACTS;
}
