#include "battle/fighter/RemoteWalk.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillAct.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "core/GameClock.h"
#include "scene/Scene.h"

namespace {
bool isFar(Vec2 off)
{
	const auto &limits = the<Registry>();
	return std::abs(off.x) > limits.remoteWalkThresholdX || std::abs(off.y) > limits.remoteWalkThresholdY;
}

// What he did before he heard that he flies is void: he flies on his own screen, too.
bool comesTooLate(const Obj &obj)
{
	const auto *flight = obj.actsAs<FloatFly>();
	return flight && flight->justThrown();
}

// He falls on his own screen, too, but doesn't know it yet: what he has just begun is void.
bool isJustStruck(const Obj &obj)
{
	const auto *fall = obj.actsAs<Collapse>();
	return fall && fall->justStruck();
}

// In such a move nobody strikes him down, there either.
bool keepsHisFeet(const SkillMoveLevelRow &move)
{
	return std::ranges::any_of(the<SkillCfg>().getEffects(move),
							   [](auto &effect) { return effect.actType == SkillEffectType::aSuperBody; });
}

struct ToldWalk {
	Vec2 from, velocity; // none: he stands there
	double since = the<GameClock>().timeSinceAppStart();
};

struct Orders { // an extra of who follows them
	int count = 0;
	std::optional<ToldWalk> walk; // if that is the last one
};

int take(Obj &obj, std::optional<ToldWalk> walk = {})
{
	auto &orders = obj.extra<Orders>();
	orders.walk = walk;
	return ++orders.count;
}

// The same blow has met him there on his own screen. While he flinches or falls he gets there, wherever it drives him.
void strikeAt(Obj &obj, Vec2 there)
{
	constexpr double SOON = 0.15; // seconds
	auto *struck = obj.actsAs<Struck>();
	if(!struck)
		return;
	Slide &push = struck->push;
	const double left = push.to ? obj.position().distance(*push.to) / push.speed : 0;
	const Vec2 to = push.to.value_or(obj.position()) + there - *struck->at;
	push.head(to, obj.position().distance(to) / std::max(SOON, left));
	struck->at = there;
}

bool isHeldUp(const Obj &obj)
{
	const auto state = obj.getState();
	return state == ObjState::eHITTED || state == ObjState::eCOLLAPSE || state == ObjState::eLAY ||
		   state == ObjState::eRECOVER;
}

// Where he is by now, if nothing holds him up. Monsters go anywhere, players no farther than their area.
Vec2 placeOn(const ToldWalk &walk, const Obj &obj)
{
	const Vec2 at = walk.from + walk.velocity * (the<GameClock>().timeSinceAppStart() - walk.since);
	const bool bound = walk.velocity != Vec2{} && obj.getType() != ObjType::eMonster && obj.scene();
	const Area *area = bound ? obj.scene()->areas.at(obj.position()) : nullptr;
	if(!area)
		return at;
	const Rect &in = area->bounds;
	return {std::clamp(at.x, in.x, in.right()), std::clamp(at.y, in.y, in.top())};
}

// Whoever steers him would have told that a blow holds him up. If only this side has seen one, he follows himself. Who
// is made to do something else, or to stand, has been called off.
void catchUp(Obj &obj, const ToldWalk &walk, int order, Ended how)
{
	if(how == Ended::gone || order != obj.extra<Orders>().count || obj.attr.hp <= 0)
		return;
	Act *const act = obj.actsAs<Act>();
	if(act && isHeldUp(obj))
		act->ended = [=, &obj](Ended how) { catchUp(obj, walk, order, how); };
	else if(how == Ended::done && obj.getState() == ObjState::eIDLE)
		startRemoteWalk(obj, placeOn(walk, obj), walk.velocity);
}

// Where he stands on his own screen, while he is still on his way there on this one.
std::optional<Vec2> placeToBe(Obj &obj)
{
	if(const auto *walk = obj.actsAs<Walk>())
		return walk->goal().value_or(obj.position() + walk->rest().fix);
	const auto &walk = obj.extra<Orders>().walk;
	if(!walk)
		return {};
	// Who stands there once his move is over is there by now. Whom a blow has driven away since no longer is.
	const bool stands = walk->velocity == Vec2{};
	return (stands ? bool(obj.actsAs<SkillAct>()) : isHeldUp(obj)) ? std::optional(placeOn(*walk, obj)) : std::nullopt;
}

// Breaks off what a living fighter does, to obey an order from there; not somebody who jumps or has yet to arrive.
void yield(Obj &obj)
{
	if(obj.attr.hp <= 0 || obj.isPending() || obj.getState() == ObjState::eJUMP)
		return;
	obj.recoverNow(); // else what protects him now would not be known here
	obj.clearState();
	obj.setCurrentFloatingHeight(0);
}
}

