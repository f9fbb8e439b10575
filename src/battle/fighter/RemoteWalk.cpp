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

// Whether the fighter was thrown up a moment ago. His own client doesn't know it yet, so what it reports now is
// outdated.
bool comesTooLate(const Obj &obj)
{
	const auto *flight = obj.actsAs<FloatFly>();
	return flight && flight->justThrown();
}

// Whether the fighter was knocked down a moment ago. His own client doesn't know it yet, so what it reports now is
// outdated.
bool isJustStruck(const Obj &obj)
{
	const auto *fall = obj.actsAs<Collapse>();
	return fall && fall->justStruck();
}

// Whether the move gives the fighter a super body. If so, his own client hasn't knocked him down either.
bool keepsHisFeet(const SkillMoveLevelRow &move)
{
	return std::ranges::any_of(the<SkillCfg>().getEffects(move),
							   [](auto &effect) { return effect.actType == SkillEffectType::aSuperBody; });
}

struct ToldWalk {
	Vec2 from, velocity; // zero velocity: the fighter stands at `from`
	double since = the<GameClock>().timeSinceAppStart();
};

struct Orders { // an extra of fighters that are controlled remotely
	int count = 0;
	std::optional<ToldWalk> walk; // set if the last order was a walk or a stop
};

int take(Obj &obj, std::optional<ToldWalk> walk = {})
{
	auto &orders = obj.attachedData<Orders>();
	orders.walk = walk;
	return ++orders.count;
}

// On his own client, the same blow hit the fighter at `there`. While he flinches or falls, shift his push by the
// difference, so that he ends at the same place.
void strikeAt(Obj &obj, Vec2 there)
{
	constexpr double SOON = 0.15; // minimum duration of the shifted push in seconds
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

// The place that a reported walk has reached by now. Monsters may go anywhere, players stay within their area.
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

// Resumes a reported walk that a blow has interrupted on this client. If the blow had also interrupted it on the client
// that controls the fighter, that client would have reported it. Any other act, or a newer order, cancels the walk.
void catchUp(Obj &obj, const ToldWalk &walk, int order, Ended how)
{
	if(how == Ended::gone || order != obj.attachedData<Orders>().count || obj.attr.hp <= 0)
		return;
	Act *const act = obj.actsAs<Act>();
	if(act && isHeldUp(obj))
		act->ended = [=, &obj](Ended how) { catchUp(obj, walk, order, how); };
	else if(how == Ended::done && obj.getState() == ObjState::eIDLE)
		startRemoteWalk(obj, placeOn(walk, obj), walk.velocity);
}

// The fighter's position on his own client, if he hasn't reached it on this client yet.
std::optional<Vec2> placeToBe(Obj &obj)
{
	if(const auto *walk = obj.actsAs<Walk>())
		return walk->goal().value_or(obj.position() + walk->rest().fix);
	const auto &walk = obj.attachedData<Orders>().walk;
	if(!walk)
		return {};
	// A reported stop is pending while the skill before it still plays on this client. A reported walk is pending while
	// the fighter is recovering from a blow.
	const bool stands = walk->velocity == Vec2{};
	return (stands ? bool(obj.actsAs<SkillAct>()) : isHeldUp(obj)) ? std::optional(placeOn(*walk, obj)) : std::nullopt;
}

// Breaks off the current act for a reported one, unless the fighter is dead, jumping or not yet in the fight.
void yield(Obj &obj)
{
	if(obj.attr.hp <= 0 || obj.isPending() || obj.getState() == ObjState::eJUMP)
		return;
	obj.recoverNow(); // finishes getting up, which also starts the protection that follows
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
	constexpr double ASKS_AGAIN = 0.1; // seconds until the walk starts if no report arrives
	if(comesTooLate(obj))
		return;
	if(auto *skill = obj.actsAs<SkillAct>();
	   skill && obj.skillMove->row.moveLaunch && !obj.attachedData<Orders>().walk) {
		// This walk steers the current skill. A walk after the skill would be preceded by a reported stop.
		const Vec2 to = from + velocity;
		return skill->way.head(to, to.distance(obj.position()));
	}
	if(velocity == Vec2{}) { // a blow stopped the fighter on his own client, and maybe here
		take(obj);
		if(obj.actsAs<Walk>())
			stopRemoteWalk(obj, from);
		return strikeAt(obj, from);
	}
	const ToldWalk walk{from, velocity};
	const int order = take(obj, walk);
	// If the fighter's own client also knocks him down, it will soon report that he was interrupted. If no such report
	// arrives, he walks.
	if(isJustStruck(obj))
		return obj.later(ASKS_AGAIN, [=, &obj] {
			if(order == obj.attachedData<Orders>().count)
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
	// On his own client the fighter stopped after his skill. On this client the skill still plays, and its last blow
	// may be due. So he stops when it ends.
	if(auto *skill = obj.actsAs<SkillAct>()) {
		skill->ended = [&obj, at](Ended how) {
			if(how == Ended::done)
				stopRemoteWalk(obj, at);
		};
		return;
	}
	yield(obj);
	if(!isFar(at - obj.position()) && obj.getCurSpeed() > 0) { // some fighters have no speed before they fight
		const bool left = obj.isGraphFaceLeft();
		const auto stopped = [&obj, at](Ended how) {
			if(how == Ended::broken)
				strikeAt(obj, at);
		};
		obj.walkTo(at, stopped, true); // `true`: he may leave the area in which this client fights
		turnTo(obj, !left); // keeps the direction, even if the fighter has to step back
		return;
	}
	obj.stand();
	obj.setPosition(at);
}
