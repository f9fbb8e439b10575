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

// Hides together with the body, for example when a death effect takes its place.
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
bool isTold(ObjState::Value state)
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
	if(inScene)
		inScene->renumber(*this, to);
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

void Obj::changeHp(double by)
{
	if(!authority().decides())
		return;
	if(by < 0)
		losesLife(-by);
	setHp(std::min(attr.hp + by, std::max(attr.hp, attr.hpLim)));
	authority().lifeChanged(*this);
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
	if(inScene)
		inScene->events({EventType::eBattleHit, this});
}

void Obj::updateForceDisplay()
{
	if(inScene)
		inScene->events({EventType::eRoleForceUpdate, this});
}

// True even before the object joins the scene. False for objects of another scene, such as a stage on a screen.
bool Obj::isOfScene() const
{
	return !inScene || inScene == &the<Scene>();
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
		standNow();
	riding.bodyLoaded();
}

std::shared_ptr<Node> Obj::makeShadow() const
{
	return mRes.showShadow && among(THROW_SHADOWS, side.type) ? std::make_shared<Sprite>("hs.png") : nullptr;
}

BattleAuthority &Obj::authority() const
{
	return inScene ? *inScene->authority : the<BattleAuthority>();
}

BattleShow *Obj::show() const
{
	return inScene ? inScene->show : nullptr;
}

// ---------------------------------------------------------------- acts

void Obj::step(double dt)
{
	const Monitored here("Obj::step");
	if(chained)
		goOn();
	showSuperBody();
	buffs.step(dt);
	justBegan = false;
	const auto now = act; // a copy, since `step` may replace the act
	if(now && now->step(*this, dt) && now == act)
		actionComplete();
}

void Obj::think(double dt)
{
	const Monitored here("Obj::think");
	// `step` may have ended the scene. Traps have no life at all, but need their AI as well.
	if(brain && inScene && !ended && (attr.hp > 0 || attr.hpLim <= 0))
		brain->step(dt);
}

void Obj::later(double seconds, std::function<void()> call)
{
	if(!inScene)
		return;
	const auto stillHere = [this, scene = inScene, call = std::move(call)] {
		if(inScene == scene)
			call();
	};
	inScene->later(seconds, whileAlive(*this, stillHere));
}

void Obj::removeSelf()
{
	if(const auto last = riding.offMount())
		last->removeSelf();
	ended = true;
}

void Obj::resetState()
{
	ended = diesAtOnce = false;
	setCurrentFloatingHeight(0);
	setVisible(true);
	setAnimationVisible(true);
	setWordsVisible(true);
	standNow();
}

void Obj::clearState()
{
	state = ObjState::eNone;
	lastMovement.clear();
	justBegan = false;
	if(const auto last = std::exchange(act, nullptr))
		last->finish(Ended::broken);
}

bool Obj::isPendingRemove() const
{
	return ended && (!act || state == ObjState::eIDLE || state == ObjState::eLAY);
}

void Obj::leave()
{
	chained = nullptr;
	if(const auto last = std::exchange(act, nullptr))
		last->finish(Ended::gone);
}

bool Obj::canChangeToState(ObjState::Value next) const
{
	const auto &table = the<StateMutexCfg>();
	const StateRow *row = table.row(state);
	return row && (row->allowsChangeTo(next) || (!act && table.getNextState(state) == next));
}

bool Obj::tryTo(std::shared_ptr<Act> next)
{
	const bool may = canChangeToState(next->state);
	if(may)
		begin(std::move(next));
	else
		next->finish(Ended::refused);
	return may;
}

void Obj::begin(std::shared_ptr<Act> next)
{
	const auto last = std::exchange(act, std::move(next));
	const bool flew = isInTheAir(std::exchange(state, act->state));
	if(flew && !isInTheAir(state))
		setCurrentFloatingHeight(0); // the flight may have been interrupted in the air
	lastMovement = act->movement;
	justBegan = true;
	setBoneAnimationSpeedScale(1);
	const auto now = act;
	now->start(*this);
	riding.playAlong(*now);
	if(last && last->state == ObjState::eWALK && !isTold(now->state))
		authority().heldUp(*this);
	if(last)
		last->finish(Ended::broken);
}

void Obj::actionComplete()
{
	const auto last = std::exchange(act, nullptr);
	if(last->state == ObjState::eSKILL)
		skillEnded();
	if(last->state == ObjState::eFLOAT)
		refloats.landed();
	whatFollows(*last);
	last->finish(Ended::done);
	did(*last);
	if(brain)
		brain->ended(*last);
}

void Obj::whatFollows(const Act &last)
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
std::string Obj::standMovement() const
{
	std::string scenes;
	if(inScene && inScene->runsOn && (isHuman() || side.type == ObjType::eMonster))
		scenes = "run";
	else if(inScene && inScene->onGuard && isHuman())
		scenes = "fightIdle";
	for(const std::string &look : {standLook, scenes})
		if(!look.empty() && checkAnimation(riding.movement(look)))
			return riding.movement(look);
	return riding.movement("stand");
}

bool Obj::stand(const std::string &movement, bool force)
{
	const std::string look = movement.empty() ? standMovement() : movement;
	if(!force && !canChangeToState(ObjState::eIDLE)) {
		const bool otherLook = state == ObjState::eIDLE && look != lastMovement;
		if(justBegan || !otherLook)
			return false;
	}
	begin(std::make_shared<Stand>(look));
	return true;
}

bool Obj::walkTo(Vec2 to, std::function<void(Ended)> then, bool anywhere, double factor)
{
	const Vec2 way = to - position();
	if(way == Vec2{}) {
		stand();
		if(then)
			then(Ended::done);
		return true;
	}
	const float speed = getCurSpeed() * factor;
	return startWalk({.velocity = way * (speed / way.length()), .to = to, .factor = factor, .anywhere = anywhere},
					 std::move(then));
}

bool Obj::startWalk(const Way &way, std::function<void(Ended)> then)
{
	if(!canChangeToState(ObjState::eWALK))
		steer(way.velocity);
	const auto next = std::make_shared<Walk>(riding.movement("run"), way);
	next->ended = std::move(then);
	return tryTo(next);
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
	ended = true;
	authority().left(*this);
}

bool Obj::lay(double seconds)
{
	return tryTo(std::make_shared<Lay>(seconds));
}

void Obj::setLayTime(double seconds)
{
	if(act && act->layTime)
		act->layTime = seconds;
}

bool Obj::recover()
{
	return tryTo(std::make_shared<Once>(ObjState::eRECOVER, "recover"));
}

void Obj::recoverNow()
{
	if(act && state == ObjState::eRECOVER)
		actionComplete();
}

bool Obj::jump(double howHigh, std::optional<Vec2> to, std::function<void(Ended)> then)
{
	const auto next = std::make_shared<Jump>(howHigh, to);
	next->ended = std::move(then);
	return tryTo(next);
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
	later(seconds, [color, this, mine = ++tints] {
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

void Obj::showSuperBody()
{
	constexpr int GLOW = 2001;
	if(superBody.running() == showsSuperBody || !show())
		return;
	showsSuperBody = !showsSuperBody;
	auto &marks = attachedData<Marks>();
	showsSuperBody ? marks.play(*this, GLOW) : marks.hide(GLOW);
}
