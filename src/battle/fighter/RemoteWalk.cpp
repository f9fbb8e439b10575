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
bool wasThrownRecently(const Obj &obj)
{
	const auto *flight = obj.currentActAs<FloatFly>();
	return flight && flight->wasJustThrown();
}

// Whether the fighter was knocked down a moment ago. His own client doesn't know it yet, so what it reports now is
// outdated.
bool wasKnockedDownRecently(const Obj &obj)
{
	const auto *fall = obj.currentActAs<Collapse>();
	return fall && fall->wasJustKnockedDown();
}

// Whether the move gives the fighter a super body, which can't be knocked down. If so, the blow that knocked him down
// on this client had no effect on his own client.
bool givesSuperBody(const SkillMoveLevelRow &move)
{
	return std::ranges::any_of(the<SkillCfg>().getEffects(move),
							   [](auto &effect) { return effect.actType == SkillEffectType::aSuperBody; });
}

struct ReportedWalk {
	Vec2 from, velocity; // zero velocity: the fighter stands at `from`
	double since = the<GameClock>().timeSinceAppStart();
};

struct RemoteOrders { // attached to fighters that another client or the server controls
	int count = 0;
	std::optional<ReportedWalk> walk; // set if the last order was a walk or a stop
};

int recordOrder(Obj &obj, std::optional<ReportedWalk> walk = {})
{
	auto &orders = obj.attachedData<RemoteOrders>();
	orders.walk = walk;
	return ++orders.count;
}

// On his own client, the same blow hit the fighter at `reportedPosition`. While he flinches or falls, shift his push by
// the difference, so that he ends at the same place.
void shiftPush(Obj &obj, Vec2 reportedPosition)
{
	constexpr double SOON = 0.15; // minimum duration of the shifted push in seconds
	auto *struck = obj.currentActAs<HitReaction>();
	if(!struck)
		return;
	Slide &push = struck->push;
	const double left = push.destination ? obj.position().distance(*push.destination) / push.speed : 0;
	const Vec2 to = push.destination.value_or(obj.position()) + reportedPosition - *struck->hitPosition;
	push.setDestination(to, obj.position().distance(to) / std::max(SOON, left));
	struck->hitPosition = reportedPosition;
}

bool isRecoveringFromBlow(const Obj &obj)
{
	const auto state = obj.getState();
	return state == ObjState::eHITTED || state == ObjState::eCOLLAPSE || state == ObjState::eLAY ||
		   state == ObjState::eRECOVER;
}

// The place that a reported walk has reached by now. Monsters may go anywhere, players stay within their area.
Vec2 currentReportedPosition(const ReportedWalk &walk, const Obj &obj)
{
	const Vec2 at = walk.from + walk.velocity * (the<GameClock>().timeSinceAppStart() - walk.since);
	const bool bound = walk.velocity != Vec2{} && obj.getType() != ObjType::eMonster && obj.scene();
	const Area *area = bound ? obj.scene()->areas.findAt(obj.position()) : nullptr;
	if(!area)
		return at;
	const Rect &in = area->bounds;
	return {std::clamp(at.x, in.x, in.right()), std::clamp(at.y, in.y, in.top())};
}

// Resumes a reported walk after a blow has interrupted it on this client. The client that controls the fighter has
// reported no interruption, so the fighter still walks there. A newer order, or an act that is no reaction to a blow,
// cancels the walk.
void resumeReportedWalk(Obj &obj, const ReportedWalk &walk, int order, Ended how)
{
	if(how == Ended::gone || order != obj.attachedData<RemoteOrders>().count || obj.attr.hp <= 0)
		return;
	Act *const act = obj.currentActAs<Act>();
	if(act && isRecoveringFromBlow(obj))
		act->onEnded = [=, &obj](Ended how) { resumeReportedWalk(obj, walk, order, how); };
	else if(how == Ended::done && obj.getState() == ObjState::eIDLE)
		startRemoteWalk(obj, currentReportedPosition(walk, obj), walk.velocity);
}

// The fighter's position on his own client, if he hasn't reached it on this client yet.
std::optional<Vec2> positionOnOwnClient(Obj &obj)
{
	if(const auto *walk = obj.currentActAs<Walk>())
		return walk->destination().value_or(obj.position() + walk->remainingPlan().positionCorrection);
	const auto &walk = obj.attachedData<RemoteOrders>().walk;
	if(!walk)
		return {};
	// A reported stop is pending while the skill before it still plays on this client. A reported walk is pending while
	// the fighter is recovering from a blow.
	const bool stands = walk->velocity == Vec2{};
	return (stands ? bool(obj.currentActAs<SkillAct>()) : isRecoveringFromBlow(obj))
			   ? std::optional(currentReportedPosition(*walk, obj))
			   : std::nullopt;
}

