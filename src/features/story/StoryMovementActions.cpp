/*
 * Carries out the story steps that bring actors into the scene, take them out and move them.
 * Simple movements last a fixed time. Jumps instead end the step through the story's callback when
 * the actors are done, and the seconds they return are just an upper limit. `isHeroActing` is
 * switched on by addMainRole and mainRoleWalkTo and off by removeMainRole, and StoryMgr reads it
 * at the end of the story.
 */
#include "battle/fighter/Act.h"
#include "engine/Action.h"
#include "features/role/RoleController.h"
#include "features/story/StoryActionKit.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Mount.h"

namespace {
constexpr double LEAP_HEIGHT = 300;
constexpr bool MAY_LEAVE_AREA = true; // for Obj::walkTo
// Timeout in seconds, in case an actor doesn't land or a mount doesn't load.
constexpr double TIMEOUT_SECONDS = 5;

// Parameters: "(id,type,resource,monster,x,y,orient,animation)". The type is an ObjType. Monsters are created from
// `monster`, all other actors from `resource`.
Seconds addMonster(Story &story, const StoryStepRow &step)
{
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		const int id = fields.getInteger(0);
		// The actor already exists at this point. This step gives it its id, place and direction,
		// and then lets it join the scene.
		const auto obj = story.findPreparedActor(id);
		if(!obj) {
			cclog("[Story]:can't create monster %d", id);
			continue;
		}

		playFlashEffect(fields.getPoint(4));
		obj->setInstID(ObjId(id));
		obj->mTpltID = fields.getInteger(3);
		obj->setPosition(fields.getPoint(4));
		obj->setOrient(ObjOrientation::Value(fields.getInteger(6)));
		the<Scene>().objJoinScene(obj);

		if(obj->getType() == ObjType::eRole)
			obj->attr.hp = 1;
		if(obj->getType() == ObjType::eNPC)
			obj->mSpeed = 500;
		constexpr bool FORCE = true;
		obj->stand(fields.getText(7), FORCE);
	}
	return 1;
}

Seconds removeMonster(Story &, const StoryStepRow &step)
{
	// Here each parameter is an id and not a tuple, so one StoryFields holds the whole list:
	// "12;13" removes actors 12 and 13. An unknown id is logged, and the others are still removed.
	const StoryFields ids(step.params);
	for(size_t i = 0; i < step.params.size(); i++) {
		const int id = ids.getInteger(i);
		Obj *obj = the<Scene>().findObj(ObjId(id));
		if(!obj) {
			cclog("[Story]:can't find obj %d, in scene %d when perform action remove monster", id,
				  the<Game>().getSceneID());
			continue;
		}
		playFlashEffect(obj->position());
		obj->stand();
		obj->removeSelf();
	}
	return 0;
}

// Parameters: "orient;x;y"
Seconds addMainRole(Story &story, const StoryStepRow &step)
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero) {
		ccwarn("actionAddMainRole: no main role");
		return 0;
	}

	const StoryFields fields(step.params);
	// Lets changeBody and removeMainRole act on the hero, and makes endStoryMode() store his last
	// position.
	story.isHeroActing = true;
	playFlashEffect(fields.getPoint(1));
	// A hero without health gets the value kept by the RoleController. Otherwise his current
	// health stays.
	if(hero->attr.hp <= 0)
		hero->attr.hp = the<RoleController>().get_hp();

	hero->setOrient(ObjOrientation::Value(fields.getInteger(0)));
	hero->setPosition(fields.getPoint(1));
	hero->setName(the<RoleController>().get_name(), Color::GOLDEN);
	dress(*hero, getHeroEquipment());

	// Between fights the hero is still in the scene and must not join it a second time.
	if(!hero->scene())
		the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(hero->shared_from_this()));
	hero->interruptAndStand();
	return 1;
}

Seconds removeMainRole(Story &story, const StoryStepRow &)
{
	MainRole *hero = the<Game>().getMainRole();
	// Does nothing if the hero takes no part in the story, even if he is in the scene.
	if(!hero || !story.isHeroActing)
		return 0;
	story.isHeroActing = false;
	playFlashEffect(hero->position());
	if(hero->scene())
		the<Scene>().objLeaveScene(*hero);
	return 0;
}

