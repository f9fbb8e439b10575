/*
 * Runs one scene object: its life and force, its current act, the change from one act to the next,
 * and short visual effects. `step` advances the act, and when it is over, `actionComplete` starts
 * the one that follows according to the state table. `tryAct` and `forceAct` replace an act
 * midway. `state` outlives `act`: after an act has ended it still names that act's state, and the
 * table decides from it what may come next. Events that concern other clients go through
 * `authority`, which belongs to the scene or, without a scene, is the global one.
 */
#include "battle/fighter/Obj.h"
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/show/Marks.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/ResCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "scene/Scene.h"
#include "scene/actors/Mount.h"
#include "scene/brains/Brain.h"
#include <utility>

namespace {
constexpr ObjType::Value FIGHTERS[] = {ObjType::eRole, ObjType::eMainRole, ObjType::eMonster, ObjType::eEscapeNPC,
									   ObjType::eAssistNPC};
constexpr ObjType::Value TYPES_WITH_SHADOW[] = {ObjType::eRole,		   ObjType::eMainRole,	ObjType::eNPC,
												ObjType::eInBattleNPC, ObjType::eEscapeNPC, ObjType::eAssistNPC};
constexpr double SHADOW_DEPTH = -2;

// The shadow on the ground. It is hidden while the body is hidden, for example during a death effect.
class Shadow : public Node {
public:
	explicit Shadow(const Obj &owner) : owner(owner) { enableUpdates(true); }

private:
	void update(double) override { setVisible(!owner.getArmature() || owner.getArmature()->visible()); }
	const Obj &owner;
};

bool isInTheAir(ObjState::Value state)
{
	return state == ObjState::eFLOAT || state == ObjState::eJUMP;
}

// Other clients are told when an act with one of these states begins.
bool isReportedToClients(ObjState::Value state)
{
	return state == ObjState::eIDLE || state == ObjState::eWALK || state == ObjState::eSKILL ||
		   state == ObjState::eFLOAT;
}

template <size_t N> bool among(const ObjType::Value (&list)[N], ObjType::Value type)
{
	return std::find(std::begin(list), std::end(list), type) != std::end(list);
}
}

Obj::Obj(int resId, ObjType::Value type) : Graph(resId)
{
	side.type = type;
}

Obj::~Obj() = default;

void Obj::setInstID(ObjId to)
{
	if(currentScene)
		currentScene->changeId(*this, to);
	else
		side.id = to;
}

bool Obj::isFightingObj() const
{
	return among(FIGHTERS, side.type);
}

void Obj::setHp(double to)
{
	attr.hp = std::max(0.0, to);
	the<Event>().Trigger(ON_HP_CHANGE, *this);
}

void Obj::changeHp(double amount)
{
	if(!authority().isBattleDecidedHere())
		return;
	// Called while `attr.hp` still holds the life from before the loss.
	if(amount < 0)
		onLifeLoss(-amount);
	// Healing stops at the limit, but life already above it is kept: 120 with a limit of 100 stays
	// 120 after +10.
	setHp(std::min(attr.hp + amount, std::max(attr.hp, attr.hpLim)));
	authority().onLifeChanged(*this);
}

void Obj::hpRecover(double amount)
{
	const double missingHp = attr.hpLim - attr.hp;
	// An amount of 0 stands for a full refill. Negative amounts change nothing.
	if(amount == 0)
		changeHp(missingHp);
	else if(amount > 0)
		changeHp(std::min(amount, std::max(0.0, missingHp)));
	updateHpDisplay();
}

void Obj::forceRecover(double amount)
{
	if(amount == 0)
		attr.force = attr.forceLim;
	else if(amount > 0)
		attr.force = std::min(attr.force + amount, std::max(attr.force, attr.forceLim));
	updateForceDisplay();
}

void Obj::updateHpDisplay()
{
	if(currentScene)
		currentScene->events({EventType::eBattleHit, this});
}

void Obj::updateForceDisplay()
{
	if(currentScene)
		currentScene->events({EventType::eRoleForceUpdate, this});
}

// Whether the object is in the current scene or hasn't joined a scene yet. False for an object in a separate scene, for
// example one that a screen shows.
bool Obj::belongsToScene() const
{
	return !currentScene || currentScene == &the<Scene>();
}

void Obj::initAfterResLoaded()
{
	Graph::initAfterResLoaded();
	if(const auto picture = makeShadow()) {
		const auto shadow = std::make_shared<Shadow>(*this);
		shadow->add(picture);
		add(shadow, SHADOW_DEPTH);
	}
	setCurrentFloatingHeight(height);
	// An object that was given an act before its figure loaded keeps that act.
	if(state == ObjState::eNone)
		interruptAndStand();
	riding.mountIfBodiesLoaded();
}

