#include "battle/fighter/RemoteWalk.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillAct.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "core/GameClock.h"
#include "scene/Scene.h"

namespace {
// ---------------------------------------------------------------- what the fighter does on this client

// After these two, the reports of the fighter's own client are outdated: it doesn't know of the blow yet.
bool wasThrownRecently(const Obj &obj)
{
	const auto *flight = obj.currentActAs<FloatFly>();
	return flight && flight->wasJustThrown();
}

bool wasKnockedDownRecently(const Obj &obj)
{
	const auto *fall = obj.currentActAs<Collapse>();
	return fall && fall->wasJustKnockedDown();
}

bool isRecoveringFromBlow(const Obj &obj)
{
	const auto state = obj.getState();
	return state == ObjState::eHITTED || state == ObjState::eCOLLAPSE || state == ObjState::eLAY ||
		   state == ObjState::eRECOVER;
}

bool canTakeOrder(const Obj &obj)
{
	return obj.attr.hp > 0 && !obj.isWaitingToFight() && obj.getState() != ObjState::eJUMP;
}

// ---------------------------------------------------------------- what was reported

// Whether the move gives the fighter a super body, which can't be knocked down. If so, the blow that knocked him down
// on this client had no effect on his own client.
bool givesSuperBody(const SkillMoveLevelRow &move)
{
	for(auto &effect : the<SkillCfg>().getEffects(move))
		if(effect.actType == SkillEffectType::aSuperBody)
			return true;
	return false;
}

// The fighter walks from a position, or has stopped there.
struct ReportedWalk {
	Vec2 from, velocity;
	double since = the<GameClock>().timeSinceAppStart();
	bool isStop() const { return velocity == Vec2{}; }
};
using ReportedWalkPtr = std::shared_ptr<const ReportedWalk>;

// Attached to fighters that another client or the server controls.
struct LastReport {
	ReportedWalkPtr walk; // null if the last report was neither a walk nor a stop, but a skill, for example
};

ReportedWalkPtr &lastReportedWalk(Obj &obj)
{
	return obj.attachedData<LastReport>().walk;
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

// The fighter's position on his own client, if he hasn't reached it on this client yet.
std::optional<Vec2> positionOnOwnClient(Obj &obj)
{
	if(const auto *walk = obj.currentActAs<Walk>())
		return walk->destination().value_or(obj.position() + walk->remainingPlan().positionCorrection);
	const ReportedWalkPtr walk = lastReportedWalk(obj);
	if(!walk)
		return {};

	// A reported stop is pending while the skill before it still plays on this client. A reported walk is pending while
	// the fighter is recovering from a blow.
	const bool isPending = walk->isStop() ? obj.currentActAs<SkillAct>() != nullptr : isRecoveringFromBlow(obj);
	if(!isPending)
		return {};
	return currentReportedPosition(*walk, obj);
}

// ---------------------------------------------------------------- following a report

bool isFar(Vec2 distance)
{
	const auto &limits = the<Registry>();
	return std::abs(distance.x) > limits.remoteWalkThresholdX || std::abs(distance.y) > limits.remoteWalkThresholdY;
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

// Calls `startRemoteWalk` for a walk that was reported a while ago.
void startFromCurrentPosition(Obj &obj, const ReportedWalk &walk)
{
	startRemoteWalk(obj, currentReportedPosition(walk, obj), walk.velocity);
}

// Resumes a reported walk when the fighter has recovered from a blow that interrupted it on this client. The client
// that controls the fighter has reported no interruption, so the fighter still walks there. A newer report, or an act
// that is no reaction to a blow, cancels the walk. `how`: the end of the last act.
void resumeAfterRecovery(Obj &obj, const ReportedWalkPtr &walk, Ended how)
{
	const bool hasLeft = how == Ended::gone;
	if(hasLeft || walk != lastReportedWalk(obj) || obj.attr.hp <= 0)
		return;

	// A fall, for example, is followed by lying and getting up. Such acts have no other callback: only walks, jumps and
	// poses are started with one.
	Act *const act = obj.currentActAs<Act>();
	if(act && isRecoveringFromBlow(obj))
		act->onEnded = [&obj, walk](Ended howRecoveryEnded) { resumeAfterRecovery(obj, walk, howRecoveryEnded); };
	else if(how == Ended::done && obj.getState() == ObjState::eIDLE)
		startFromCurrentPosition(obj, *walk);
}

// If the fighter's own client also knocks him down, it will soon report that he was interrupted. If no such report
// arrives, he walks.
void walkUnlessInterrupted(Obj &obj, const ReportedWalkPtr &walk)
{
	constexpr double REPORT_WAIT_SECONDS = 0.1;
	obj.callLater(REPORT_WAIT_SECONDS, [&obj, walk] {
		if(walk == lastReportedWalk(obj))
			startFromCurrentPosition(obj, *walk);
	});
}

// Corrects a large difference to the reported position at once, and a small one during the walk.
void walkAsReported(Obj &obj, const ReportedWalkPtr &walk)
{
	constexpr float MAX_IGNORED_DIFFERENCE = 20;
	if(obj.mSpeed == 0)
		obj.mSpeed = walk->velocity.length();

	WalkPlan plan{.velocity = walk->velocity, .isReported = true};
	plan.mayLeaveArea = obj.getType() == ObjType::eMonster;
	const Vec2 difference = walk->from - obj.position();
	const bool isNegligible =
		std::abs(difference.x) <= MAX_IGNORED_DIFFERENCE && std::abs(difference.y) <= MAX_IGNORED_DIFFERENCE;
	if(isFar(difference))
		obj.setPosition(walk->from);
	else if(!isNegligible)
		plan.positionCorrection = difference;

	interruptForOrder(obj);
	obj.startWalk(plan, [&obj, walk](Ended how) {
		if(how == Ended::broken)
			resumeAfterRecovery(obj, walk, how);
	});
}

// A blow has stopped the fighter on his own client, and maybe on this client, too.
void stopAfterBlow(Obj &obj, Vec2 reportedPosition)
{
	lastReportedWalk(obj) = nullptr;
	if(obj.currentActAs<Walk>())
		stopRemoteWalk(obj, reportedPosition);
	shiftPush(obj, reportedPosition);
}

// Whether a reported walk steers the skill that the fighter performs. A walk after the skill would be preceded by a
// reported stop.
bool isSteeringSkill(Obj &obj)
{
	return obj.currentActAs<SkillAct>() && obj.skillMove->row.moveLaunch && !lastReportedWalk(obj);
}

// As on the fighter's own client, the skill moves him towards the place that he would reach by walking for a second.
void steerSkill(Obj &obj, Vec2 from, Vec2 velocity)
{
	const Vec2 destination = from + velocity;
	obj.currentActAs<SkillAct>()->slide.setDestination(destination, destination.distance(obj.position()));
}

void followReportedWalk(Obj &obj, Vec2 from, Vec2 velocity)
{
	const auto walk = std::make_shared<ReportedWalk>(from, velocity);
	lastReportedWalk(obj) = walk;
	if(wasKnockedDownRecently(obj))
		walkUnlessInterrupted(obj, walk);
	else
		walkAsReported(obj, walk);
}

// The fighter stops at the reported position. He walks there if it is near.
void walkToReportedStop(Obj &obj, Vec2 reportedPosition)
{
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

	// Keep the direction, even if the fighter has to step back.
	if(facedLeft)
		obj.turnLeft();
	else
		obj.turnRight();
}
}

// ---------------------------------------------------------------- receiving reports

void startRemoteWalk(Obj &obj, Vec2 from, Vec2 velocity)
{
	if(wasThrownRecently(obj))
		return;

	const bool wasInterrupted = velocity == Vec2{}; // by a blow on the fighter's own client
	if(isSteeringSkill(obj))
		steerSkill(obj, from, velocity);
	else if(wasInterrupted)
		stopAfterBlow(obj, from);
	else
		followReportedWalk(obj, from, velocity);
}

void stopRemoteWalk(Obj &obj, Vec2 reportedPosition)
{
	if(wasThrownRecently(obj))
		return;
	lastReportedWalk(obj) = std::make_shared<ReportedWalk>(reportedPosition);
	if(wasKnockedDownRecently(obj))
		return;

	// On his own client the fighter stopped after his skill. On this client the skill still plays, and its last blow
	// may be due. So he stops when it ends. This stop can't be outdated by then: a newer walk or skill breaks off the
	// current skill, and a newer stop replaces the callback.
	if(auto *skill = obj.currentActAs<SkillAct>())
		skill->onEnded = [&obj, reportedPosition](Ended how) {
			if(how == Ended::done)
				stopRemoteWalk(obj, reportedPosition);
		};
	else
		walkToReportedStop(obj, reportedPosition);
}

void cancelRemoteWalk(Obj &obj)
{
	lastReportedWalk(obj) = nullptr;
	if(obj.getState() == ObjState::eWALK)
		obj.stand();
}

void startRemoteSkillAttack(Obj &obj, int dir, int skillId, int level, int step)
{
	if(wasThrownRecently(obj))
		return;
	const auto attackPosition = positionOnOwnClient(obj);
	lastReportedWalk(obj) = nullptr;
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

void turnToDirection(Obj &obj, int dir)
{
	enum { LEFT, RIGHT }; // in messages
	if(dir == LEFT)
		obj.turnLeft();
	else if(dir == RIGHT)
		obj.turnRight();
}