// ---------------------------------------------------------------- movement

// Parameters: "(id,x,y,wait)"
Seconds walkTo(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, "[Story]:can't find obj %d, in scene %d when perform action walkTo",
				 [](Obj &obj, const StoryFields &fields) { obj.walkTo(fields.getPoint(1), {}, MAY_LEAVE_AREA); });
	// The time ends the step, not the arrival, so the wait has to be long enough for the way.
	return readWaitTime(step, 3, 2);
}

// Parameters: "x;y;wait"
Seconds mainRoleWalkTo(Story &story, const StoryStepRow &step)
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero) {
		ccwarn("actionMainRoleWalkTo: no main role");
		return 0;
	}
	const StoryFields fields(step.params);
	// The hero takes part from here on, even without an addMainRole step before. This step doesn't
	// put him into the scene, though.
	story.isHeroActing = true;
	hero->walkTo(fields.getPoint(0), {}, MAY_LEAVE_AREA);
	return fields.getNumber(2).value_or(2);
}

// Parameters: "(id,direction)". Without a direction, the actor turns to the other side.
Seconds turnAround(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		constexpr int LEFT = 1;
		const auto direction = fields.getNumber(1);
		// Direction 1 is left and any other number is right. A missing direction, or one that
		// isn't a number, turns an actor who faces left to the right and the other way round.
		const bool turnsLeft = direction ? *direction == LEFT : !obj.isFaceLeft();
		if(turnsLeft)
			obj.turnLeft();
		else
			obj.turnRight();
	});
	return 0.5;
}

// Reads the target from "id;x;y". Empty if a coordinate is missing.
std::optional<Vec2> readTarget(const StoryFields &fields)
{
	// getPoint() would turn a missing coordinate into 0, which is a valid place. So "7;500" gives
	// no target instead of (500,0).
	if(!fields.getNumber(1) || !fields.getNumber(2))
		return {};
	return fields.getPoint(1);
}

Seconds startJump(Story &story, Obj &obj, std::optional<Vec2> target)
{
	// The step ends however the jump ends, because the callback ignores the kind of ending.
	obj.jump(LEAP_HEIGHT, target, [endStep = story.getStepEndCallback()](Ended) { endStep(); });
	return TIMEOUT_SECONDS;
}

// Parameters: "id;x;y", also for the next three actions
Seconds jump(Story &story, const StoryStepRow &step)
{
	Obj *obj = findStepActor(story, step, "[Story]:action jump can't find obj %d");
	return obj ? startJump(story, *obj, readTarget(StoryFields(step.params))) : 0;
}

Seconds jumpOffMount(Story &story, const StoryStepRow &step)
{
	Obj *obj = findStepActor(story, step, "[Story]:action jumpOffMount can't find obj %d");
	// offMount() is called within the test, so the actor is already off the mount when the jump
	// starts. If it fails, there is no jump and the step takes no time.
	if(!obj || !obj->riding.offMount())
		return 0;
	return startJump(story, *obj, readTarget(StoryFields(step.params)));
}

Seconds specialOffMount(Story &story, const StoryStepRow &step)
{
	constexpr int LANDING_SOUND = 110;
	constexpr double JUMP_SECONDS = 1.8, REST_SECONDS = 0.4;
	Obj *obj = findStepActor(story, step, "[Story]:action SpecialOffMount can't find obj %d");
	if(!obj || !obj->riding.offMount())
		return 0;

	obj->runAnimation("jumpUp");
	// Without a target, the actor lands where he is now.
	const Vec2 target = readTarget(StoryFields(step.params)).value_or(obj->position());
	const auto standUp = [obj, endStep = story.getStepEndCallback()] {
		obj->interruptAndStand();
		endStep();
	};
	// The step ends after 1.8 + 0.4 = 2.2 seconds, when standUp calls `endStep`. That is why this
	// action returns WAITS.
	obj->run(sequence(moveTo(JUMP_SECONDS, target), call([] { playMonsterSound(LANDING_SOUND); }), wait(REST_SECONDS),
					  call(standUp)));
	return WAITS;
}