std::shared_ptr<Node> Obj::makeShadow() const
{
	if(!mRes.showShadow || !among(TYPES_WITH_SHADOW, side.type))
		return nullptr;
	return std::make_shared<Sprite>("hs.png");
}

BattleAuthority &Obj::authority() const
{
	return currentScene ? *currentScene->authority : the<BattleAuthority>();
}

BattleShow *Obj::battleShow() const
{
	return currentScene ? currentScene->show : nullptr;
}

// ---------------------------------------------------------------- acts

void Obj::step(double dt)
{
	const Monitored here("Obj::step");
	if(nextSkillStep)
		startNextSkillStep();
	updateSuperBodyGlow();
	// Must come before `act` is read, since a deadly buff makes the fighter flinch and may replace
	// the act.
	buffs.step(dt);

	// Cleared before the act is stepped, so an act that begins during this step keeps the flag
	// until the next one.
	actJustBegan = false;
	const auto steppedAct = act; // a copy, since `step` may replace the act
	if(!steppedAct)
		return;
	const bool isOver = steppedAct->step(*this, dt);
	// If `step` has replaced the act, the old one was already reported as broken, and completing
	// here would end the wrong act.
	if(isOver && steppedAct == act)
		actionComplete();
}

void Obj::think(double dt)
{
	const Monitored here("Obj::think");
	const bool isTrap = attr.hpLim <= 0; // traps have no life at all, but need their AI as well
	const bool canAct = currentScene && !isLeaving && (attr.hp > 0 || isTrap); // `step` may have ended the scene
	if(brain && canAct)
		brain->step(dt);
}

void Obj::callLater(double seconds, std::function<void()> callback)
{
	if(!currentScene)
		return;
	const auto stillHere = [this, scene = currentScene, callback = std::move(callback)] {
		// Checked when the time has come: the callback is dropped if the object has left or
		// changed its scene.
		if(currentScene == scene)
			callback();
	};
	currentScene->callLater(seconds, whileAlive(*this, stillHere));
}

void Obj::removeSelf()
{
	if(const auto mount = riding.offMount())
		mount->removeSelf();
	// Only marks the object. `isPendingRemove` tells when it can go.
	isLeaving = true;
}

void Obj::resetState()
{
	isLeaving = false;
	diesAtOnce = false;
	setCurrentFloatingHeight(0);
	setVisible(true);
	setAnimationVisible(true);
	setNameAndSpeechVisible(true);
	interruptAndStand();
}

void Obj::clearState()
{
	state = ObjState::eNone;
	lastMovement.clear();
	actJustBegan = false;
	// `act` is emptied before the report, so an act started by the callback isn't cleared.
	if(const auto endedAct = std::exchange(act, nullptr))
		endedAct->reportEnd(Ended::broken);
}

bool Obj::isPendingRemove() const
{
	// Lets an act such as the walk out of the area finish first. Standing or lying doesn't delay
	// the removal.
	return isLeaving && (!act || state == ObjState::eIDLE || state == ObjState::eLAY);
}

void Obj::onLeaveScene()
{
	nextSkillStep = nullptr;
	isVanished = false; // the callback at the end of a leap is skipped
	if(const auto endedAct = std::exchange(act, nullptr))
		endedAct->reportEnd(Ended::gone);
}

bool Obj::canChangeToState(ObjState::Value next) const
{
	const auto &table = the<StateMutexCfg>();
	const StateRow *row = table.row(state);
	if(!row)
		return false;
	if(row->allowsChangeTo(next))
		return true;
	// While `actionComplete` starts the next act, `act` is empty, so the regular successor is
	// accepted even if the row doesn't list it.
	return !act && table.getNextState(state) == next; // the state that follows by itself
}

bool Obj::tryAct(std::shared_ptr<Act> next)
{
	if(!canChangeToState(next->state)) {
		// The callback runs before `tryAct` returns, so callers must be ready for it by then.
		next->reportEnd(Ended::refused);
		return false;
	}
	forceAct(std::move(next));
	return true;
}

void Obj::forceAct(std::shared_ptr<Act> next)
{
	const auto previousAct = std::exchange(act, std::move(next));
	const auto newAct = act; // a copy, since `start` may replace the act

	const bool wasInTheAir = isInTheAir(state);
	state = newAct->state;
	// A change from one airborne state to another keeps the height, which `Jump` and `FloatFly`
	// take as their starting height.
	if(wasInTheAir && !isInTheAir(state))
		setCurrentFloatingHeight(0); // the flight may have been interrupted in the air
	lastMovement = newAct->movement;
	actJustBegan = true;
	// Must precede `start`, because a walk sets its own animation speed there.
	setBoneAnimationSpeedScale(1);

	newAct->start(*this);
	riding.playMountMovement(*newAct);
	if(!previousAct)
		return;
	// The reported states announce themselves to the clients. For the others, the end of the walk
	// has to be told separately.
	if(previousAct->state == ObjState::eWALK && !isReportedToClients(newAct->state))
		authority().onWalkInterrupted(*this);
	// Comes last, so that a callback which starts another act replaces the new act and isn't
	// overwritten by it.
	previousAct->reportEnd(Ended::broken);
}