void turnTo(Obj &obj, int dir)
{
	if(dir == 0)
		obj.turnLeft();
	else if(dir == 1)
		obj.turnRight();
}

void forgetRemoteWalk(Obj &obj)
{
	take(obj);
	if(obj.getState() == ObjState::eWALK)
		obj.stand();
}

void startRemoteSkillAttack(Obj &obj, int dir, int skillId, int level, int step)
{
	if(comesTooLate(obj))
		return;
	const auto from = placeToBe(obj);
	take(obj);
	const auto *move = the<SkillCfg>().getSkillMoveLevel(skillId, level, step);
	if(isJustStruck(obj) && !(move && keepsHisFeet(*move)))
		return;
	turnTo(obj, dir);
	if(!move || obj.attr.hp <= 0 || obj.isPending() || obj.getState() == ObjState::eJUMP)
		return;
	yield(obj);
	if(from)
		obj.setPosition(*from);
	const auto next = std::make_shared<SkillMove>(*move);
	next->ordered = true;
	obj.launchSkillMove(next);
}

void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity)
{
	constexpr float NEAR = 20;
	constexpr double ASKS_AGAIN = 0.1; // seconds
	if(comesTooLate(obj))
		return;
	if(auto *skill = obj.actsAs<SkillAct>(); skill && obj.skillMove->row.moveLaunch && !obj.extra<Orders>().walk) {
		const Vec2 to = from + velocity; // he turns his move, and walks only when he has stood
		return skill->way.head(to, to.distance(obj.position()));
	}
	if(velocity == Vec2{}) { // he is held up there; here he may be, too
		take(obj);
		if(obj.actsAs<Walk>())
			stopRemoteWalk(obj, from);
		return strikeAt(obj, from);
	}
	const ToldWalk walk{from, velocity};
	const int order = take(obj, walk);
	if(isJustStruck(obj)) // who falls soon tells that he is held up; who has kept his feet there doesn't
		return obj.later(ASKS_AGAIN, [=, &obj] {
			if(order == obj.extra<Orders>().count)
				startRemoteWalk(obj, placeOn(walk, obj), velocity);
		});
	if(obj.mSpeed == 0)
		obj.mSpeed = velocity.length();
	Vec2 off = from - obj.position();
	if(isFar(off))
		obj.setPosition(from);
	if(isFar(off) || (std::abs(off.x) <= NEAR && std::abs(off.y) <= NEAR))
		off = {};
	const bool monster = obj.getType() == ObjType::eMonster;
	yield(obj);
	obj.startWalk({.velocity = velocity, .anywhere = monster, .told = true, .fix = off}, [=, &obj](Ended how) {
		if(how == Ended::broken)
			catchUp(obj, walk, order, how);
	});
}

void stopRemoteWalk(Obj &obj, Vec2 at)
{
	if(comesTooLate(obj))
		return;
	take(obj, ToldWalk{at});
	if(isJustStruck(obj))
		return;
	// Whoever told of it stood when his move was over. Here its last blow may still be due.
	if(auto *skill = obj.actsAs<SkillAct>()) {
		skill->ended = [&obj, at](Ended how) {
			if(how == Ended::done)
				stopRemoteWalk(obj, at);
		};
		return;
	}
	yield(obj);
	if(!isFar(at - obj.position()) && obj.getCurSpeed() > 0) { // some don't walk before they fight
		const bool left = obj.isGraphFaceLeft();
		const auto stopped = [&obj, at](Ended how) {
			if(how == Ended::broken)
				strikeAt(obj, at);
		};
		obj.walkTo(at, stopped, true); // also where the fight is over here, or has yet to come
		turnTo(obj, !left); // also when he had gone too far and steps back
		return;
	}
	obj.stand();
	obj.setPosition(at);
}
