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
Vec2 inFacingDirection(const Obj &user, Vec2 way)
{
	return {user.isFaceLeft() ? -way.x : way.x, way.y};
}

Vec2 firstTwoNumbers(const SkillValue &value)
{
	return {float(value.number), float(value.at(2))}; // `number` is the first item of the list
}

void turnTowards(Obj &target, const Obj &user)
{
	target.setOrient(user.isFaceLeft() ? ObjOrientation::eRight : ObjOrientation::eLeft);
}

// ---------------------------------------------------------------- attacks and other effects on targets

// The user itself, or the fighter who shot the bullet. Null if he has left.
Obj *findFighter(Obj &user)
{
	if(user.getType() != ObjType::eFlyEffect)
		return &user;
	return user.scene() ? user.scene()->findObj(user.side.owner) : nullptr;
}

void powerAttack(const DueSkillEffect &due)
{
	TargetFilters filters = due.effect.targetFilters;
	filters.add('G'); // 'G' includes targets with a super body: they don't fall, but take damage
	const bool bullet = due.user.getType() == ObjType::eFlyEffect; // a bullet never hits its own fighter
	due.move.hitsItself = due.move.hitsItself || (!bullet && filters.has('D'));
	const AttackPower power{due.effect.actValue1.number, due.effect.actValue2.number, due.move.row.level};
	bool struck = false;
	for(Obj *target : findTargets(due, filters)) {
		if(due.user.dodges.hasJustDodged(target->getInstID()))
			continue;
		Hit hit;
		if(target->attr.hp > 0) {
			hit = rollHit(due.user.attr, target->attr, power, the<GameRandom>());
			if(hit.type == HitType::eDodge)
				due.user.dodges.recordDodge(target->getInstID());
			else
				struck = true;
		}
		target->beAtk({due.user, hit.type, hit.damage});
	}
	if(!struck)
		return;
	if(Obj *fighter = findFighter(due.user))
		fighter->hitEnemy();
	if(BattleShow *show = due.user.battleShow(); show && due.user.hits.sound > 0)
		show->playSound("skill/" + std::to_string(due.user.hits.sound));
}

// Throws the target up and, if the effect says so, away from the user.
bool throwUp(const DueSkillEffect &due, Obj &target, bool again)
{
	const Vec2 heightAndDrift = firstTwoNumbers(due.effect.actValue1);
	Throw how{.riseSeconds = due.effect.actValue2.number, .height = heightAndDrift.x, .onlyWhileFloating = again};
	if(heightAndDrift.y) {
		turnTowards(target, due.user);
		how.horizontalDistance = inFacingDirection(due.user, {heightAndDrift.y, 0}).x;
	}
	const bool flies = target.floatFly(how);
	if(flies && !again)
		due.user.authority().onThrownUp(target, how);
	return flies;
}

void upturn(const DueSkillEffect &due)
{
	if(due.user.authority().isBattleDecidedHere())
		for(Obj *target : findUndodgedTargets(due))
			throwUp(due, *target, false);
}

void refloat(const DueSkillEffect &due)
{
	const int skill = due.move.row.skill_id, limit = the<SkillCfg>().getSkillRefloatLimit(skill);
	for(Obj *target : findUndodgedTargets(due))
		if(target->getState() == ObjState::eFLOAT && target->refloats.mayRefloat(skill, limit) &&
		   throwUp(due, *target, true))
			target->refloats.countRefloat(skill, limit);
}

void knockDown(const DueSkillEffect &due)
{
	for(Obj *target : findUndodgedTargets(due)) {
		turnTowards(*target, due.user);
		target->collapse(inFacingDirection(due.user, {float(due.effect.actValue2.number), 0}),
						 due.effect.actValue1.number);
		if(auto *fall = target->currentActAs<Collapse>())
			fall->bySkill = true;
	}
}

void pushBack(const DueSkillEffect &due, Obj &target, Vec2 way)
{
	if(!target.attachedData<ReportedPush>().deadline.isRunning()) // else the server has already pushed the target
		target.beatBack(due.user, way, due.effect.actValue2.number);
}

void targetMove(const DueSkillEffect &due)
{
	for(Obj *target : findUndodgedTargets(due))
		pushBack(due, *target, inFacingDirection(due.user, firstTwoNumbers(due.effect.actValue1)));
}

