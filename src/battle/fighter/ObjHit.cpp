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
// Turns blows into lost life and visible reactions. `beAtk` hands a blow to `takeBlow`, which
// takes the life, tells the listeners and then lets `reactToBlow` choose between a flinch and a
// fall. These reactions begin with `forceAct`, so `flinch`, `collapse` and `floatFly` check the
// state table themselves first. `hitsInRow` links successive blows: hits that could cause a flinch
// raise it, and a fall or flight sets it back to 0. A fighter without life goes through
// `collapseToDeath`, which throws a rider off his mount and lets others collapse.
Slide createPush(const Obj &obj, Vec2 offset, double seconds)
{
	constexpr float MIN_PUSH_LENGTH = 2;
	Slide slide;
	// Otherwise the slide keeps no destination, which `beatBack` tests. An offset of 200 in 0.75
	// seconds gives a speed of about 267.
	if(!obj.getIsBlocking() && seconds > 0 && offset.length() >= MIN_PUSH_LENGTH)
		slide.setDestination(obj.position() + offset, offset.length() / seconds);
	return slide;
}

void beginHitReaction(Obj &obj, const std::shared_ptr<HitReaction> &newReaction)
{
	// Has to happen before `forceAct`, which replaces the act that holds the old position.
	if(const auto *oldReaction = obj.currentActAs<HitReaction>())
		newReaction->hitPosition = oldReaction->hitPosition;
	obj.forceAct(newReaction);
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
	BattleShow *const show = battleShow(); // kept, since a listener of the blow may remove this object from the scene
	if(blow.damage > 0) {
		// A body without life loses nothing more, but the blow still reaches `reactToBlow`, so it
		// can still fall.
		if(attr.hp > 0) {
			if(show)
				showHurt(blow);
			// Changes nothing if a server decides the battle, yet the events and the reaction
			// below still follow.
			changeHp(-blow.damage);
			if(scene())
				scene()->events({EventType::eBattleHit, this, &blow.attacker});
			the<Event>().Trigger(OBJ_BE_ATTACKED, blow.attacker, *this, blow.damage);
			if(show)
				show->playHitFeedback(*this, blow);
		}
		reactToBlow(blow);
	}
	// Also reached with a damage of 0, which skips the loss of life and the reaction.
	if(show)
		show->showHitWord(*this, blow.type);
}

void Obj::showHurt(const Blow &blow)
{
	battleShow()->showDamageNumber(*this, blow);
}

// Makes the fighter flinch or fall.
void Obj::reactToBlow(const Blow &blow)
{
	const SkillMoveLevelRow *row = blow.attacker.skillMove ? &blow.attacker.skillMove->row : nullptr;
	const double flinchSeconds = row ? row->givenOCTime : 0; // negative if the move doesn't make its targets flinch
	// A negative time spares only the living. A fighter whose life has just run out goes on, so
	// that he falls.
	if(&blow.attacker == this || (attr.hp > 0 && flinchSeconds < 0))
		return;
	// With a limit of 5, four hits lead to a flinch and the fifth to a fall, for which `collapse`
	// restarts the count.
	if(countHitAndCheckFall())
		return collapse(knockbackOffset(), 1);

	const auto *hurt = currentActAs<Hurt>();
	const bool isAlreadyFlinching = hurt && hurt->isFlinching();
	const Slide push = isAlreadyFlinching ? hurt->push : Slide(); // a second hit keeps the push of the first
	flinch(blow.attacker.hits.hurtSuffix, push, flinchSeconds);
}

// Counts hits in a row. Returns true after so many that the fighter falls instead of flinching.
bool Obj::countHitAndCheckFall()
{
	const double limit = the<Registry>().get("battleConf.ObjContinuousBeAtkLim", 0);
	if(limit <= 0)
		return false;
	const bool canFall = !riding.mount() && attr.hp > 0 && state != ObjState::eLAY;
	// Hits that couldn't interrupt the fighter aren't counted, so they don't add up to a fall
	// during a super body.
	const bool canFlinch = canChangeToState(ObjState::eHITTED) && !isSuperBody() && isSkillMoveBreakable();
	if(!canFall || !canFlinch)
		return false;
	hitsInRow++;
	return hitsInRow >= limit;
}

void Obj::flinch(const std::string &movementSuffix, const Slide &push, double minSeconds)
{
	const bool flinches = canChangeToState(ObjState::eHITTED) && !isSuperBody();
	// Lets a fighter without life pass even if a super body or the state table rules out a flinch,
	// but not while he is in the air.
	const bool falls = attr.hp <= 0 && state != ObjState::eFLOAT && state != ObjState::eJUMP;
	if(!flinches && !falls)
		return;

	// Someone on the ground keeps his current act. Without life he doesn't even show a reaction.
	if(auto *lying = currentActAs<Lay>()) {
		if(attr.hp > 0)
			lying->playHitReaction(*this);
	} else if(attr.hp <= 0)
		collapseToDeath();
	else if(isSkillMoveBreakable()) {
		// A body without the special animation uses plain "hurt". The same suffix then serves for
		// "hurtToStand", and a rider gets the mount's suffix instead.
		const std::string usedSuffix = checkAnimation("hurt" + movementSuffix) ? movementSuffix : "";
		const auto addSuffix = [&](const char *movement) {
			return riding.mount() ? riding.addMountSuffix(movement) : movement + usedSuffix;
		};
		beginHitReaction(*this, std::make_shared<Hurt>(addSuffix("hurt"), addSuffix("hurtToStand"), push, minSeconds));
	}
}

