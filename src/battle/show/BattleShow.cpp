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
// Each word has its own place beside or above the body, so that it hides neither the others nor the damage number.
// `offset` is relative to the size of the body.
constexpr struct {
	HitType::Value type;
	void (BattleWordEffect::*play)();
	Vec2 offset;
	float extraHeight;
} HIT_WORDS[] = {
	{HitType::eDodge, &BattleWordEffect::playDodge, {-0.5f, 0}, 0},
	{HitType::eCrit, &BattleWordEffect::playCrit, {0, 1}, 40},
	{HitType::eBlock, &BattleWordEffect::playBlock, {0.5f, 1}, 0},
	{HitType::eBackAtk, &BattleWordEffect::playBackAtk, {-0.5f, 1}, 0},
};

// The resource that an effect displays: the one given in the effect, or else the user's attack light.
int getEffectResId(const DueSkillEffect &due)
{
	const int resId = due.effect.actValue1.at(2);
	return resId > 0 ? resId : due.user.mRes.mAttackLightID;
}

// Objects that stand lower are drawn in front. At the same position, the player's hero is in front.
double calcDepth(const Obj &obj)
{
	constexpr double EXTRA_DEPTH_OF_HERO = 0.1;
	const double extraDepth = obj.getType() == ObjType::eMainRole ? EXTRA_DEPTH_OF_HERO : 0;
	return extraDepth - obj.position().y;
}
}

void BattleShow::onObjJoined(std::shared_ptr<Obj> obj)
{
	if(!obj->parent())
		objects.add(obj, calcDepth(*obj));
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
	for(Obj *obj : scene.getObjs()) {
		const bool isSorted = inAllAreas || scene.areas.isInside(obj->position(), scene.areas.current);
		if(isSorted && obj->depth() != calcDepth(*obj))
			obj->setDepth(calcDepth(*obj));
	}
}

void BattleShow::playSound(const std::string &name)
{
	the<SoundManager>().playEffect("sound/" + name + ".wav");
}

void BattleShow::playEffect(int resId, int movement, const Obj &owner)
{
	const auto effect = SkillEffect::create(resId, {.movement = movement, .removes = true});
	effect->followOrient(owner);
	effect->setPosition(owner.position());
	effects.add(effect);
}

void BattleShow::showFlyingReward(const Obj &from, const Obj &to, std::function<void()> onArrived)
{
	constexpr Vec2 ABOVE_HEAD{0, 180}, CHEST{0, 100};
	const Vec2 receiver = to.position();
	effects.add(createFlyingLight(from.position(), receiver + ABOVE_HEAD, receiver + CHEST, std::move(onArrived)));
}

void BattleShow::showDamageNumber(const Obj &target, const Blow &blow)
{
	constexpr int NUMBER_RES_ID = 114, CRIT_NUMBER_RES_ID = 119;
	const bool isCrit = blow.type == HitType::eCrit;
	const int resId = isCrit ? CRIT_NUMBER_RES_ID : NUMBER_RES_ID;
	const int depth = isCrit ? 1 : 0;
	const float height = float(target.getCurrentFloatingHeight()) + target.getResourceHeight() / 2;
	const auto showNumber = [isCrit, damage = int64_t(std::ceil(blow.damage))](BattleNumNew &number) {
		number.setBattleNumber(damage, isCrit ? "Red" : "White");
		number.start();
	};
	the<EffectMgr>().request<BattleNumNew>(target.position() + Vec2{0, height}, depth, showNumber, resId,
										   blow.attacker.isFaceLeft());
}

void BattleShow::playHitFeedback(const Obj &target, const Blow &blow)
{
	playHurtSound(target);
	if(target.getType() == ObjType::eMainRole || target.getType() == ObjType::eMonster)
		shake(blow.attacker.hits.shake);
}

void BattleShow::playHurtSound(const Obj &fighter)
{
	const int soundNumber = fighter.hurtSoundNumber();
	if(soundNumber > 0)
		playSound("monster/" + std::to_string(soundNumber));
}

void BattleShow::showHitWord(const Obj &target, HitType::Value type)
{
	constexpr int WORDS_RES_ID = 102;
	const Rect body = target.getBoundingBox();
	for(auto &row : HIT_WORDS) {
		if(row.type != type)
			continue;
		const float x = body.width * row.offset.x;
		const float y = body.height * row.offset.y + row.extraHeight + float(target.getCurrentFloatingHeight());
		const auto playWord = [play = row.play](BattleWordEffect &word) { (word.*play)(); };
		the<EffectMgr>().request<BattleWordEffect>(target.position() + Vec2{x, y}, 0, playWord, WORDS_RES_ID);
	}
}

