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
// A fighter who is knocked down slides for SLIDES seconds. Then he stays down for at least LIES_AT_LEAST seconds.
constexpr double SLIDES = 0.75, LIES_AT_LEAST = 0.3;
constexpr float DRIVEN_BACK = 200;
constexpr float SHORTEST_PUSH = 2;

Slide push(const Obj &obj, Vec2 offset, double seconds)
{
	Slide slide;
	if(!obj.getIsBlocking() && seconds > 0 && offset.length() >= SHORTEST_PUSH)
		slide.setDestination(obj.position() + offset, offset.length() / seconds);
	return slide;
}

void beginHitReaction(Obj &obj, const std::shared_ptr<HitReaction> &next)
{
	if(const auto *last = obj.currentActAs<HitReaction>())
		next->hitPosition = last->hitPosition;
	obj.forceAct(next);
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
	BattleShow *const shown = battleShow(); // kept, since a listener of the blow may remove this object from the scene
	if(blow.damage > 0) {
		if(attr.hp > 0) {
			if(shown)
				showHurt(blow);
			changeHp(-blow.damage);
			if(scene())
				scene()->events({EventType::eBattleHit, this, &blow.attacker});
			the<Event>().Trigger(OBJ_BE_ATTACKED, blow.attacker, *this, blow.damage);
			if(shown)
				shown->playHitFeedback(*this, blow);
		}
		reactToBlow(blow);
	}
	if(shown)
		shown->showHitWord(*this, blow.type);
}

void Obj::showHurt(const Blow &blow)
{
	battleShow()->showDamageNumber(*this, blow);
}

// Makes the fighter flinch or fall.
void Obj::reactToBlow(const Blow &blow)
{
	const SkillMoveLevelRow *row = blow.attacker.skillMove ? &blow.attacker.skillMove->row : nullptr;
	const double hold = row ? row->givenOCTime : 0;
	if(&blow.attacker == this || (attr.hp > 0 && hold < 0))
		return;
	if(countHitAndCheckFall())
		return collapse(knockbackOffset(), 1);
	const auto *hurt = currentActAs<Hurt>(); // a second hit keeps the push of the first
	flinch(blow.attacker.hits.hurtSuffix, hurt && hurt->isFlinching() ? hurt->push : Slide(), hold);
}

// Counts hits in a row. Returns true after so many that the fighter falls instead of flinching.
bool Obj::countHitAndCheckFall()
{
	const double limit = the<Registry>().get("battleConf.ObjContinuousBeAtkLim", 0);
	const bool counts = limit > 0 && !riding.mount() && attr.hp > 0 && state != ObjState::eLAY &&
						canChangeToState(ObjState::eHITTED) && !isSuperBody() && isSkillMoveBreakable();
	hitsInRow += counts;
	return counts && hitsInRow >= limit;
}

void Obj::flinch(const std::string &movementSuffix, const Slide &push, double minSeconds)
{
	const bool flinches = canChangeToState(ObjState::eHITTED) && !isSuperBody();
	const bool falls = attr.hp <= 0 && state != ObjState::eFLOAT && state != ObjState::eJUMP;
	if(!flinches && !falls)
		return;
	if(auto *lying = currentActAs<Lay>()) {
		if(attr.hp > 0)
			lying->playHitReaction(*this);
	} else if(attr.hp <= 0)
		collapseToDeath();
	else if(isSkillMoveBreakable()) {
		const std::string own = checkAnimation("hurt" + movementSuffix) ? movementSuffix : "";
		const auto named = [&](const char *name) { return riding.mount() ? riding.addMountSuffix(name) : name + own; };
		beginHitReaction(*this, std::make_shared<Hurt>(named("hurt"), named("hurtToStand"), push, minSeconds));
	}
}

void Obj::demoHurt()
{
	tryAct(std::make_shared<Hurt>("hurt", "hurtToStand", Slide(), 0));
}

void Obj::beatBack(const Obj &attacker, Vec2 offset, double seconds)
{
	const Slide slide = push(*this, offset, seconds);
	if(auto *hurt = currentActAs<Hurt>()) {
		if(hurt->isFlinching() && slide.destination)
			hurt->push = slide;
	} else
		flinch(attacker.hits.hurtSuffix, slide, 0);
	authority().onPushed(*this, attacker, offset, seconds);
}

void Obj::collapse(Vec2 offset, double layTime)
{
	if(riding.mount() || (!canChangeToState(ObjState::eCOLLAPSE) && (act || state != ObjState::eJUMP)))
		return;
	hitsInRow = 0;
	const double lies = std::max(LIES_AT_LEAST, layTime - SLIDES);
	beginHitReaction(*this, std::make_shared<Collapse>(push(*this, offset, SLIDES), lies));
}

Vec2 Obj::knockbackOffset() const
{
	return {isGraphFaceLeft() ? DRIVEN_BACK : -DRIVEN_BACK, 0};
}

void Obj::collapseToDeath()
{
	riding.mount() ? deathOnMount(knockbackOffset()) : collapse(knockbackOffset(), 1);
}

// The rider is thrown off and dies where he lands. The mount runs away.
void Obj::deathOnMount(Vec2 push)
{
	constexpr double RISES = 0.5, HIGH = 200;
	const auto last = riding.offMount();
	floatFly({.riseSeconds = RISES, .height = HIGH, .horizontalDistance = push.x, .affectsDead = true});
	last->rushOut();
}

void Obj::forceDeath()
{
	attr.hp = 0;
	collapseToDeath();
}

bool Obj::floatFly(const Throw &how)
{
	const auto *floats = currentActAs<FloatFly>();
	if(riding.mount() || (attr.hp <= 0 && !how.affectsDead) ||
	   (how.onlyWhileFloating && (!floats || floats->hasLanded())))
		return false;
	if(getIsBlocking() || !canChangeToState(ObjState::eFLOAT))
		return false;
	hitsInRow = 0;
	forceAct(std::make_shared<FloatFly>(how));
	return true;
}

void Obj::pendingDeath(std::function<void()> onDone)
{
	constexpr double AT_ONCE = 0.1, SHOWS = 1, BLINKS = 0.2;
	constexpr int TIMES = 3;
	if(!authority().playsDeathAnimations())
		return onDone();
	if(diesAtOnce)
		return callLater(AT_ONCE, std::move(onDone));
	if(deathEffect > 0) {
		if(battleShow()) {
			setAnimationVisible(false);
			setNameAndSpeechVisible(false);
			attachedData<Marks>().hideAllEffects(); // for example the glow of a rage
			attachedData<Marks>().playEffect(*this, deathEffect);
		}
		return callLater(SHOWS, std::move(onDone));
	}
	if(Armature *body = getArmature()) // only the body blinks: while the object itself is invisible, it can't be hit
		body->run(repeat(TIMES, sequence(::hide(), wait(BLINKS), ::show(), wait(BLINKS))));
	callLater(2 * BLINKS * TIMES, std::move(onDone));
}