// During the whole fall, the actor's shadow is drawn at the height of the landing place.
Seconds jumpDown(Story &story, const StoryStepRow &step)
{
	constexpr double FALL_SECONDS = 2, REST_SECONDS = 0.5;
	Obj *obj = findStepActor(story, step, "[Story]:Can't find obj when actionJumpDown %d");
	if(!obj)
		return 0;

	// Unlike in the other jumps, a missing coordinate counts as 0 here.
	const Vec2 start = obj->position(), target = StoryFields(step.params).getPoint(1);
	// An actor at y = 500 with a target at y = 200 is put at 200 and floats 300 above it, so he
	// still appears at 500. The fall then brings the 300 down to 0.
	const float height = start.y - target.y;
	obj->setPosition({start.x, target.y});
	obj->setCurrentFloatingHeight(height);
	obj->nameNode().setVisible(false); // The name would stand alone at the landing place.
	obj->runAnimation("jumpDown");

	// Both parts need the same easing and duration, or the sideways movement and the fall would
	// drift apart.
	auto move = ease(Ease::exponentialIn, moveTo(FALL_SECONDS, target));
	auto fall = ease(Ease::exponentialIn, animateValue(FALL_SECONDS, height, 0, [obj](float currentHeight) {
						 obj->setCurrentFloatingHeight(currentHeight);
					 }));
	const auto onLanded = [obj] {
		obj->nameNode().setVisible(true);
		obj->interruptAndStand();
	};
	obj->run(sequence(parallel(std::move(move), std::move(fall)), call(onLanded)));

	constexpr double STEP_SECONDS = FALL_SECONDS + REST_SECONDS;
	// Gives up the fixed camera position when the step ends, after 2 + 0.5 = 2.5 seconds.
	story.getTimerNode().run(sequence(wait(STEP_SECONDS), call([&story] { story.fixedCamera.reset(); })));
	return STEP_SECONDS;
}

// Parameters: "(rider,mount)"
Seconds jumpOnMount(Story &story, const StoryStepRow &step)
{
	// Ids and not pointers, because a rider may leave the scene before the check below runs.
	std::vector<ObjId> riders;
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		Obj *rider = story.findActor(fields.getInteger(0));
		// The cast gives null both for an unknown id and for an actor that isn't a mount, so one
		// test covers both.
		const auto mount = dynamic_cast<Mount *>(story.findActor(fields.getInteger(1)));
		if(!rider || !mount) {
			cclog("[Story]:actionJumpOnMount can't find obj %d or mount %d", fields.getInteger(0),
				  fields.getInteger(1));
			continue;
		}

		riders.push_back(rider->getInstID());
		// The shared pointer keeps the mount alive until the rider lands. After the ending `gone`,
		// the rider must not be used any more.
		rider->jump(LEAP_HEIGHT, mount->position(), [rider, mount = mount->shared_from_this()](Ended ending) {
			if(ending != Ended::gone)
				rider->riding.onMount(std::static_pointer_cast<Mount>(mount));
		});
	}

	// `riders` is copied, because the check goes on after this function has returned. A rider who
	// is no longer in the scene counts as seated, so he can't hold up the others. With no riders
	// at all, the check succeeds at once.
	const auto areAllSeated = [riders] {
		return std::all_of(riders.begin(), riders.end(), [](ObjId id) {
			const Obj *rider = the<Scene>().findObj(id);
			return !rider || rider->riding.mount();
		});
	};
	story.getTimerNode().run(sequence(waitUntil(areAllSeated), call(story.getStepEndCallback())));
	return TIMEOUT_SECONDS;
}

// An action can be used in a story only if its name is listed here.
constexpr StoryAction MOVEMENT_ACTIONS[] = {
	{"addMonster", addMonster},
	{"removeMonster", removeMonster},
	{"addMainRole", addMainRole},
	{"removeMainRole", removeMainRole},
	{"walkTo", walkTo},
	{"mainRoleWalkTo", mainRoleWalkTo},
	{"turnAround", turnAround},
	{"jump", jump},
	{"jumpDown", jumpDown},
	{"jumpOnMount", jumpOnMount},
	{"jumpOffMount", jumpOffMount},
	{"specialOffMount", specialOffMount},
};
}

StoryActions getStoryMovementActions()
{
	return MOVEMENT_ACTIONS;
}