void pushTarget(const DueSkillEffect &due)
{
	const float line = due.user.position().x + inFacingDirection(due.user, {float(due.effect.actValue1.number), 0}).x;
	for(Obj *target : findUndodgedTargets(due))
		pushBack(due, *target, {line - target->position().x, 0});
}

void layTime(const DueSkillEffect &due)
{
	for(Obj *target : findTargets(due))
		target->setLayTime(due.effect.actValue1.number);
}

void lockControls(const DueSkillEffect &due, Obj &who)
{
	who.moveLock.ensureSecondsLeft(due.effect.actValue1.number);
	who.attackLock.ensureSecondsLeft(due.effect.actValue2.number);
}

void lockTargets(const DueSkillEffect &due)
{
	for(Obj *target : findUndodgedTargets(due))
		lockControls(due, *target);
}

// ---------------------------------------------------------------- effects on the user

void lockItself(const DueSkillEffect &due)
{
	lockControls(due, due.user);
}

void superBody(const DueSkillEffect &due)
{
	due.user.superBody.ensureSecondsLeft(due.effect.actValue1.number);
}

void invulnerable(const DueSkillEffect &due)
{
	due.user.invulnerable.ensureSecondsLeft(due.effect.actValue1.number);
}

void hurtMovement(const DueSkillEffect &due)
{
	due.user.hits.hurtSuffix = due.effect.actValue1.text();
}

void hitSound(const DueSkillEffect &due)
{
	due.user.hits.sound = due.effect.actValue1.number;
}

void hitShake(const DueSkillEffect &due)
{
	due.user.hits.shake = due.effect.actValue1.number;
}

void cancelBullets(const DueSkillEffect &due)
{
	due.move.cancelBullets();
}

void selfMove(const DueSkillEffect &due)
{
	due.user.moveInSkillTo(inFacingDirection(due.user, firstTwoNumbers(due.effect.actValue1)),
						   due.effect.actValue2.number);
}

void floatRange(const DueSkillEffect &due)
{
	due.user.floatFilter = {due.effect.actValue1.number, due.effect.actValue2.number};
}

// The area within which the user may reappear: the visible part of the map. Clients that share a battle see different
// parts, so they use the area of the fight instead.
Rect reappearanceArea(const Scene &scene)
{
	return scene.authority->isBattleShared() && scene.areas.current ? *scene.areas.current : scene.visibleRect;
}

