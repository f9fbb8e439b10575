#include "battle/show/BattleShow.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleNumNew.h"
#include "battle/show/BattleWordEffect.h"
#include "battle/show/EffectMgr.h"
#include "battle/show/HitBoxes.h"
#include "battle/show/Marks.h"
#include "battle/show/SceneEffect.h"
#include "battle/show/SkillEffect.h"
#include "battle/skill/Bullet.h"
#include "battle/skill/Targets.h"
#include "config/GameCfg.h"
#include "config/tables/ResCfg.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "scene/Scene.h"

namespace {
constexpr int WORDS = 102, NUMBER = 114, CRIT_NUMBER = 119; // ids of resources

// Each word has its own place beside or above the body, so that it hides neither the others nor the damage number.
// `off` is relative to the size of the body.
constexpr struct {
	HitType::Value type;
	void (BattleWordEffect::*play)();
	Vec2 off;
	float above;
} HIT_WORDS[] = {
	{HitType::eDodge, &BattleWordEffect::playDodge, {-0.5f, 0}, 0},
	{HitType::eCrit, &BattleWordEffect::playCrit, {0, 1}, 40},
	{HitType::eBlock, &BattleWordEffect::playBlock, {0.5f, 1}, 0},
	{HitType::eBackAtk, &BattleWordEffect::playBackAtk, {-0.5f, 1}, 0},
};

// The resource that an effect displays: the one given in the effect, or else the user's attack light.
int pictureOf(const DueSkillEffect &due)
{
	const int named = due.effect.actValue1.at(2);
	return named > 0 ? named : due.user.mRes.mAttackLightID;
}

// Objects that stand lower are drawn in front. At the same position, the player's hero is in front.
double depthOf(const Obj &obj)
{
	constexpr double HIMSELF = 0.1;
	return (obj.getType() == ObjType::eMainRole ? HIMSELF : 0) - obj.position().y;
}
}

void BattleShow::onObjJoined(std::shared_ptr<Obj> obj)
{
	if(!obj->parent())
		objects.add(obj, depthOf(*obj));
	if(the<GameCfg>().skillDebug)
		showHitBox(*obj);
}

void BattleShow::onSkillMoveLaunched(const Obj &obj)
{
	if(the<GameCfg>().skillDebug)
		showAtkRect(effects, obj);
}

void BattleShow::sortObjectsByDepth(const Scene &scene, bool inAllAreas)
{
	for(Obj *obj : scene.getObjs())
		if((inAllAreas || scene.areas.isInside(obj->position(), scene.areas.current)) && obj->depth() != depthOf(*obj))
			obj->setDepth(depthOf(*obj));
}

void BattleShow::playSound(const std::string &name)
{
	the<SoundManager>().playEffect("sound/" + name + ".wav");
}

void BattleShow::playEffect(int resId, int movement, const Obj &where)
{
	const auto effect = SkillEffect::create(resId, {.movement = movement, .removes = true});
	effect->followOrient(where);
	effect->setPosition(where.position());
	effects.add(effect);
}

void BattleShow::showFlyingReward(const Obj &from, const Obj &to, std::function<void()> onArrived)
{
	constexpr Vec2 OVER_HIM{0, 180}, INTO_HIM{0, 100};
	const Vec2 him = to.position();
	effects.add(createFlyingLight(from.position(), him + OVER_HIM, him + INTO_HIM, std::move(onArrived)));
}

void BattleShow::showDamageNumber(const Obj &target, const Blow &blow)
{
	const bool crit = blow.type == HitType::eCrit;
	const Vec2 at =
		target.position() + Vec2{0, float(target.getCurrentFloatingHeight()) + target.getResourceHeight() / 2};
	the<EffectMgr>().request<BattleNumNew>(
		at, crit ? 1 : 0,
		[crit, damage = int64_t(std::ceil(blow.damage))](BattleNumNew &number) {
			number.setBattleNumber(damage, crit ? "Red" : "White");
			number.start();
		},
		crit ? CRIT_NUMBER : NUMBER, blow.attacker.isFaceLeft());
}

void BattleShow::playHitFeedback(const Obj &target, const Blow &blow)
{
	playHurtSound(target);
	if(target.getType() == ObjType::eMainRole || target.getType() == ObjType::eMonster)
		shake(blow.attacker.hits.shake);
}

void BattleShow::playHurtSound(const Obj &fighter)
{
	if(const int id = fighter.hurtSoundNumber(); id > 0)
		playSound("monster/" + std::to_string(id));
}

