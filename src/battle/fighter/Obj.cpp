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
constexpr ObjType::Value THROW_SHADOWS[] = {ObjType::eRole,		   ObjType::eMainRole,	ObjType::eNPC,
											ObjType::eInBattleNPC, ObjType::eEscapeNPC, ObjType::eAssistNPC};
constexpr double SHADOW_DEPTH = -2;
constexpr double LIES = 1.2; // default seconds on the ground

// The shadow on the ground. It is hidden while the body is hidden, for example during a death effect.
class Shadow : public Node {
public:
	explicit Shadow(const Obj &of) : of(of) { enableUpdates(true); }

private:
	void update(double) override { setVisible(!of.getArmature() || of.getArmature()->visible()); }
	const Obj &of;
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
	if(amount < 0)
		onLifeLoss(-amount);
	setHp(std::min(attr.hp + amount, std::max(attr.hp, attr.hpLim)));
	authority().onLifeChanged(*this);
}

void Obj::hpRecover(double amount)
{
	if(amount >= 0)
		changeHp(amount > 0 ? std::min(amount, std::max(0.0, attr.hpLim - attr.hp)) : attr.hpLim - attr.hp);
	updateHpDisplay();
}

void Obj::forceRecover(double amount)
{
	if(amount >= 0)
		attr.force = amount > 0 ? std::min(attr.force + amount, std::max(attr.force, attr.forceLim)) : attr.forceLim;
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
	if(state == ObjState::eNone)
		interruptAndStand();
	riding.mountIfBodiesLoaded();
}

std::shared_ptr<Node> Obj::makeShadow() const
{
	return mRes.showShadow && among(THROW_SHADOWS, side.type) ? std::make_shared<Sprite>("hs.png") : nullptr;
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
	buffs.step(dt);
	actJustBegan = false;
	const auto now = act; // a copy, since `step` may replace the act
	if(now && now->step(*this, dt) && now == act)
		actionComplete();
}

void Obj::think(double dt)
{
	const Monitored here("Obj::think");
	// `step` may have ended the scene. Traps have no life at all, but need their AI as well.
	if(brain && currentScene && !isLeaving && (attr.hp > 0 || attr.hpLim <= 0))
		brain->step(dt);
}

void Obj::callLater(double seconds, std::function<void()> callback)
{
	if(!currentScene)
		return;
	const auto stillHere = [this, scene = currentScene, callback = std::move(callback)] {
		if(currentScene == scene)
			callback();
	};
	currentScene->callLater(seconds, whileAlive(*this, stillHere));
}

void Obj::removeSelf()
{
	if(const auto last = riding.offMount())
		last->removeSelf();
	isLeaving = true;
}

void Obj::resetState()
{
	isLeaving = diesAtOnce = false;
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
	if(const auto last = std::exchange(act, nullptr))
		last->reportEnd(Ended::broken);
}

bool Obj::isPendingRemove() const
{
	return isLeaving && (!act || state == ObjState::eIDLE || state == ObjState::eLAY);
}

void Obj::onLeaveScene()
{
	nextSkillStep = nullptr;
	if(const auto last = std::exchange(act, nullptr))
		last->reportEnd(Ended::gone);
}

bool Obj::canChangeToState(ObjState::Value next) const
{
	const auto &table = the<StateMutexCfg>();
	const StateRow *row = table.row(state);
	return row && (row->allowsChangeTo(next) || (!act && table.getNextState(state) == next));
}

bool Obj::tryAct(std::shared_ptr<Act> next)
{
	const bool may = canChangeToState(next->state);
	if(may)
		forceAct(std::move(next));
	else
		next->reportEnd(Ended::refused);
	return may;
}

void Obj::forceAct(std::shared_ptr<Act> next)
{
	const auto last = std::exchange(act, std::move(next));
	const bool flew = isInTheAir(std::exchange(state, act->state));
	if(flew && !isInTheAir(state))
		setCurrentFloatingHeight(0); // the flight may have been interrupted in the air
	lastMovement = act->movement;
	actJustBegan = true;
	setBoneAnimationSpeedScale(1);
	const auto now = act;
	now->start(*this);
	riding.playMountMovement(*now);
	if(last && last->state == ObjState::eWALK && !isReportedToClients(now->state))
		authority().onWalkInterrupted(*this);
	if(last)
		last->reportEnd(Ended::broken);
}

void Obj::actionComplete()
{
	const auto last = std::exchange(act, nullptr);
	if(last->state == ObjState::eSKILL)
		onSkillMoveEnded();
	if(last->state == ObjState::eFLOAT)
		refloats.onLanded();
	startNextAct(*last);
	last->reportEnd(Ended::done);
	onActCompleted(*last);
	if(brain)
		brain->onActEnded(*last);
}