void BattleShow::showTargetEffect(const DueSkillEffect &due, Obj &target)
{
	const int resId = getEffectResId(due);
	if(resId > 0)
		target.attachedData<Marks>().playEffect(target, resId, {.movement = int(due.effect.actValue1.number)});
}

// Null if neither the effect nor its user has a picture.
std::shared_ptr<SkillEffect> BattleShow::createEffect(const DueSkillEffect &due) const
{
	const int resId = getEffectResId(due);
	if(resId <= 0)
		return nullptr;
	const auto effect = SkillEffect::create(resId, {.movement = int(due.effect.actValue1.number), .removes = true});
	effect->setPosition(due.user.position());
	return effect;
}

Node &BattleShow::findLayer(int depth) const
{
	Node *layer = effects.parent() ? effects.parent()->findChild(depth) : nullptr;
	return layer ? *layer : effects;
}

void BattleShow::showSelfEffect(const DueSkillEffect &due)
{
	constexpr int ON_THE_GROUND = 1, IN_FRONT = 2;
	const auto effect = createEffect(due);
	if(!effect)
		return;

	const int place = due.effect.actValue2.number;
	const bool movesWithUser = place != ON_THE_GROUND && place != IN_FRONT;
	if(movesWithUser) {
		effect->setPosition({});
		return due.user.add(effect);
	}
	effect->followOrient(due.user);
	findLayer(place == ON_THE_GROUND ? LayerOrder::eMapLayer : LayerOrder::eEffectLayer).add(effect);
}

// An effect in the scene or over the whole screen. If a bullet is cancelled, its effect is removed, too.
void BattleShow::showEnvironmentEffect(const DueSkillEffect &due)
{
	const auto effect = createEffect(due);
	if(!effect)
		return;

	if(const auto *bullet = dynamic_cast<const Bullet *>(&due.user))
		effect->everyFrame([plan = bullet->bulletPlan(), &effect = *effect](double) {
			if(plan->cancelled)
				effect.remove();
		});

	const bool fillsScreen = due.effect.actValue2.at(3) == 1;
	if(fillsScreen)
		addFullScreenEffect(due, effect);
	else
		addEffectInScene(due, effect);
}

// The effect isn't mirrored with the user, since it contains text.
void BattleShow::addFullScreenEffect(const DueSkillEffect &due, const std::shared_ptr<SkillEffect> &effect)
{
	effect->setScale(sceneScale());
	const SkillValue &place = due.effect.actValue2;
	const bool isAmongFighters = place.list.size() >= 4;
	if(isAmongFighters) {
		effect->setPosition(due.user.scene()->visibleRect.middle());
		return objects.add(effect, -place.at(4));
	}
	const Size screen = the<Theatre>().visibleSize();
	effect->setPosition(Rect{0, 0, screen.width, screen.height}.middle());
	the<Theatre>().stage()->add(effect, LayerOrder::eFullScreenEffect);
}

void BattleShow::addEffectInScene(const DueSkillEffect &due, const std::shared_ptr<SkillEffect> &effect)
{
	effect->followOrient(due.user);
	const SkillValue &place = due.effect.actValue2;
	const float forward = place.number, up = place.at(2);
	effect->setPosition(due.user.position() + Vec2{due.user.isFaceLeft() ? -forward : forward, up});
	const bool isAmongFighters = place.list.size() >= 4;
	if(isAmongFighters)
		objects.add(effect, calcDepth(due.user) - place.at(4));
	else
		effects.add(effect);
}

// ---------------------------------------------------------------- the screen

float BattleShow::sceneScale() const
{
	return objects.parent() ? objects.parent()->scaleY() : 1;
}

// Only one shake at a time; others are ignored meanwhile. The scenery ends at the upper edge of the screen. So it is
// stretched while it drops, since a dark line would appear above it otherwise.
void BattleShow::shake(double pixels)
{
	constexpr double SECONDS_DOWN = 0.05, SECONDS_UP = 0.05;
	if(!shakenNode || shakenNode->hasActions() || pixels <= 0)
		return;

	const float drop = pixels * sceneScale();
	const float stretch = 1 + 2 * drop / shakenNode->size().height; // twice, because only one half grows upwards
	shakenNode->run(sequence(parallel(moveBy(SECONDS_DOWN, {0, -drop}), scaleTo(SECONDS_DOWN, 1, stretch)),
							 parallel(moveBy(SECONDS_UP, {0, drop}), scaleTo(SECONDS_UP, 1, 1))));
}

void BattleShow::zoomBriefly()
{
	if(shakenNode && !shakenNode->hasActions())
		shakenNode->run(sequence(scaleTo(0.1, 1.1f), scaleTo(0.1, 1), scaleTo(0.05, 1.05f), scaleTo(0.05, 1)));
}
