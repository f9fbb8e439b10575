#include "battle/skill/SkillEffects.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Acts.h"
#include "battle/fighter/Obj.h"
#include "battle/fighter/RemoteWalk.h"
#include "battle/show/BattleShow.h"
#include "battle/skill/Damage.h"
#include "battle/skill/SkillMove.h"
#include "battle/skill/Summons.h"
#include "config/Registry.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "features/qte/QTEController.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"

using enum SkillEffectType::Value;

namespace {
// Turns an offset so that a positive x points forward for the user.
Vec2 forward(const Obj &user, Vec2 way)
{
	return {user.isFaceLeft() ? -way.x : way.x, way.y};
}

Vec2 listed(const SkillValue &value)
{
	return {float(value.number), float(value.at(2))}; // `number` is the first item of the list
}

// Turns the target towards the user.
void face(Obj &target, const Obj &user)
{
	target.setOrient(user.isFaceLeft() ? ObjOrientation::eRight : ObjOrientation::eLeft);
}

// ---------------------------------------------------------------- blows

// The user itself, or the fighter who shot the bullet. Null if he has left.
Obj *fighterOf(Obj &user)
{
	if(user.getType() != ObjType::eFlyEffect)
		return &user;
	return user.scene() ? user.scene()->findObj(user.side.owner) : nullptr;
}

void powerAttack(const SkillPoint &at)
{
	TargetFilters filters = at.effect.targetFilters;
	filters.add('G'); // super bodies don't fall, but take damage
	const bool bullet = at.user.getType() == ObjType::eFlyEffect; // a bullet never hits its own fighter
	at.move.hitsItself = at.move.hitsItself || (!bullet && filters.has('D'));
	const AttackPower power{at.effect.actValue1.number, at.effect.actValue2.number, at.move.row.level};
	bool struck = false;
	for(Obj *target : targetsOf(at, filters)) {
		if(at.user.dodges.has(target->getInstID()))
			continue;
		Hit hit;
		if(target->attr.hp > 0) {
			hit = rollHit(at.user.attr, target->attr, power, the<GameRandom>());
			if(hit.type == HitType::eDodge)
				at.user.dodges.add(target->getInstID());
			else
				struck = true;
		}
		target->beAtk({at.user, hit.type, hit.damage});
	}
	if(!struck)
		return;
	if(Obj *fighter = fighterOf(at.user))
		fighter->hitEnemy();
	if(BattleShow *show = at.user.show(); show && at.user.hits.sound > 0)
		show->sound("skill/" + std::to_string(at.user.hits.sound));
}

// Throws the target up and, if the effect says so, away from the user.
bool throwUp(const SkillPoint &at, Obj &target, bool again)
{
	const Vec2 heightAndDrift = listed(at.effect.actValue1);
	Throw how{.rise = at.effect.actValue2.number, .height = heightAndDrift.x, .again = again};
	if(heightAndDrift.y) {
		face(target, at.user);
		how.drift = forward(at.user, {heightAndDrift.y, 0}).x;
	}
	const bool flies = target.floatFly(how);
	if(flies && !again)
		at.user.authority().thrownUp(target, how);
	return flies;
}

void upturn(const SkillPoint &at)
{
	if(at.user.authority().decides())
		for(Obj *target : undodged(at))
			throwUp(at, *target, false);
}

void refloat(const SkillPoint &at)
{
	const int skill = at.move.row.skill_id, limit = the<SkillCfg>().getSkillRefloatLimit(skill);
	for(Obj *target : undodged(at))
		if(target->getState() == ObjState::eFLOAT && target->refloats.allows(skill, limit) &&
		   throwUp(at, *target, true))
			target->refloats.count(skill, limit);
}

void knockDown(const SkillPoint &at)
{
	for(Obj *target : undodged(at)) {
		face(*target, at.user);
		target->collapse(forward(at.user, {float(at.effect.actValue2.number), 0}), at.effect.actValue1.number);
		if(auto *fall = target->actsAs<Collapse>())
			fall->bySkill = true;
	}
}

void drive(const SkillPoint &at, Obj &target, Vec2 way)
{
	if(!target.attachedData<ToldPush>().runs.running()) // else the server has already pushed the target
		target.beatBack(at.user, way, at.effect.actValue2.number);
}

void targetMove(const SkillPoint &at)
{
	for(Obj *target : undodged(at))
		drive(at, *target, forward(at.user, listed(at.effect.actValue1)));
}

void pushTarget(const SkillPoint &at)
{
	const float line = at.user.position().x + forward(at.user, {float(at.effect.actValue1.number), 0}).x;
	for(Obj *target : undodged(at))
		drive(at, *target, {line - target->position().x, 0});
}

void layTime(const SkillPoint &at)
{
	for(Obj *target : targetsOf(at))
		target->setLayTime(at.effect.actValue1.number);
}

void lock(const SkillPoint &at, Obj &who)
{
	who.moveLock.extend(at.effect.actValue1.number);
	who.attackLock.extend(at.effect.actValue2.number);
}

void lockTargets(const SkillPoint &at)
{
	for(Obj *target : undodged(at))
		lock(at, *target);
}

// ---------------------------------------------------------------- effects on the user

void lockItself(const SkillPoint &at)
{
	lock(at, at.user);
}

void superBody(const SkillPoint &at)
{
	at.user.superBody.extend(at.effect.actValue1.number);
}

void invulnerable(const SkillPoint &at)
{
	at.user.invulnerable.extend(at.effect.actValue1.number);
}

void hurtMovement(const SkillPoint &at)
{
	at.user.hits.hurtSuffix = at.effect.actValue1.text();
}

void hitSound(const SkillPoint &at)
{
	at.user.hits.sound = at.effect.actValue1.number;
}

void hitShake(const SkillPoint &at)
{
	at.user.hits.shake = at.effect.actValue1.number;
}

void cancelBullets(const SkillPoint &at)
{
	at.move.cancelBullets();
}

void selfMove(const SkillPoint &at)
{
	at.user.moveInSkillTo(forward(at.user, listed(at.effect.actValue1)), at.effect.actValue2.number);
}

void floatRange(const SkillPoint &at)
{
	at.user.floatFilter = {at.effect.actValue1.number, at.effect.actValue2.number};
}

// The area within which the user may reappear: the visible part of the map. Clients that share a battle see different
// parts, so they use the area of the fight instead.
Rect stageOf(const Scene &scene)
{
	return scene.authority->isShared() && scene.areas.current ? *scene.areas.current : scene.sight;
}

// The user vanishes for a moment and reappears beside the target, on the side with more room.
void leapToTarget(const SkillPoint &at)
{
	constexpr double GONE = 0.3; // seconds until the user reappears
	constexpr int APPEARS = 302; // id of the effect that hides the user's disappearance
	Obj &user = at.user;
	if(BattleShow *show = user.show())
		show->effect(APPEARS, 1, user);
	user.setAnimationVisible(false);
	user.invulnerable.extend(GONE);
	const float away = at.effect.actValue1.number, body = 2 * user.getBodyWidthHalf();
	user.later(GONE, [&user, id = at.move.aiTarget, away, body, stage = stageOf(*user.scene())] {
		user.setAnimationVisible(true);
		const Obj *target = user.scene()->findObj(id);
		if(!target)
			return cclog("takeSkillSpaceMoveEffect ai target not found");
		const Vec2 its = target->position();
		const bool right = stage.right() - its.x > its.x - stage.x;
		const float x = right ? std::min(its.x + away, stage.right() - body) : std::max(its.x - away, stage.x + body);
		user.setPosition(x, its.y);
		user.keepInArea();
		user.setOrient(user.position().x < its.x ? ObjOrientation::eRight : ObjOrientation::eLeft);
	});
}

void spaceMove(const SkillPoint &at)
{
	if(int(at.effect.actValue2.number) == SkillSpaceMoveType::eOffsetToTarget)
		return leapToTarget(at);
	const Vec2 from = at.user.position();
	at.user.setX(from.x + forward(at.user, {float(at.effect.actValue1.number), 0}).x);
	at.user.keepInArea(from);
}

// Kills every enemy at once, but a boss only loses a tenth of the full life.
void damageAllEnemies(const SkillPoint &at)
{
	constexpr double OF_A_BOSS = 0.1;
	const auto enemies = at.user.scene()->enemiesOf(at.user);
	for(Obj *enemy : enemies) {
		const auto *monster = dynamic_cast<const Monster *>(enemy);
		const bool boss = monster && monster->getMonsterType() == MonsterType::eBoss;
		const double most = boss ? std::floor(OF_A_BOSS * enemy->attr.hpLim) : enemy->attr.hp;
		enemy->beAtk({at.user, HitType::eNormal, std::min(enemy->attr.hp, most)});
	}
	if(BattleShow *show = at.user.show(); show && !enemies.empty() && at.user.hits.sound > 0)
		show->sound("skill/" + std::to_string(at.user.hits.sound));
}

// The table says who gets the buff and whose values it depends on: "t" for the targets, "s" for the user.
void buff(const SkillPoint &at)
{
	const SkillBuffRow *row = the<SkillCfg>().getSkillBuff(at.effect.actValue1.number);
	if(the<GameRandom>().fromOneTo(10000) >= at.effect.actValue2.number || !row)
		return;
	const bool changesTargets = row->buffTargetStr == "t", afterTargets = row->buffRefStr == "t";
	const ObjId source = at.user.getInstID();
	if(!changesTargets && !afterTargets)
		return at.user.buffs.take(source, *row, at.user);
	for(Obj *target : targetsOf(at))
		(changesTargets ? *target : at.user).buffs.take(source, *row, afterTargets ? *target : at.user);
}

// The tapping game: each level that the player reaches releases the bullets that the move holds back for it. When the
// time is up, all bullets are cancelled.
const SkillEffectRow TIME_IS_OUT{.actType = aCancelAllBullet};

void tapGame(const SkillPoint &at)
{
	const SkillValue &how = at.effect.actValue1, &taps = at.effect.actValue2;
	at.move.effects.addOnce(TIME_IS_OUT, how.number);
	at.move.levelsReplace = how.at(3) == int(SkillQTEEffectType::eReplace);
	if(at.user.getType() != ObjType::eMainRole || !at.user.show())
		return;
	TapGame game{.seconds = how.number, .buttons = int(how.at(2, 1)), .levels = int(at.move.held.size())};
	for(size_t i = 1; i <= taps.list.size(); i++)
		game.taps.push_back(taps.at(i));
	game.reached = whileAlive(at.user, [&user = at.user, move = at.user.skillMove](int level) {
		move->changeQTESkillLevel(level);
		user.authority().tappedTo(user, level);
	});
	the<QTEController>().startQuickClickSkillQTE(std::move(game));
}

void cancelHeldBullets(const SkillPoint &at)
{
	for(auto &[level, plans] : at.move.held)
		for(auto &plan : plans)
			plan->cancelled = true;
}

// ---------------------------------------------------------------- effects that are only displayed

void shake(const SkillPoint &at)
{
	at.user.show()->pulse();
}

void sound(const SkillPoint &at)
{
	at.user.show()->sound("skill/" + at.effect.actValue1.text());
}

void soundOf(const SkillPoint &at, GenderType::Value gender)
{
	if(const auto *role = dynamic_cast<const Role *>(&at.user); role && role->mGender == gender)
		sound(at);
}

void maleSound(const SkillPoint &at)
{
	soundOf(at, GenderType::Male);
}

void femaleSound(const SkillPoint &at)
{
	soundOf(at, GenderType::Female);
}

void careerSound(const SkillPoint &at)
{
	if(const auto *role = dynamic_cast<const Role *>(&at.user))
		role->show()->sound("skill/" + at.effect.actValue1.text() + "_" + std::to_string(role->mCareer));
}

// Shows what a boss says during a skill.
void dialogue(const SkillPoint &at)
{
	const std::string words = the<Registry>().get("boss_skill_dialogue_" + at.effect.actValue1.text(), std::string());
	if(!words.empty())
		at.user.say(words, {.showTime = 2, .fadeTime = 1});
}

void environmentEffect(const SkillPoint &at)
{
	at.user.show()->environmentEffect(at);
}

void targetEffect(const SkillPoint &at)
{
	for(Obj *target : undodged(at))
		at.user.show()->targetEffect(at, *target);
}

void selfEffect(const SkillPoint &at)
{
	at.user.show()->selfEffect(at);
}

// Effects that aren't in the table, such as those that describe a bullet, do nothing when their time comes.
constexpr struct {
	SkillEffectType::Value kind;
	void (*take)(const SkillPoint &at);
	bool onlyShows = false; // skipped if the scene isn't displayed
} KINDS[] = {
	{aNGAttack, powerAttack},
	{aWGAttack, powerAttack},
	{aUpturn, upturn},
	{aKnockDown, knockDown},
	{aSelfOutOfControl, lockItself},
	{aTargetOutOfControl, lockTargets},
	{aSelfMove, selfMove},
	{aTargetMove, targetMove},
	{aPushTarget, pushTarget},
	{aSpaceMove, spaceMove},
	{aSetLayTime, layTime},
	{aSetReFloatRange, floatRange},
	{aReFloat, refloat},
	{aSuperBody, superBody},
	{aSetHurtActionIdx, hurtMovement},
	{aDamageAllEnemies, damageAllEnemies},
	{aAssistNPCSummon, summonGeneral},
	{aMonsterSummon, summonMonster},
	{aInvicibility, invulnerable},
	{aShake, shake, true},
	{aSound, sound, true},
	{aMaleSound, maleSound, true},
	{aFemaleSound, femaleSound, true},
	{aCareerSound, careerSound, true},
	{aEnvirEffect, environmentEffect, true},
	{aAddDialogue, dialogue, true},
	{aBuffStart, buff},
	{aQuickClickSkillQTE, tapGame},
	{aCancelQTEBullet, cancelHeldBullets},
	{aTargetEffect, targetEffect, true},
	{aSelfEffect, selfEffect, true},
	{aSetHitSound, hitSound},
	{aSetHitShake, hitShake},
	{aCancelAllBullet, cancelBullets},
};
}

void takeSkillTimePointEffect(const SkillPoint &at)
{
	for(auto &it : KINDS)
		if(it.kind == at.effect.actType && (at.user.show() || !it.onlyShows))
			it.take(at);
}