void Obj::actionComplete()
{
	// Emptying `act` first lets the regular successor pass `canChangeToState`, and keeps
	// `forceAct` from reporting the completed act as broken.
	const auto endedAct = std::exchange(act, nullptr);
	if(endedAct->state == ObjState::eSKILL)
		onSkillMoveEnded();
	if(endedAct->state == ObjState::eFLOAT)
		refloats.onLanded();
	startNextAct(*endedAct);
	// Reported after the next act has begun, so a callback can replace that act, for example
	// standing, with one of its own.
	endedAct->reportEnd(Ended::done);
	onActCompleted(*endedAct);
	if(brain)
		brain->onActEnded(*endedAct);
}

void Obj::startNextAct(const Act &endedAct)
{
	const auto endedState = endedAct.state;
	// `Stand` is over after one step. Nothing follows it, so the object stays idle with no act
	// instead of standing anew in each frame.
	if(endedState == ObjState::eIDLE)
		return;

	auto nextState = the<StateMutexCfg>().getNextState(endedState);
	if(attr.hp <= 0 && isFightingObj()) {
		// Reads `skillMove` after `onSkillMoveEnded`, which therefore has to leave it set.
		diesAtOnce = endedState == ObjState::eSKILL && skillMove->hitsItself;
		if(diesAtOnce || endedState == ObjState::eLAY)
			return death();
		// A fighter without life still falls and lies down first. `death` follows when the lying
		// ends.
		if(endedState == ObjState::eHITTED || endedState == ObjState::eJUMP)
			nextState = ObjState::eCOLLAPSE;
	}

	constexpr double DEFAULT_LAY_SECONDS = 1.2;
	// The object's own `mLayTime` takes precedence over the time of the ended act, and the default
	// comes last.
	if(nextState == ObjState::eLAY)
		lay(mLayTime > 0 ? mLayTime : endedAct.layTime.value_or(DEFAULT_LAY_SECONDS));
	else if(nextState == ObjState::eRECOVER)
		recover();
	else if(nextState == ObjState::eCOLLAPSE)
		collapseToDeath();
	else {
		stand();
		// Cleared before the new attempt, because `realRushOut` stores the destination again if
		// the walk is refused.
		if(const auto destination = std::exchange(rushOutDest, std::nullopt))
			realRushOut(*destination);
	}
}

// The idle animation: the object's own, the one of the scene, or plain standing.
std::string Obj::chooseIdleMovement() const
{
	std::string sceneIdleMovement;
	if(currentScene && currentScene->runsInPlace && (isHuman() || side.type == ObjType::eMonster))
		sceneIdleMovement = "run";
	else if(currentScene && currentScene->onGuard && isHuman())
		sceneIdleMovement = "fightIdle";

	for(const std::string &movement : {ownIdleMovement, sceneIdleMovement})
		if(!movement.empty() && checkAnimation(riding.addMountSuffix(movement)))
			return riding.addMountSuffix(movement);
	// Returned without a check. `Act::start` skips an animation that the figure lacks.
	return riding.addMountSuffix("stand");
}

bool Obj::stand(const std::string &movement, bool force)
{
	const std::string newMovement = movement.empty() ? chooseIdleMovement() : movement;
	if(!force && !canChangeToState(ObjState::eIDLE)) {
		// Even when the table refuses idle, a standing object may switch to another idle
		// animation, but not before the current act has been stepped.
		const bool standsDifferently = state == ObjState::eIDLE && newMovement != lastMovement;
		if(actJustBegan || !standsDifferently)
			return false;
	}
	forceAct(std::make_shared<Stand>(newMovement));
	return true;
}

bool Obj::walkTo(Vec2 to, std::function<void(Ended)> onEnded, bool mayLeaveArea, double speedFactor)
{
	const Vec2 distance = to - position();
	// Without this case, the division by the length below would be by 0. The walk counts as done
	// at once.
	if(distance == Vec2{}) {
		stand();
		if(onEnded)
			onEnded(Ended::done);
		return true;
	}

	const float speed = getCurSpeed() * speedFactor;
	// Scales the distance to the length of the speed: (300, 400) has length 500, so a speed of 100
	// gives (60, 80).
	const WalkPlan plan{.velocity = distance * (speed / distance.length()),
						.destination = to,
						.speedFactor = speedFactor,
						.mayLeaveArea = mayLeaveArea};
	return startWalk(plan, std::move(onEnded));
}