void Obj::demoHurt()
{
	tryAct(std::make_shared<Hurt>("hurt", "hurtToStand", Slide(), 0));
}

void Obj::beatBack(const Obj &attacker, Vec2 offset, double seconds)
{
	const Slide slide = createPush(*this, offset, seconds);
	// A running flinch isn't restarted and only gets the new push. If there is no push, it keeps
	// the old one.
	if(auto *hurt = currentActAs<Hurt>()) {
		if(hurt->isFlinching() && slide.destination)
			hurt->push = slide;
	} else
		flinch(attacker.hits.hurtSuffix, slide, 0);
	authority().onPushed(*this, attacker, offset, seconds);
}

void Obj::collapse(Vec2 offset, double layTime)
{
	constexpr double SLIDE_SECONDS = 0.75, MIN_LAY_SECONDS = 0.3;
	// The state can still be eJUMP after the act has ended. The fighter may then collapse even if
	// the table forbids it.
	const bool hasJustLanded = !act && state == ObjState::eJUMP;
	if(riding.mount() || (!canChangeToState(ObjState::eCOLLAPSE) && !hasJustLanded))
		return;

	hitsInRow = 0;
	// `layTime` includes the slide: 2 seconds leave 1.25 on the ground, while 1 second would leave
	// 0.25 and is raised to 0.3.
	const double laySeconds = std::max(MIN_LAY_SECONDS, layTime - SLIDE_SECONDS);
	const Slide push = createPush(*this, offset, SLIDE_SECONDS);
	beginHitReaction(*this, std::make_shared<Collapse>(push, laySeconds));
}

Vec2 Obj::knockbackOffset() const
{
	constexpr float DISTANCE = 200;
	// Points backwards, against the direction of the visible body, wherever the attacker stands.
	return {isGraphFaceLeft() ? DISTANCE : -DISTANCE, 0};
}

void Obj::collapseToDeath()
{
	if(riding.mount())
		deathOnMount(knockbackOffset());
	else
		collapse(knockbackOffset(), 1);
}

// The rider is thrown off and dies where he lands. The mount runs away.
void Obj::deathOnMount(Vec2 push)
{
	// Has to come before `floatFly`, which refuses riders. The mount is kept here because it is
	// still needed after the separation.
	const auto mount = riding.offMount();
	floatFly({.riseSeconds = 0.5, .height = 200, .horizontalDistance = push.x, .affectsDead = true});
	mount->rushOut();
}

void Obj::forceDeath()
{
	attr.hp = 0;
	collapseToDeath();
}

bool Obj::floatFly(const Throw &how)
{
	const auto *flight = currentActAs<FloatFly>();
	// A flight that has landed no longer counts as floating, although its act is still running.
	const bool isFloating = flight && !flight->hasLanded();
	if(how.onlyWhileFloating && !isFloating)
		return false;
	if(attr.hp <= 0 && !how.affectsDead)
		return false;
	if(riding.mount() || getIsBlocking() || !canChangeToState(ObjState::eFLOAT))
		return false;

	hitsInRow = 0;
	forceAct(std::make_shared<FloatFly>(how));
	return true;
}

void Obj::pendingDeath(std::function<void()> onDone)
{
	constexpr double SHORT_DELAY = 0.1, EFFECT_SECONDS = 1;
	// Here `onDone` runs within this call. On the other paths it comes later, and not at all if
	// the object has left the scene.
	if(!authority().playsDeathAnimations())
		return onDone();
	if(diesAtOnce)
		return callLater(SHORT_DELAY, std::move(onDone));

	if(deathEffect > 0) {
		if(battleShow()) {
			setAnimationVisible(false);
			setNameAndSpeechVisible(false);
			attachedData<Marks>().hideAllEffects(); // for example the glow of a rage
			attachedData<Marks>().playEffect(*this, deathEffect);
		}
		// Waits even if nothing is displayed, so death takes the same game time without a window.
		return callLater(EFFECT_SECONDS, std::move(onDone));
	}

	constexpr double BLINK_PHASE_SECONDS = 0.2;
	constexpr int BLINK_COUNT = 3;
	if(Armature *body = getArmature()) // only the body blinks: while the object itself is invisible, it can't be hit
		body->run(
			repeat(BLINK_COUNT, sequence(::hide(), wait(BLINK_PHASE_SECONDS), ::show(), wait(BLINK_PHASE_SECONDS))));
	// Matches the blinking: 2 * 0.2 * 3 = 1.2 seconds. It also runs if there is no body to blink.
	callLater(2 * BLINK_PHASE_SECONDS * BLINK_COUNT, std::move(onDone));
}
