#include "battle/fighter/RemoteWalk.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillAct.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "core/GameClock.h"
#include "scene/Scene.h"

namespace {
bool isFar(Vec2 distance)
{
	const auto &limits = the<Registry>();
	return std::abs(distance.x) > limits.remoteWalkThresholdX || std::abs(distance.y) > limits.remoteWalkThresholdY;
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
	for(auto &effect : the<SkillCfg>().getEffects(move))
		if(effect.actType == SkillEffectType::aSuperBody)
			return true;
	return false;
}

struct ReportedWalk {
	Vec2 from, velocity;
	double since = the<GameClock>().timeSinceAppStart();
	bool isStop() const { return velocity == Vec2{}; } // the fighter has stopped at `from`
};

struct RemoteOrders { // attached to fighters that another client or the server controls
	int count = 0;
	std::optional<ReportedWalk> walk; // set if the last order was a walk or a stop
};

int recordOrder(Obj &obj, std::optional<ReportedWalk> walk = {})
{
	auto &orders = obj.attachedData<RemoteOrders>();
	orders.walk = walk;
	orders.count++;
	return orders.count;
}

// On his own client, the same blow hit the fighter at `reportedPosition`. While he flinches or falls, shift his push by
// the difference, so that he ends at the same place.
void shiftPush(Obj &obj, Vec2 reportedPosition)
{
	constexpr double MIN_PUSH_SECONDS = 0.15;
	auto *reaction = obj.currentActAs<HitReaction>();
	if(!reaction)
		return;

	Slide &push = reaction->push;
	const double secondsLeft = push.destination ? obj.position().distance(*push.destination) / push.speed : 0;
	const Vec2 newDestination = push.destination.value_or(obj.position()) + reportedPosition - *reaction->hitPosition;
	push.setDestination(newDestination,
						obj.position().distance(newDestination) / std::max(MIN_PUSH_SECONDS, secondsLeft));
	reaction->hitPosition = reportedPosition;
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
	const double walkSeconds = the<GameClock>().timeSinceAppStart() - walk.since;
	const Vec2 position = walk.from + walk.velocity * walkSeconds;
	const bool staysInArea = !walk.isStop() && obj.getType() != ObjType::eMonster && obj.scene();
	const Area *area = staysInArea ? obj.scene()->areas.findAt(obj.position()) : nullptr;
	if(!area)
		return position;
	const Rect &bounds = area->bounds;
	return {std::clamp(position.x, bounds.x, bounds.right()), std::clamp(position.y, bounds.y, bounds.top())};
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
	const bool isPending = walk->isStop() ? obj.currentActAs<SkillAct>() != nullptr : isRecoveringFromBlow(obj);
	if(!isPending)
		return {};
	return currentReportedPosition(*walk, obj);
}

bool canTakeOrder(const Obj &obj)
{
	return obj.attr.hp > 0 && !obj.isWaitingToFight() && obj.getState() != ObjState::eJUMP;
}

// Breaks off the current act for a reported one, unless the fighter is dead, jumping or not yet in the fight.
void interruptForOrder(Obj &obj)
{
	if(!canTakeOrder(obj))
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
	const auto attackPosition = positionOnOwnClient(obj);
	recordOrder(obj);
	const auto *moveRow = the<SkillCfg>().getSkillMoveLevel(skillId, level, step);
	const bool withstandsBlows = moveRow && givesSuperBody(*moveRow);
	if(wasKnockedDownRecently(obj) && !withstandsBlows)
		return;

	turnToDirection(obj, dir);
	if(!moveRow || !canTakeOrder(obj))
		return;
	interruptForOrder(obj);
	if(attackPosition)
		obj.setPosition(*attackPosition);
	const auto move = std::make_shared<SkillMove>(*moveRow);
	move->isStartedByMessage = true;
	obj.launchSkillMove(move);
}

void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity)
{
	constexpr double REPORT_WAIT_SECONDS = 0.1; // seconds to wait for a report that the walk was interrupted
	if(wasThrownRecently(obj))
		return;

	auto *skill = obj.currentActAs<SkillAct>();
	if(skill && obj.skillMove->row.moveLaunch && !obj.attachedData<RemoteOrders>().walk) {
		// This walk steers the current skill. A walk after the skill would be preceded by a reported stop.
		const Vec2 destination = from + velocity;
		return skill->slide.setDestination(destination, destination.distance(obj.position()));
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

	constexpr float MAX_IGNORED_DIFFERENCE = 20;
	const Vec2 difference = from - obj.position();
	const bool isNegligible =
		std::abs(difference.x) <= MAX_IGNORED_DIFFERENCE && std::abs(difference.y) <= MAX_IGNORED_DIFFERENCE;
	WalkPlan plan{.velocity = velocity, .isReported = true};
	plan.mayLeaveArea = obj.getType() == ObjType::eMonster;
	if(isFar(difference))
		obj.setPosition(from);
	else if(!isNegligible)
		plan.positionCorrection = difference;

	interruptForOrder(obj);
	obj.startWalk(plan, [=, &obj](Ended how) {
		if(how == Ended::broken)
			resumeReportedWalk(obj, walk, order, how);
	});
}

void stopRemoteWalk(Obj &obj, Vec2 reportedPosition)
{
	if(wasThrownRecently(obj))
		return;
	recordOrder(obj, ReportedWalk{reportedPosition});
	if(wasKnockedDownRecently(obj))
		return;
	// On his own client the fighter stopped after his skill. On this client the skill still plays, and its last blow
	// may be due. So he stops when it ends.
	if(auto *skill = obj.currentActAs<SkillAct>()) {
		skill->onEnded = [&obj, reportedPosition](Ended how) {
			if(how == Ended::done)
				stopRemoteWalk(obj, reportedPosition);
		};
		return;
	}

	interruptForOrder(obj);
	const bool canWalk = obj.getCurSpeed() > 0; // some fighters have no speed before they fight
	if(!canWalk || isFar(reportedPosition - obj.position())) {
		obj.stand();
		obj.setPosition(reportedPosition);
		return;
	}

	const bool facedLeft = obj.isGraphFaceLeft();
	const auto onWalkEnded = [&obj, reportedPosition](Ended how) {
		if(how == Ended::broken)
			shiftPush(obj, reportedPosition);
	};
	constexpr bool MAY_LEAVE_AREA = true; // the area in which this client fights
	obj.walkTo(reportedPosition, onWalkEnded, MAY_LEAVE_AREA);
	turnToDirection(obj, facedLeft ? 0 : 1); // keeps the direction, even if the fighter has to step back
}