bool Obj::startWalk(const WalkPlan &plan, std::function<void(Ended)> onEnded)
{
	// The direction is handed to the skill movement here. The walk is still tried below, and if it
	// is refused, `onEnded` gets `refused`.
	if(!canChangeToState(ObjState::eWALK))
		steerSkillMovement(plan.velocity);
	const auto walk = std::make_shared<Walk>(riding.addMountSuffix("run"), plan);
	walk->onEnded = std::move(onEnded);
	return tryAct(walk);
}

void Obj::rushOut()
{
	constexpr float DISTANCE_FROM_AREA = 200, DISTANCE_WITHOUT_AREA = 2000;
	Vec2 destination = position();
	if(!actArea)
		destination.x += isFaceLeft() ? -DISTANCE_WITHOUT_AREA : DISTANCE_WITHOUT_AREA;
	else if(isFaceLeft())
		destination.x = actArea->x - DISTANCE_FROM_AREA;
	else
		destination.x = actArea->right() + DISTANCE_FROM_AREA;
	realRushOut(destination);
}

void Obj::realRushOut(Vec2 to)
{
	constexpr bool MAY_LEAVE_AREA = true;
	if(!walkTo(to, {}, MAY_LEAVE_AREA)) {
		// Kept for `startNextAct`, which tries again once the object is back to standing.
		rushOutDest = to;
		return;
	}
	// Set only after the walk has begun. The object then stays in the scene until the walk ends or
	// gives way to idle or lying.
	isLeaving = true;
	authority().onLeftScene(*this);
}

bool Obj::lay(double seconds)
{
	return tryAct(std::make_shared<Lay>(seconds));
}

void Obj::setLayTime(double seconds)
{
	// Acts without a lay time are left alone. For a running `Lay` this changes the remaining time,
	// since its `step` compares against this value.
	if(act && act->layTime)
		act->layTime = seconds;
}

bool Obj::recover()
{
	return tryAct(std::make_shared<PlayOnce>(ObjState::eRECOVER, "recover"));
}

void Obj::finishGettingUp()
{
	// Ends getting up as if the animation were over, so the next act starts and `done` is
	// reported.
	if(act && state == ObjState::eRECOVER)
		actionComplete();
}

bool Obj::jump(double jumpHeight, std::optional<Vec2> to, std::function<void(Ended)> onEnded)
{
	const auto jump = std::make_shared<Jump>(jumpHeight, to);
	// Has to be set before `tryAct`, which may already report a refusal.
	jump->onEnded = std::move(onEnded);
	return tryAct(jump);
}

void Obj::death()
{
	cclog("dead:%d, tplt:%d", side.id.value(), mTpltID);
	if(brain)
		brain->stop();
	removeSelf();
}

// ---------------------------------------------------------------- temporary visual effects

void Obj::drawWithChildren(Painter &painter, const Transform &world)
{
	if(!isVanished)
		Graph::drawWithChildren(painter, world);
}

void Obj::setColorPeriod(Rgb tint, double seconds)
{
	const auto setColor = [this](Rgb color) {
		for(Obj *obj : {this, static_cast<Obj *>(riding.mount())})
			if(Armature *body = obj ? obj->getArmature() : nullptr)
				body->setColor(color);
	};
	setColor(tint);
	// Example: one tint starts at 0 s and another at 1 s, each for 2 s. At 2 s the first callback
	// finds a newer number and does nothing; at 3 s the second one restores the color.
	tints++;
	callLater(seconds, [setColor, this, tintNumber = tints] {
		if(tintNumber == tints) // else another tint has begun meanwhile
			setColor({});
	});
}

void Obj::setOpacityBlink()
{
	constexpr double PHASE_SECONDS = 0.2;
	constexpr int BLINK_COUNT = 3, PALE_OPACITY = 75;
	Armature *body = riding.mount() ? riding.mount()->getArmature() : getArmature();
	// A body with running actions is skipped, so blinks don't overlap. One blink lasts 3 * (0.2 +
	// 0.2) = 1.2 seconds.
	if(!body || body->hasActions())
		return;
	body->run(repeat(BLINK_COUNT,
					 sequence(fadeTo(0, PALE_OPACITY), wait(PHASE_SECONDS), fadeTo(0, 255), wait(PHASE_SECONDS))));
}

void Obj::updateSuperBodyGlow()
{
	constexpr int GLOW_EFFECT_ID = 2001;
	// Without a battle show the flag stays as it is, so the glow catches up as soon as there is
	// one.
	if(superBody.isRunning() == showsSuperBody || !battleShow())
		return;
	showsSuperBody = !showsSuperBody;
	if(showsSuperBody)
		attachedData<Marks>().playEffect(*this, GLOW_EFFECT_ID);
	else
		attachedData<Marks>().hideEffect(GLOW_EFFECT_ID);
}