// The user vanishes for a moment and reappears beside the target, on the side with more room.
void leapToTarget(const DueSkillEffect &due)
{
	constexpr double GONE = 0.3; // seconds until the user reappears
	constexpr int APPEARS = 302; // id of the effect that hides the user's disappearance
	Obj &user = due.user;
	if(BattleShow *show = user.battleShow())
		show->playEffect(APPEARS, 1, user);
	user.setAnimationVisible(false);
	user.invulnerable.ensureSecondsLeft(GONE);
	const float away = due.effect.actValue1.number, body = 2 * user.getBodyWidthHalf();
	user.callLater(GONE, [&user, id = due.move.aiTarget, away, body, stage = reappearanceArea(*user.scene())] {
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

void spaceMove(const DueSkillEffect &due)
{
	if(int(due.effect.actValue2.number) == SkillSpaceMoveType::eOffsetToTarget)
		return leapToTarget(due);
	const Vec2 from = due.user.position();
	due.user.setX(from.x + inFacingDirection(due.user, {float(due.effect.actValue1.number), 0}).x);
	due.user.keepInArea(from);
}

// Kills every enemy at once, but a boss only loses a tenth of the full life.
void damageAllEnemies(const DueSkillEffect &due)
{
	constexpr double OF_A_BOSS = 0.1;
	const auto enemies = due.user.scene()->enemiesOf(due.user);
	for(Obj *enemy : enemies) {
		const auto *monster = dynamic_cast<const Monster *>(enemy);
		const bool boss = monster && monster->getMonsterType() == MonsterType::eBoss;
		const double most = boss ? std::floor(OF_A_BOSS * enemy->attr.hpLim) : enemy->attr.hp;
		enemy->beAtk({due.user, HitType::eNormal, std::min(enemy->attr.hp, most)});
	}
	if(BattleShow *show = due.user.battleShow(); show && !enemies.empty() && due.user.hits.sound > 0)
		show->playSound("skill/" + std::to_string(due.user.hits.sound));
}

// The table says who gets the buff and whose values it depends on: "t" for the targets, "s" for the user.
void buff(const DueSkillEffect &due)
{
	const SkillBuffRow *row = the<SkillCfg>().getSkillBuff(due.effect.actValue1.number);
	if(the<GameRandom>().fromOneTo(10000) >= due.effect.actValue2.number || !row)
		return;
	const bool changesTargets = row->buffTargetStr == "t", afterTargets = row->buffRefStr == "t";
	const ObjId source = due.user.getInstID();
	if(!changesTargets && !afterTargets)
		return due.user.buffs.add(source, *row, due.user);
	for(Obj *target : findTargets(due))
		(changesTargets ? *target : due.user).buffs.add(source, *row, afterTargets ? *target : due.user);
}

// Cancels all bullets of the move when the time of the tapping game is up.
const SkillEffectRow TIME_IS_OUT{.actType = aCancelAllBullet};

// Starts the tapping game. The move holds back bullets for each level of the game, and launches them when the player
// reaches the level.
void tapGame(const DueSkillEffect &due)
{
	const SkillValue &how = due.effect.actValue1, &taps = due.effect.actValue2;
	due.move.effects.addOnce(TIME_IS_OUT, how.number);
	due.move.levelsCancelBullets = how.at(3) == int(SkillQTEEffectType::eReplace);
	if(due.user.getType() != ObjType::eMainRole || !due.user.battleShow())
		return;
	TapGame game{.seconds = how.number, .buttons = int(how.at(2, 1)), .levels = int(due.move.heldBullets.size())};
	for(size_t i = 1; i <= taps.list.size(); i++)
		game.tapsPerLevel.push_back(taps.at(i));
	game.onLevelReached = whileAlive(due.user, [&user = due.user, move = due.user.skillMove](int level) {
		move->changeQTESkillLevel(level);
		user.authority().onQTELevelReached(user, level);
	});
	the<QTEController>().startQuickClickSkillQTE(std::move(game));
}

void cancelHeldBullets(const DueSkillEffect &due)
{
	for(auto &[level, plans] : due.move.heldBullets)
		for(auto &plan : plans)
			plan->cancelled = true;
}

// ---------------------------------------------------------------- effects that are only displayed

void shake(const DueSkillEffect &due)
{
	due.user.battleShow()->zoomBriefly();
}

void sound(const DueSkillEffect &due)
{
	due.user.battleShow()->playSound("skill/" + due.effect.actValue1.text());
}

void soundOf(const DueSkillEffect &due, GenderType::Value gender)
{
	if(const auto *role = dynamic_cast<const Role *>(&due.user); role && role->mGender == gender)
		sound(due);
}

void maleSound(const DueSkillEffect &due)
{
	soundOf(due, GenderType::Male);
}

void femaleSound(const DueSkillEffect &due)
{
	soundOf(due, GenderType::Female);
}

void careerSound(const DueSkillEffect &due)
{
	if(const auto *role = dynamic_cast<const Role *>(&due.user))
		role->battleShow()->playSound("skill/" + due.effect.actValue1.text() + "_" + std::to_string(role->mCareer));
}

// Shows what a boss says during a skill.
void dialogue(const DueSkillEffect &due)
{
	const std::string words = the<Registry>().get("boss_skill_dialogue_" + due.effect.actValue1.text(), std::string());
	if(!words.empty())
		due.user.say(words, {.showTime = 2, .fadeTime = 1});
}

void environmentEffect(const DueSkillEffect &due)
{
	due.user.battleShow()->showEnvironmentEffect(due);
}

void targetEffect(const DueSkillEffect &due)
{
	for(Obj *target : findUndodgedTargets(due))
		due.user.battleShow()->showTargetEffect(due, *target);
}

void selfEffect(const DueSkillEffect &due)
{
	due.user.battleShow()->showSelfEffect(due);
}

// The function for each kind of effect. Kinds that aren't listed here, such as those that describe a bullet, do nothing
// when their time comes.
constexpr struct {
	SkillEffectType::Value kind;
	void (*take)(const DueSkillEffect &at);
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

void takeSkillTimePointEffect(const DueSkillEffect &due)
{
	for(auto &it : KINDS)
		if(it.kind == due.effect.actType && (due.user.battleShow() || !it.onlyShows))
			it.take(due);
}
