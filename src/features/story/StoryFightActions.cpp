/*
 * Carries out the story steps that show fighting or prepare it: animations, skills, new allies,
 * and monsters that fight or watch. An action starts its effect on the actors named in the step's
 * parameters and returns the seconds the step lasts, or WAITS if it ends the step itself later.
 * Marks for the time after the story go into the actor's StoryPart, where StoryMgr finds them.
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
#include "scene/actors/Allies.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "ui/Portraits.h"

namespace {
// Parameters: "(id,animation,sound,wait)"
Seconds playAnimation(Story &story, const StoryStepRow &step)
{
	// The callback overwrites this default, so the last actor who gives a wait decides: waits of 1
	// and then 3 make the step last 3 seconds.
	double seconds = 0.5;
	forEachActor(story, step, "[Story]:actionPlayAnimation can't find obj %d",
				 [&](Obj &obj, const StoryFields &fields) {
					 obj.restartAnimation(fields.getText(1));
					 const int sound = fields.getInteger(2);
					 if(sound)
						 playMonsterSound(sound);
					 seconds = fields.getNumber(3).value_or(seconds);
				 });
	return seconds;
}

// The id of a skill of the hero's career. Story steps number these skills from 1 to 5; other numbers give 0.
int getCareerSkill(int number)
{
	constexpr int SACRED_WEAPON_NUMBER = 5, SACRED_WEAPON_SKILL = 30901;
	// Checked before the formula, because this skill is the same for all careers.
	if(number == SACRED_WEAPON_NUMBER)
		return SACRED_WEAPON_SKILL;
	if(number < 1 || number > SACRED_WEAPON_NUMBER)
		return 0;
	// Number 3 of career 2 gives 30000 + 200 + 3 = 30203.
	return 30000 + 100 * the<RoleController>().get_career() + number;
}

bool playDemoMove(Obj &obj, int skill) // false for a skill that isn't in the tables
{
	const auto *move = the<SkillCfg>().getSkillMoveLevel(skill, 1, 1);
	if(!move)
		return false;
	obj.demoSkillMove(*move);
	return true;
}

// `fields` are "(id,skill,wait)".
void playActorSkill(Obj &obj, const StoryFields &fields, const char *failureMessage)
{
	// Id 0 is the hero, whose skill is a number that depends on the career. For other actors it is
	// the skill's own id: with career 2, "(0,3)" means 30203, but "(7,3)" means skill 3.
	const int id = fields.getInteger(0), skill = fields.getInteger(1);
	const bool isHero = id == 0;
	if(!playDemoMove(obj, isHero ? getCareerSkill(skill) : skill))
		cclog(failureMessage, id);
}

Seconds playSkill(Story &story, const StoryStepRow &step)
{
	// Also logged for an unknown skill.
	constexpr const char *FAILURE_MESSAGE = "[Story]:actionPlaySkill can't find obj %d";
	forEachActor(story, step, FAILURE_MESSAGE,
				 [](Obj &obj, const StoryFields &fields) { playActorSkill(obj, fields, FAILURE_MESSAGE); });
	return readWaitTime(step, 2, 1);
}

// Parameters: "(id,skill,wait,x,y,seconds)"
Seconds playSkillWithMoveTo(Story &story, const StoryStepRow &step)
{
	constexpr const char *FAILURE_MESSAGE = "[Story]:actionPlaySkillAndMoveTo can't find obj %d";
	forEachActor(story, step, FAILURE_MESSAGE, [](Obj &obj, const StoryFields &fields) {
		playActorSkill(obj, fields, FAILURE_MESSAGE);
		// Starts together with the skill. Without a number of seconds, the move gets a duration of
		// 0.
		obj.run(moveTo(fields.getNumber(5).value_or(0), fields.getPoint(3)));
	});
	return readWaitTime(step, 2, 1);
}

// Parameters: "(id,skill,wait)". The skill's icon flies into the actor first.
Seconds skillLearning(Story &story, const StoryStepRow &step)
{
	constexpr int LIGHT_EFFECT = 36;
	const StoryFields fields(step.params.empty() ? std::string() : step.params[0]);
	Obj *obj = story.findActor(fields.getInteger(0));
	const auto icon = getSkillIcon(getCareerSkill(fields.getInteger(1)));
	// Without the actor or the icon nothing can fly, so the skill is played at once. playSkill()
	// also logs a missing actor.
	if(!obj || !icon)
		return playSkill(story, step);

	auto &flyingIcon = obj->addNew<Node>();
	// The fadeOut below runs on this node, so the icon and the light need its opacity to fade with
	// it.
	flyingIcon.passOpacityToChildren(true);
	flyingIcon.setPosition(300, 300);
	flyingIcon.add(SceneEffect::create(LIGHT_EFFECT, {.removes = false}));
	flyingIcon.add(icon);
	// Takes 1 + 2 + 1 = 4 seconds, as shrinking and fading run side by side. The wait(4) below has
	// to change together with these times, or the skill no longer starts when the icon is gone.
	flyingIcon.run(sequence(wait(1), curveTo(2, {50, 400}, {25, 200}, {0, 130}), parallel(scaleTo(1, 0), fadeOut(1)),
							removeSelf()));

	// `step` is captured by reference and read 4 seconds later, so the row has to live at least
	// that long.
	const auto playLearntSkill = [&story, &step] {
		story.endStepAfter(*playSkill(story, step)); // playSkill never returns WAITS
	};
	story.getTimerNode().run(sequence(wait(4), call(playLearntSkill)));
	return WAITS;
}

// Parameters: "monster;seconds"
Seconds changeBody(Story &story, const StoryStepRow &step)
{
	const StoryFields fields(step.params);
	MainRole *hero = the<Game>().getMainRole();
	if(hero && story.isHeroActing) {
		hero->changeBody(fields.getInteger(0), fields.getNumber(1).value_or(0));
		hero->mIgnoreJs = false;
	}
	return 0.5;
}

// ---------------------------------------------------------------- allies and monsters

// Parameters: "(id,monster,x,y)". Each of these new actors follows the hero from now on.
Seconds createEscapeNPC(Story &, const StoryStepRow &step)
{
	constexpr bool JOINS = true;
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		::createEscapeNPC(fields.getPoint(2), fields.getInteger(1), ObjId(fields.getInteger(0)), JOINS);
	}
	return 0.5;
}

Seconds createAssistNPC(Story &, const StoryStepRow &step)
{
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		const AssistWay way{.id = ObjId(fields.getInteger(0)), .joins = true};
		const auto general = ::createAssistNPC(fields.getPoint(2), fields.getInteger(1), way);
		// Without this mark, removeStoryActors() would remove the ally, as it spares only monsters
		// and NPCs by their type.
		if(general)
			general->attachedData<StoryPart>().keepAfterStory = true;
	}
	return 0.5;
}

// Parameters: "(id,state,animation)". In state 0 the monster fights. In any other state, it watches from the background
// with this idle animation.
Seconds setMonsterFightingState(Story &, const StoryStepRow &step)
{
	constexpr double BACKGROUND_DEPTH = -500;
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		const auto monster = dynamic_cast<Monster *>(the<Scene>().findObj(ObjId(fields.getInteger(0))));
		if(!monster)
			continue;

		monster->isFighting = fields.getInteger(1) == 0;
		if(monster->isFighting) {
			monster->ownIdleMovement.clear();
			monster->attachedData<StoryPart>().startAIAfterStory = true;
			// assignAreas() fills in only empty areas. After this reset, the monster can get the
			// area in which the battle goes on after a story between fights.
			monster->actArea.reset();
			continue;
		}

		// Without a name the monster keeps its idle animation. A name that it has no animation for
		// clears it.
		const std::string idleMovement = fields.getText(2);
		if(!idleMovement.empty())
			monster->ownIdleMovement = monster->checkAnimation(idleMovement) ? idleMovement : "";
		monster->setDepth(BACKGROUND_DEPTH);
		monster->interruptAndStand();
	}
	return 0;
}

constexpr const char *NEXT_WAVE_EVENT = "mon_next_wave";

// Parameters: "(id,event,skill)". The actor shows the skill whenever the event happens.
Seconds addEventReaction(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		if(fields.getText(1) != NEXT_WAVE_EVENT)
			return;
		// This id isn't translated by getCareerSkill(), so even the hero needs a full id such as
		// 30203 here.
		const int skill = fields.getInteger(2);
		obj.attachedData<StoryPart>().waveReaction =
			the<Event>().Register(ON_NEXT_MONSTER_WAVE, [&obj, skill] { playDemoMove(obj, skill); });
	});
	return 0;
}

Seconds removeEventReaction(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		if(fields.getText(1) == NEXT_WAVE_EVENT)
			obj.attachedData<StoryPart>().waveReaction.cancel();
	});
	return 0;
}

// An action can be reached from outside only through its entry here.
constexpr StoryAction FIGHT_ACTIONS[] = {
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
	return FIGHT_ACTIONS;
}
