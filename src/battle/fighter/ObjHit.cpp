// Obj: what a blow does to it.
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "scene/Scene.h"

namespace {
constexpr double SLIDES = 0.75, LIES_AT_LEAST = 0.3; // seconds of a knock-down
constexpr float DRIVEN_BACK = 200;
constexpr float SHORTEST_PUSH = 2;

Slide push(const Obj &obj, Vec2 offset, double seconds)
{
	Slide slide;
	if(seconds > 0 && offset.length() >= SHORTEST_PUSH)
		slide.head(obj.position() + offset, offset.length() / seconds);
	return slide;
}
}

void Obj::beAtk(const Blow &blow)
{
	if(isResLoaded())
		takeBlow(blow);
}

void Obj::takeBlow(const Blow &blow)
{
	BattleShow *const shown = show(); // also when somebody who hears of the blow takes it out of the scene
	if(blow.damage > 0) {
		if(attr.hp > 0) {
			if(shown)
				shown->number(*this, blow);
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

// With its body.
void Obj::react(const Blow &blow)
{
	const SkillMoveLevelRow *row = blow.attacker.skillMove ? &blow.attacker.skillMove->row : nullptr;
	const double hold = row ? row->givenOCTime : 0;
	if(&blow.attacker == this || (attr.hp > 0 && hold < 0))
		return;
	if(countFlinch())
		return collapse(backwards(), 1);
	const auto *hurt = actsAs<Hurt>(); // a second hit goes on with the push of the first
	flinch(blow.attacker.hits.hurtSuffix, hurt && hurt->inProgress() ? hurt->push : Slide(), hold);
}

// Too many in a row throw it down instead.
bool Obj::countFlinch()
{
	const double limit = the<Registry>().get("battleConf.ObjContinuousBeAtkLim", 0);
	const bool counts = limit > 0 && attr.hp > 0 && state != ObjState::eLAY && canChangeToState(ObjState::eHITTED) &&
						!isSuperBody() && isSkillMoveBreakable();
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
	else if(isSkillMoveBreakable())
		begin(std::make_shared<Hurt>(checkAnimation("hurt" + suffix) ? suffix : "", push, hold));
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
	if(!canChangeToState(ObjState::eCOLLAPSE) && (act || state != ObjState::eJUMP))
		return;
	flinches = 0;
	begin(std::make_shared<Collapse>(push(*this, offset, SLIDES), std::max(LIES_AT_LEAST, layTime - SLIDES)));
}

Vec2 Obj::backwards() const
{
	return {isGraphFaceLeft() ? DRIVEN_BACK : -DRIVEN_BACK, 0};
}

void Obj::collapseToDeath()
{
	collapse(backwards(), 1);
}

void Obj::forceDeath()
{
	attr.hp = 0;
	collapseToDeath();
}

bool Obj::floatFly(const Throw &how)
{
	const auto *floats = actsAs<FloatFly>();
	if((attr.hp <= 0 && !how.evenDead) || (how.again && (!floats || floats->landed())))
		return false;
	if(!canChangeToState(ObjState::eFLOAT))
		return false;
	flinches = 0;
	begin(std::make_shared<FloatFly>(how));
	return true;
}