// Breaks off the current act for a reported one, unless the fighter is dead, jumping or not yet in the fight.
void interruptForOrder(Obj &obj)
{
	if(obj.attr.hp <= 0 || obj.isWaitingToFight() || obj.getState() == ObjState::eJUMP)
		return;
	obj.finishGettingUp(); // also starts the protection that a fighter has after getting up
	obj.clearState();
	obj.setCurrentFloatingHeight(0);
}
}

void turnToDirection(Obj &obj, int dir)
{
	if(dir == 0)
		obj.turnLeft();
	else if(dir == 1)
		obj.turnRight();
}

void cancelRemoteWalk(Obj &obj)
{
	recordOrder(obj);
	if(obj.getState() == ObjState::eWALK)
		obj.stand();
}

void startRemoteSkillAttack(Obj &obj, int dir, int skillId, int level, int step)
{
	if(wasThrownRecently(obj))
		return;
	const auto from = positionOnOwnClient(obj);
	recordOrder(obj);
	const auto *move = the<SkillCfg>().getSkillMoveLevel(skillId, level, step);
	if(wasKnockedDownRecently(obj) && !(move && givesSuperBody(*move)))
		return;
	turnToDirection(obj, dir);
	if(!move || obj.attr.hp <= 0 || obj.isWaitingToFight() || obj.getState() == ObjState::eJUMP)
		return;
	interruptForOrder(obj);
	if(from)
		obj.setPosition(*from);
	const auto next = std::make_shared<SkillMove>(*move);
	next->isStartedByMessage = true;
	obj.launchSkillMove(next);
}

void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity)
{
	constexpr float NEAR = 20;
	constexpr double REPORT_WAIT_SECONDS = 0.1; // seconds to wait for a report that the walk was interrupted
	if(wasThrownRecently(obj))
		return;
	if(auto *skill = obj.currentActAs<SkillAct>();
	   skill && obj.skillMove->row.moveLaunch && !obj.attachedData<RemoteOrders>().walk) {
		// This walk steers the current skill. A walk after the skill would be preceded by a reported stop.
		const Vec2 to = from + velocity;
		return skill->slide.setDestination(to, to.distance(obj.position()));
	}
	if(velocity == Vec2{}) { // a blow stopped the fighter on his own client, and maybe here
		recordOrder(obj);
		if(obj.currentActAs<Walk>())
			stopRemoteWalk(obj, from);
		return shiftPush(obj, from);
	}
	const ReportedWalk walk{from, velocity};
	const int order = recordOrder(obj, walk);
	// If the fighter's own client also knocks him down, it will soon report that he was interrupted. If no such report
	// arrives, he walks.
	if(wasKnockedDownRecently(obj))
		return obj.callLater(REPORT_WAIT_SECONDS, [=, &obj] {
			if(order == obj.attachedData<RemoteOrders>().count)
				startRemoteWalk(obj, currentReportedPosition(walk, obj), velocity);
		});
	if(obj.mSpeed == 0)
		obj.mSpeed = velocity.length();
	Vec2 off = from - obj.position();
	if(isFar(off))
		obj.setPosition(from);
	if(isFar(off) || (std::abs(off.x) <= NEAR && std::abs(off.y) <= NEAR))
		off = {};
	const bool monster = obj.getType() == ObjType::eMonster;
	interruptForOrder(obj);
	obj.startWalk({.velocity = velocity, .mayLeaveArea = monster, .isReported = true, .positionCorrection = off},
				  [=, &obj](Ended how) {
					  if(how == Ended::broken)
						  resumeReportedWalk(obj, walk, order, how);
				  });
}

void stopRemoteWalk(Obj &obj, Vec2 at)
{
	if(wasThrownRecently(obj))
		return;
	recordOrder(obj, ReportedWalk{at});
	if(wasKnockedDownRecently(obj))
		return;
	// On his own client the fighter stopped after his skill. On this client the skill still plays, and its last blow
	// may be due. So he stops when it ends.
	if(auto *skill = obj.currentActAs<SkillAct>()) {
		skill->onEnded = [&obj, at](Ended how) {
			if(how == Ended::done)
				stopRemoteWalk(obj, at);
		};
		return;
	}
	interruptForOrder(obj);
	if(!isFar(at - obj.position()) && obj.getCurSpeed() > 0) { // some fighters have no speed before they fight
		const bool left = obj.isGraphFaceLeft();
		const auto stopped = [&obj, at](Ended how) {
			if(how == Ended::broken)
				shiftPush(obj, at);
		};
		obj.walkTo(at, stopped, true); // `true`: he may leave the area in which this client fights
		turnToDirection(obj, !left); // keeps the direction, even if the fighter has to step back
		return;
	}
	obj.stand();
	obj.setPosition(at);
}