void Obj::startNextAct(const Act &last)
{
	if(last.state == ObjState::eIDLE)
		return;
	auto next = the<StateMutexCfg>().getNextState(last.state);
	if(attr.hp <= 0 && isFightingObj()) {
		diesAtOnce = last.state == ObjState::eSKILL && skillMove->hitsItself;
		if(diesAtOnce || last.state == ObjState::eLAY)
			return death();
		if(last.state == ObjState::eHITTED || last.state == ObjState::eJUMP)
			next = ObjState::eCOLLAPSE;
	}
	if(next == ObjState::eLAY)
		lay(mLayTime > 0 ? mLayTime : last.layTime.value_or(LIES));
	else if(next == ObjState::eRECOVER)
		recover();
	else if(next == ObjState::eCOLLAPSE)
		collapseToDeath();
	else {
		stand();
		if(const auto out = std::exchange(rushOutDest, std::nullopt))
			realRushOut(*out);
	}
}

// The idle animation: the object's own, the one of the scene, or plain standing.
std::string Obj::chooseIdleMovement() const
{
	std::string scenes;
	if(currentScene && currentScene->runsInPlace && (isHuman() || side.type == ObjType::eMonster))
		scenes = "run";
	else if(currentScene && currentScene->onGuard && isHuman())
		scenes = "fightIdle";
	for(const std::string &look : {ownIdleMovement, scenes})
		if(!look.empty() && checkAnimation(riding.addMountSuffix(look)))
			return riding.addMountSuffix(look);
	return riding.addMountSuffix("stand");
}

bool Obj::stand(const std::string &movement, bool force)
{
	const std::string look = movement.empty() ? chooseIdleMovement() : movement;
	if(!force && !canChangeToState(ObjState::eIDLE)) {
		const bool otherLook = state == ObjState::eIDLE && look != lastMovement;
		if(actJustBegan || !otherLook)
			return false;
	}
	forceAct(std::make_shared<Stand>(look));
	return true;
}

bool Obj::walkTo(Vec2 to, std::function<void(Ended)> onEnded, bool mayLeaveArea, double speedFactor)
{
	const Vec2 way = to - position();
	if(way == Vec2{}) {
		stand();
		if(onEnded)
			onEnded(Ended::done);
		return true;
	}
	const float speed = getCurSpeed() * speedFactor;
	return startWalk({.velocity = way * (speed / way.length()),
					  .destination = to,
					  .speedFactor = speedFactor,
					  .mayLeaveArea = mayLeaveArea},
					 std::move(onEnded));
}

bool Obj::startWalk(const WalkPlan &plan, std::function<void(Ended)> onEnded)
{
	if(!canChangeToState(ObjState::eWALK))
		steerSkillMovement(plan.velocity);
	const auto next = std::make_shared<Walk>(riding.addMountSuffix("run"), plan);
	next->onEnded = std::move(onEnded);
	return tryAct(next);
}

void Obj::rushOut()
{
	constexpr float BEYOND = 200, FAR = 2000;
	const bool left = isFaceLeft();
	const Vec2 at = position();
	const float x = actArea ? (left ? actArea->x - BEYOND : actArea->right() + BEYOND) : at.x + (left ? -FAR : FAR);
	realRushOut({x, at.y});
}

void Obj::realRushOut(Vec2 to)
{
	if(!walkTo(to, {}, true)) {
		rushOutDest = to;
		return;
	}
	isLeaving = true;
	authority().onLeftScene(*this);
}

bool Obj::lay(double seconds)
{
	return tryAct(std::make_shared<Lay>(seconds));
}

void Obj::setLayTime(double seconds)
{
	if(act && act->layTime)
		act->layTime = seconds;
}

bool Obj::recover()
{
	return tryAct(std::make_shared<PlayOnce>(ObjState::eRECOVER, "recover"));
}

void Obj::finishGettingUp()
{
	if(act && state == ObjState::eRECOVER)
		actionComplete();
}

bool Obj::jump(double howHigh, std::optional<Vec2> to, std::function<void(Ended)> onEnded)
{
	const auto next = std::make_shared<Jump>(howHigh, to);
	next->onEnded = std::move(onEnded);
	return tryAct(next);
}

void Obj::death()
{
	cclog("dead:%d, tplt:%d", side.id.value(), mTpltID);
	if(brain)
		brain->stop();
	removeSelf();
}

// ---------------------------------------------------------------- temporary visual effects

void Obj::setColorPeriod(Rgb tint, double seconds)
{
	const auto color = [this](Rgb to) {
		for(Obj *it : {this, static_cast<Obj *>(riding.mount())})
			if(Armature *body = it ? it->getArmature() : nullptr)
				body->setColor(to);
	};
	color(tint);
	callLater(seconds, [color, this, mine = ++tints] {
		if(mine == tints)
			color({});
	});
}

void Obj::setOpacityBlink()
{
	constexpr double HALF = 0.2;
	constexpr int TIMES = 3, PALE = 75;
	Armature *body = riding.mount() ? riding.mount()->getArmature() : getArmature();
	if(body && !body->hasActions())
		body->run(repeat(TIMES, sequence(fadeTo(0, PALE), wait(HALF), fadeTo(0, 255), wait(HALF))));
}

void Obj::updateSuperBodyGlow()
{
	constexpr int GLOW = 2001;
	if(superBody.isRunning() == showsSuperBody || !battleShow())
		return;
	showsSuperBody = !showsSuperBody;
	auto &marks = attachedData<Marks>();
	showsSuperBody ? marks.playEffect(*this, GLOW) : marks.hideEffect(GLOW);
}
