/*
 * Carries out the story steps that bring actors in, take them away and move them. An action reads
 * its parameters from the step's row, looks up the actors it names, starts their movement and
 * returns how many seconds the step lasts. Steps whose end depends on an actor return a timeout or
 * WAITS instead, and report their end through the callback from Story::getStepEndCallback().
 * Actors that can't be found are skipped, so that a faulty row doesn't stop the story. The table
 * at the end links the actions to their names.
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
// Timeout in seconds, in case an actor doesn't land or a mount doesn't load.
constexpr double TIMEOUT_SECONDS = 5;

// Parameters: "(id,type,resource,monster,x,y,orient,animation)". The type is an ObjType. Monsters are created from
// `monster`, all other actors from `resource`.
Seconds addMonster(Story &story, const StoryStepRow &step)
{
	// One parameter describes one actor. Fields count from 0, so getPoint(4) reads x and y from
	// fields 4 and 5, and the animation is field 7.
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		const int id = fields.getInteger(0);
		const auto obj = story.findPreparedActor(id);
		// The actor must have been prepared under this id earlier. If it wasn't, only this one is
		// left out and the others still appear.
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
		obj->stand(fields.getText(7), true);
	}
	// The step takes a second even if no actor could be added.
	return 1;
}

Seconds removeMonster(Story &, const StoryStepRow &step)
{
	// Each parameter is a single id here, so one StoryFields over all parameters serves as the
	// list of ids.
	const StoryFields ids(step.params);
	for(size_t i = 0; i < step.params.size(); i++)
		if(Obj *obj = the<Scene>().findObj(ObjId(ids.getInteger(i)))) {
			playFlashEffect(obj->position());
			obj->stand();
			obj->removeSelf();
		} else
			cclog("[Story]:can't find obj %d, in scene %d when perform action remove monster", ids.getInteger(i),
				  the<Game>().getSceneID());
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
	// Marks the hero as part of the story; removeMainRole() takes him away only if this is set.
	story.isHeroActing = true;
	playFlashEffect(fields.getPoint(1));
	// A hero without hit points gets the value that the RoleController knows; otherwise his
	// current value stays.
	if(hero->attr.hp <= 0)
		hero->attr.hp = the<RoleController>().get_hp();
	hero->setOrient(ObjOrientation::Value(fields.getInteger(0)));
	hero->setPosition(fields.getPoint(1));
	hero->setName(the<RoleController>().get_name(), Color::GOLDEN);
	dress(*hero, getHeroEquipment());
	// The hero may already stand in the scene, for example after an earlier step, and must not
	// join it twice.
	if(!hero->scene())
		the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(hero->shared_from_this()));
	hero->interruptAndStand();
	return 1;
}

// Undoes addMainRole(). The exchange clears the mark while reading it, so a second call does
// nothing, and a hero whom no story step has claimed stays in the scene.
Seconds removeMainRole(Story &story, const StoryStepRow &)
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero || !std::exchange(story.isHeroActing, false))
		return 0;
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
				 [](Obj &obj, const StoryFields &fields) { obj.walkTo(fields.getPoint(1), {}, true); });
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
	// Walking also claims the hero for the story, so a later removeMainRole() takes him away even
	// without addMainRole().
	story.isHeroActing = true;
	hero->walkTo(fields.getPoint(0), {}, true);
	// The length comes from the parameter, or is 2 seconds without one. It doesn't depend on the
	// distance.
	return fields.getNumber(2).value_or(2);
}

// Parameters: "(id,direction)"
Seconds turnAround(Story &story, const StoryStepRow &step)
{
	forEachActor(story, step, nullptr, [](Obj &obj, const StoryFields &fields) {
		const auto to = fields.getNumber(1);
		// Direction 1 means left and other numbers mean right. Without a direction the actor turns
		// round: one who faces left turns right, and the reverse.
		if(to ? *to == 1 : !obj.isFaceLeft())
			obj.turnLeft();
		else
			obj.turnRight();
	});
	return 0.5;
}

// Reads the target from "id;x;y". Empty if a coordinate is missing.
std::optional<Vec2> readGoal(const StoryFields &fields)
{
	// Tests whether the numbers are present, not their values, so a coordinate of 0 is a valid
	// goal.
	return fields.getNumber(1) && fields.getNumber(2) ? std::optional(fields.getPoint(1)) : std::nullopt;
}

// The landing normally ends the step, whatever way the jump ended, since the callback ignores its
// argument. The returned timeout is the upper limit.
Seconds startJump(Story &story, Obj &obj, std::optional<Vec2> to)
{
	obj.jump(LEAP_HEIGHT, to, [done = story.getStepEndCallback()](Ended) { done(); });
	return TIMEOUT_SECONDS;
}

// Parameters: "id;x;y", also for the next three actions
Seconds jump(Story &story, const StoryStepRow &step)
{
	Obj *obj = findStepActor(story, step, "[Story]:action jump can't find obj %d");
	return obj ? startJump(story, *obj, readGoal(StoryFields(step.params))) : 0;
}

Seconds jumpOffMount(Story &story, const StoryStepRow &step)
{
	constexpr const char *COMPLAINT = "[Story]:action jumpOffMount can't find obj %d";
	Obj *obj = findStepActor(story, step, COMPLAINT);
	// If offMount() fails, there is nothing to jump from, so the step takes no time.
	if(!obj || !obj->riding.offMount())
		return 0;
	return startJump(story, *obj, readGoal(StoryFields(step.params)));
}

// Moves the actor without Obj::jump(): it glides for 1.8 seconds, lands with a sound, rests for
// 0.4 seconds and then stands. The step thus ends through done() after 2.2 seconds.
Seconds specialOffMount(Story &story, const StoryStepRow &step)
{
	constexpr int LANDING = 110;
	Obj *obj = findStepActor(story, step, "[Story]:action SpecialOffMount can't find obj %d");
	if(!obj || !obj->riding.offMount())
		return 0;
	obj->runAnimation("jumpUp");
	// Without a goal the actor stays at its place and only plays the animation.
	const Vec2 to = readGoal(StoryFields(step.params)).value_or(obj->position());
	obj->run(sequence(moveTo(1.8, to), call([] { playMonsterSound(LANDING); }), wait(0.4),
					  call([obj, done = story.getStepEndCallback()] {
						  obj->interruptAndStand();
						  done();
					  })));
	return WAITS;
}

// During the whole fall, the actor's shadow is drawn at the height of the landing place.
Seconds jumpDown(Story &story, const StoryStepRow &step)
{
	constexpr double FALLS = 2, RESTS = 0.5;
	Obj *obj = findStepActor(story, step, "[Story]:Can't find obj when actionJumpDown %d");
	if(!obj)
		return 0;
	// The start must be read before setPosition() below overwrites it.
	const Vec2 from = obj->position(), to = StoryFields(step.params).getPoint(1);
	auto fall = animateValue(FALLS, from.y - to.y, 0, [obj](float height) { obj->setCurrentFloatingHeight(height); });
	// Puts the actor at the landing height at once and makes up the difference by floating. From y
	// 500 to y 200, it stands at 200 and floats 300 high, so it still appears at 500. moveTo()
	// then changes only x, while the floating height sinks from 300 to 0 with the same easing.
	obj->setPosition({from.x, to.y});
	obj->setCurrentFloatingHeight(from.y - to.y);
	obj->nameNode().setVisible(false); // The name would stand alone at the landing place.
	obj->runAnimation("jumpDown");
	obj->run(sequence(
		parallel(ease(Ease::exponentialIn, moveTo(FALLS, to)), ease(Ease::exponentialIn, std::move(fall))), call([obj] {
			obj->nameNode().setVisible(true);
			obj->interruptAndStand();
		})));
	// Releases the camera when the step ends, after 2 + 0.5 seconds. This runs on the story's
	// timer node, apart from the actor's own actions.
	story.getTimerNode().run(sequence(wait(FALLS + RESTS), call([&story] { story.fixedCamera.reset(); })));
	return FALLS + RESTS;
}

// Parameters: "(rider,mount)"
Seconds jumpOnMount(Story &story, const StoryStepRow &step)
{
	std::vector<ObjId> riders;
	for(const std::string &param : step.params) {
		const StoryFields fields(param);
		Obj *rider = story.findActor(fields.getInteger(0));
		// An actor that isn't a Mount gives null here and counts as missing.
		const auto mount = dynamic_cast<Mount *>(story.findActor(fields.getInteger(1)));
		if(!rider || !mount) {
			cclog("[Story]:actionJumpOnMount can't find obj %d or mount %d", fields.getInteger(0),
				  fields.getInteger(1));
			continue;
		}
		// Ids are kept instead of pointers, because a rider may leave the scene while the step
		// waits.
		riders.push_back(rider->getInstID());
		// The shared pointer keeps the mount alive until the landing. If the jump ended because
		// the rider is gone, the rider must not be touched.
		rider->jump(LEAP_HEIGHT, mount->position(), [rider, mount = mount->shared_from_this()](Ended how) {
			if(how != Ended::gone)
				rider->riding.onMount(std::static_pointer_cast<Mount>(mount));
		});
	}
	// A rider who has left the scene counts as seated, or the wait would go on for him. With no
	// riders at all, the condition holds at once.
	const auto seated = [riders] {
		return std::all_of(riders.begin(), riders.end(), [](ObjId id) {
			const Obj *rider = the<Scene>().findObj(id);
			return !rider || rider->riding.mount();
		});
	};
	story.getTimerNode().run(sequence(waitUntil(seated), call(story.getStepEndCallback())));
	return TIMEOUT_SECONDS;
}

constexpr StoryAction WAYS[] = {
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
	return WAYS;
}
