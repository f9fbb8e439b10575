// Obj: being hit.
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "battle/show/Marks.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "core/FunctionMonitor.h"
#include "engine/Action.h"
#include "scene/Scene.h"
#include "scene/actors/Mount.h"

namespace {
// seconds of a knock-down: the slide, and the minimum time on the ground
constexpr double SLIDES = 0.75, LIES_AT_LEAST = 0.3;
constexpr float DRIVEN_BACK = 200;
constexpr float SHORTEST_PUSH = 2;

Slide push(const Obj &obj, Vec2 offset, double seconds)
{
	Slide slide;
	if(!obj.getIsBlocking() && seconds > 0 && offset.length() >= SHORTEST_PUSH)
		slide.head(obj.position() + offset, offset.length() / seconds);
	return slide;
}

void strike(Obj &obj, const std::shared_ptr<Struck> &next)
{
	if(const auto *last = obj.actsAs<Struck>())
		next->at = last->at;
	obj.begin(next);
}
}

void Obj::beAtk(const Blow &blow)
{
	const Monitored here("Obj::beAtk");
	if(isResLoaded())
		takeBlow(blow);
}

void Obj::takeBlow(const Blow &blow)
{
	BattleShow *const shown = show(); // kept, since a listener of the blow may remove this object from the scene
	if(blow.damage > 0) {
		if(attr.hp > 0) {
			if(shown)
				showHurt(blow);
			changeHp(-blow.damage);
			if(scene())
				scene()->events({EventType::eBattleHit, this, &blow.attacker});
			the<Event>().Trigger(OBJ_BE_ATTACKED, blow.attacker, *this, blow.damage);
			if(shown)
				shown->hurt(*this, blow);
		}
		react(blow);
	}
	if(shown)
		shown->word(*this, blow.type);
}

void Obj::showHurt(const Blow &blow)
{
	show()->number(*this, blow);
}

// Makes the fighter flinch or fall.
void Obj::react(const Blow &blow)
{
	const SkillMoveLevelRow *row = blow.attacker.skillMove ? &blow.attacker.skillMove->row : nullptr;
	const double hold = row ? row->givenOCTime : 0;
	if(&blow.attacker == this || (attr.hp > 0 && hold < 0))
		return;
	if(countFlinch())
		return collapse(backwards(), 1);
	const auto *hurt = actsAs<Hurt>(); // a second hit keeps the push of the first
	flinch(blow.attacker.hits.hurtSuffix, hurt && hurt->inProgress() ? hurt->push : Slide(), hold);
}

// Counts hits in a row. Returns true after so many that the fighter falls instead of flinching.
bool Obj::countFlinch()
{
	const double limit = the<Registry>().get("battleConf.ObjContinuousBeAtkLim", 0);
	const bool counts = limit > 0 && !riding.mount() && attr.hp > 0 && state != ObjState::eLAY &&
						canChangeToState(ObjState::eHITTED) && !isSuperBody() && isSkillMoveBreakable();
	flinches += counts;
	return counts && flinches >= limit;
}

void Obj::flinch(const std::string &suffix, const Slide &push, double hold)
{
	const bool flinches = canChangeToState(ObjState::eHITTED) && !isSuperBody();
	const bool falls = attr.hp <= 0 && state != ObjState::eFLOAT && state != ObjState::eJUMP;
	if(!flinches && !falls)
		return;
	if(auto *lying = actsAs<Lay>()) {
		if(attr.hp > 0)
			lying->hurt(*this);
	} else if(attr.hp <= 0)
		collapseToDeath();
	else if(isSkillMoveBreakable()) {
		const std::string own = checkAnimation("hurt" + suffix) ? suffix : "";
		const auto named = [&](const char *name) { return riding.mount() ? riding.movement(name) : name + own; };
		strike(*this, std::make_shared<Hurt>(named("hurt"), named("hurtToStand"), push, hold));
	}
}

void Obj::demoHurt()
{
	tryTo(std::make_shared<Hurt>("hurt", "hurtToStand", Slide(), 0));
}

void Obj::beatBack(const Obj &attacker, Vec2 offset, double seconds)
{
	const Slide slide = push(*this, offset, seconds);
	if(auto *hurt = actsAs<Hurt>()) {
		if(hurt->inProgress() && slide.to)
			hurt->push = slide;
	} else
		flinch(attacker.hits.hurtSuffix, slide, 0);
	authority().pushed(*this, attacker, offset, seconds);
}

void Obj::collapse(Vec2 offset, double layTime)
{
	if(riding.mount() || (!canChangeToState(ObjState::eCOLLAPSE) && (act || state != ObjState::eJUMP)))
		return;
	flinches = 0;
	const double lies = std::max(LIES_AT_LEAST, layTime - SLIDES);
	strike(*this, std::make_shared<Collapse>(push(*this, offset, SLIDES), lies));
}

Vec2 Obj::backwards() const
{
	return {isGraphFaceLeft() ? DRIVEN_BACK : -DRIVEN_BACK, 0};
}

void Obj::collapseToDeath()
{
	riding.mount() ? deathOnMount(backwards()) : collapse(backwards(), 1);
}

// The rider is thrown off and dies where he lands. The mount runs away.
void Obj::deathOnMount(Vec2 push)
{
	constexpr double RISES = 0.5, HIGH = 200;
	const auto last = riding.offMount();
	floatFly({.rise = RISES, .height = HIGH, .drift = push.x, .evenDead = true});
	last->rushOut();
}

void Obj::forceDeath()
{
	attr.hp = 0;
	collapseToDeath();
}

bool Obj::floatFly(const Throw &how)
{
	const auto *floats = actsAs<FloatFly>();
	if(riding.mount() || (attr.hp <= 0 && !how.evenDead) || (how.again && (!floats || floats->landed())))
		return false;
	if(getIsBlocking() || !canChangeToState(ObjState::eFLOAT))
		return false;
	flinches = 0;
	begin(std::make_shared<FloatFly>(how));
	return true;
}

void Obj::pendingDeath(std::function<void()> then)
{
	constexpr double AT_ONCE = 0.1, SHOWS = 1, BLINKS = 0.2;
	constexpr int TIMES = 3;
	if(!authority().deathsTakeTime())
		return then();
	if(diesAtOnce)
		return later(AT_ONCE, std::move(then));
	if(deathEffect > 0) {
		if(show()) {
			setAnimationVisible(false);
			setWordsVisible(false);
			attachedData<Marks>().hideAll(); // for example the glow of a rage
			attachedData<Marks>().play(*this, deathEffect);
		}
		return later(SHOWS, std::move(then));
	}
	if(Armature *body = getArmature()) // only the body, since an invisible object can't be hit
		body->run(repeat(TIMES, sequence(::hide(), wait(BLINKS), ::show(), wait(BLINKS))));
	later(2 * BLINKS * TIMES, std::move(then));
}
