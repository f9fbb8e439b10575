#include "battle/fighter/Obj.h"
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/ResCfg.h"
#include "config/tables/StateMutexCfg.h"
#include "core/Log.h"
#include "scene/Scene.h"
#include "scene/brains/Brain.h"
#include <utility>

namespace {
constexpr ObjType::Value FIGHTERS[] = {ObjType::eRole, ObjType::eMainRole, ObjType::eMonster, ObjType::eEscapeNPC,
									   ObjType::eAssistNPC};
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
	return std::find(std::begin(FIGHTERS), std::end(FIGHTERS), side.type) != std::end(FIGHTERS);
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
	setHp(std::min(attr.hp + by, std::max(attr.hp, attr.hpLim)));
	authority().lifeChanged(*this);
}

void Obj::initAfterResLoaded()
{
	Graph::initAfterResLoaded();
	setCurrentFloatingHeight(height);
	if(state == ObjState::eNone)
		stand({}, true);
}

// ---------------------------------------------------------------- where it is

BattleAuthority &Obj::authority() const
{
	return inScene ? *inScene->authority : the<BattleAuthority>();
}

BattleShow *Obj::show() const
{
	return inScene ? inScene->show : nullptr;
}

void Obj::keepInArea()
{
	if(inScene && !inScene->playsStory && inScene->areas.keepIn(*this))
		heldBack = true;
}

void Obj::setCurrentFloatingHeight(double to)
{
	height = to;
	if(Armature *body = getArmature())
		body->setY(to);
}

Rect Obj::calcBeAtkRect() const
{
	return {position().x + beAtkRect.x, position().y + beAtkRect.y, beAtkRect.width, beAtkRect.height};
}

Rect Obj::ahead(const Rect &relative, bool left) const
{
	const Vec2 at = position();
	return {left ? at.x - relative.right() : at.x + relative.x, at.y + relative.y, relative.width, relative.height};
}

float Obj::getBodyWidthHalf() const
{
	return 0.6f * mRes.mBoundingBoxX;
}

// ---------------------------------------------------------------- its acts

void Obj::step(double dt)
{
	if(chained)
		launchSkillMove(*chained);
	justBegan = false;
	const auto now = act; // what it does may put another in its place
	if(now && now->step(*this, dt) && now == act)
		actionComplete();
}

void Obj::think(double dt)
{
	// Its step may have ended the scene, and a trap never had any life.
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
	return row && (row->allows(next) || (!act && table.getNextState(state) == next));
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
	state = act->state;
	lastMovement = act->movement;
	justBegan = true;
	setBoneAnimationSpeedScale(1);
	const auto now = act;
	now->start(*this);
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
		if(last.state == ObjState::eLAY || (last.state == ObjState::eSKILL && skillMove->hitsItself))
			return death();
		if(last.state == ObjState::eHITTED || last.state == ObjState::eJUMP)
			next = ObjState::eCOLLAPSE;
	}
	if(next == ObjState::eLAY)
		lay(last.layTime.value_or(0));
	else if(next == ObjState::eRECOVER)
		recover();
	else if(next == ObjState::eCOLLAPSE)
		collapseToDeath();
	else
		stand();
}

bool Obj::stand(const std::string &movement, bool force)
{
	const std::string usual = !standLook.empty() && checkAnimation(standLook) ? standLook : "stand";
	const std::string look = movement.empty() ? usual : movement;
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
	const auto next = std::make_shared<Walk>("run", way);
	next->ended = std::move(then);
	return tryTo(next);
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

bool Obj::jump(double howHigh, std::optional<Vec2> to, std::function<void(Ended)> then)
{
	const auto next = std::make_shared<Jump>(howHigh, to);
	next->ended = std::move(then);
	return tryTo(next);
}

void Obj::death()
{
	cclog("dead:%d, tplt:%d", side.id.value(), mTpltID);
	removeSelf();
}