void BattleShow::showHitWord(const Obj &target, HitType::Value type)
{
	const Rect body = target.getBoundingBox();
	for(auto &it : HIT_WORDS)
		if(it.type == type) {
			const Vec2 off{body.width * it.off.x,
						   body.height * it.off.y + it.above + float(target.getCurrentFloatingHeight())};
			the<EffectMgr>().request<BattleWordEffect>(
				target.position() + off, 0, [play = it.play](BattleWordEffect &word) { (word.*play)(); }, WORDS);
		}
}

void BattleShow::showTargetEffect(const DueSkillEffect &due, Obj &target)
{
	if(const int resId = pictureOf(due); resId > 0)
		target.attachedData<Marks>().playEffect(target, resId, {.movement = int(due.effect.actValue1.number)});
}

// Null if neither the effect nor its user has a picture.
std::shared_ptr<SkillEffect> BattleShow::createEffect(const DueSkillEffect &due) const
{
	const int resId = pictureOf(due);
	if(resId <= 0)
		return nullptr;
	const auto made = SkillEffect::create(resId, {.movement = int(due.effect.actValue1.number), .removes = true});
	made->setPosition(due.user.position());
	return made;
}

Node &BattleShow::findLayer(int depth) const
{
	Node *found = effects.parent() ? effects.parent()->findChild(depth) : nullptr;
	return found ? *found : effects;
}

void BattleShow::showSelfEffect(const DueSkillEffect &due)
{
	constexpr int ON_THE_GROUND = 1, IN_FRONT = 2;
	const auto effect = createEffect(due);
	if(!effect)
		return;
	const int where = due.effect.actValue2.number;
	if(where != ON_THE_GROUND && where != IN_FRONT) { // the effect moves along with the user
		effect->setPosition({});
		return due.user.add(effect);
	}
	effect->followOrient(due.user);
	findLayer(where == ON_THE_GROUND ? LayerOrder::eMapLayer : LayerOrder::eEffectLayer).add(effect);
}

// An effect in the scene or over the whole screen. If a bullet is cancelled, its effect is removed, too.
void BattleShow::showEnvironmentEffect(const DueSkillEffect &due)
{
	const auto effect = createEffect(due);
	if(!effect)
		return;
	const SkillValue &where = due.effect.actValue2;
	const bool fullScreen = where.at(3) == 1;
	if(fullScreen)
		effect->setScale(sceneScale()); // not mirrored with the user, since it contains text
	else
		effect->followOrient(due.user);
	if(const auto *bullet = dynamic_cast<const Bullet *>(&due.user))
		for(auto &plan : due.move.bullets)
			if(plan.get() == &bullet->bulletPlan())
				effect->everyFrame([plan, &effect = *effect](double) {
					if(plan->cancelled)
						effect.remove();
				});
	const bool amongFighters = where.list.size() >= 4;
	const double depth = where.at(4);
	if(fullScreen) {
		if(amongFighters) {
			effect->setPosition(due.user.scene()->visibleRect.middle());
			return objects.add(effect, -depth);
		}
		effect->setPosition(
			Rect{0, 0, the<Theatre>().visibleSize().width, the<Theatre>().visibleSize().height}.middle());
		return the<Theatre>().stage()->add(effect, LayerOrder::eFullScreenEffect);
	}
	const float dx = where.number;
	effect->setPosition(due.user.position() + Vec2{due.user.isFaceLeft() ? -dx : dx, float(where.at(2))});
	if(amongFighters)
		objects.add(effect, depthOf(due.user) - depth);
	else
		effects.add(effect);
}

// ---------------------------------------------------------------- the screen

float BattleShow::sceneScale() const
{
	return objects.parent() ? objects.parent()->scaleY() : 1;
}

// Only one shake at a time; others are ignored meanwhile.
void BattleShow::shake(double pixels)
{
	constexpr double THERE = 0.05; // seconds for the way out; the way back takes as long
	if(!shakenNode || shakenNode->hasActions() || pixels <= 0)
		return;
	const Vec2 down{0, float(-pixels) * sceneScale()};
	shakenNode->run(sequence(moveBy(THERE, down), moveBy(THERE, down * -1)));
}

void BattleShow::zoomBriefly()
{
	if(shakenNode && !shakenNode->hasActions())
		shakenNode->run(sequence(scaleTo(0.1, 1.1f), scaleTo(0.1, 1), scaleTo(0.05, 1.05f), scaleTo(0.05, 1)));
}
