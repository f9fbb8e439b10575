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
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Scene.h"
#include "scene/actors/Monster.h"
#include "scene/actors/Role.h"

using enum SkillEffectType::Value;

namespace {
// Turns an offset so that a positive x points forward for the user.
Vec2 inFacingDirection(const Obj &user, Vec2 offset)
{
	return {user.isFaceLeft() ? -offset.x : offset.x, offset.y};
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

void playHitSound(const Obj &user)
{
	BattleShow *show = user.battleShow();
	if(show && user.hits.sound > 0)
		show->playSound("skill/" + std::to_string(user.hits.sound));
}

void powerAttack(const DueSkillEffect &due)
{
	TargetFilters filters = due.effect.targetFilters;
	filters.add(SkillTargetFilterType::afSuperBody); // targets with a super body don't fall, but take damage
	const bool isBullet = due.user.getType() == ObjType::eFlyEffect;
	if(!isBullet && filters.has(SkillTargetFilterType::afSponsor)) // a bullet never hits its own fighter
		due.move.hitsItself = true;

	const AttackPower power{due.effect.actValue1.number, due.effect.actValue2.number, due.move.row.level};
	bool hasHitSomebody = false;
	for(Obj *target : findTargets(due, filters)) {
		if(due.user.dodges.hasJustDodged(target->getInstID()))
			continue;
		Hit hit;
		if(target->attr.hp > 0) {
			hit = rollHit(due.user.attr, target->attr, power, the<GameRandom>());
			if(hit.type == HitType::eDodge)
				due.user.dodges.recordDodge(target->getInstID());
			else
				hasHitSomebody = true;
		}
		target->beAtk({due.user, hit.type, hit.damage});
	}

	if(!hasHitSomebody)
		return;
	if(Obj *fighter = findFighter(due.user))
		fighter->hitEnemy();
	playHitSound(due.user);
}

// Throws the target up and, if the effect says so, away from the user.
bool throwUp(const DueSkillEffect &due, Obj &target, bool onlyWhileFloating = false)
{
	const float height = due.effect.actValue1.number, distance = due.effect.actValue1.at(2);
	Throw how{.riseSeconds = due.effect.actValue2.number, .height = height, .onlyWhileFloating = onlyWhileFloating};
	if(distance) {
		turnTowards(target, due.user);
		how.horizontalDistance = inFacingDirection(due.user, {distance, 0}).x;
	}
	const bool wasThrown = target.floatFly(how);
	if(wasThrown && !onlyWhileFloating)
		due.user.authority().onThrownUp(target, how);
	return wasThrown;
}

void upturn(const DueSkillEffect &due)
{
	if(due.user.authority().isBattleDecidedHere())
		for(Obj *target : findUndodgedTargets(due))
			throwUp(due, *target);
}

void refloat(const DueSkillEffect &due)
{
	const int skillId = due.move.row.skill_id, limit = the<SkillCfg>().getSkillRefloatLimit(skillId);
	for(Obj *target : findUndodgedTargets(due)) {
		if(target->getState() != ObjState::eFLOAT || !target->refloats.mayRefloat(skillId, limit))
			continue;
		constexpr bool ONLY_WHILE_FLOATING = true;
		const bool wasThrown = throwUp(due, *target, ONLY_WHILE_FLOATING);
		if(wasThrown)
			target->refloats.countRefloat(skillId, limit);
	}
}

void knockDown(const DueSkillEffect &due)
{
	const double laySeconds = due.effect.actValue1.number;
	for(Obj *target : findUndodgedTargets(due)) {
		turnTowards(*target, due.user);
		target->collapse(inFacingDirection(due.user, {float(due.effect.actValue2.number), 0}), laySeconds);
		if(auto *fall = target->currentActAs<Collapse>())
			fall->bySkill = true;
	}
}

void pushBack(const DueSkillEffect &due, Obj &target, Vec2 offset)
{
	const bool isPushedByServer = target.attachedData<ReportedPush>().deadline.isRunning();
	if(!isPushedByServer)
		target.beatBack(due.user, offset, due.effect.actValue2.number);
}

void targetMove(const DueSkillEffect &due)
{
	for(Obj *target : findUndodgedTargets(due))
		pushBack(due, *target, inFacingDirection(due.user, firstTwoNumbers(due.effect.actValue1)));
}

void pushTarget(const DueSkillEffect &due)
{
	const float distance = inFacingDirection(due.user, {float(due.effect.actValue1.number), 0}).x;
	const float destinationX = due.user.position().x + distance; // the same for all targets
	for(Obj *target : findUndodgedTargets(due))
		pushBack(due, *target, {destinationX - target->position().x, 0});
}

void layTime(const DueSkillEffect &due)
{
	for(Obj *target : findTargets(due))
		target->setLayTime(due.effect.actValue1.number);
}

void lockControls(const DueSkillEffect &due, Obj &fighter)
{
	fighter.moveLock.ensureSecondsLeft(due.effect.actValue1.number);
	fighter.attackLock.ensureSecondsLeft(due.effect.actValue2.number);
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
	const Vec2 offset = inFacingDirection(due.user, firstTwoNumbers(due.effect.actValue1));
	due.user.moveInSkillTo(offset, due.effect.actValue2.number);
}

void floatRange(const DueSkillEffect &due)
{
	due.user.floatFilter = {due.effect.actValue1.number, due.effect.actValue2.number};
}

// The area within which the user may reappear: the visible part of the map. Clients that share a battle see different
// parts, so they use the area of the fight instead.
Rect getReappearanceArea(const Scene &scene)
{
	if(scene.authority->isBattleShared() && scene.areas.current)
		return *scene.areas.current;
	return scene.visibleRect;
}

// Places the user beside the target, on the side with more room.
void reappearBeside(Obj &user, Vec2 target, float distance, const Rect &area)
{
	const float bodyWidth = 2 * user.getBodyWidthHalf();
	const float roomOnLeft = target.x - area.x, roomOnRight = area.right() - target.x;
	float x = 0;
	if(roomOnRight > roomOnLeft)
		x = std::min(target.x + distance, area.right() - bodyWidth);
	else
		x = std::max(target.x - distance, area.x + bodyWidth);
	user.setPosition(x, target.y);
	user.keepInArea();
	user.setOrient(user.position().x < target.x ? ObjOrientation::eRight : ObjOrientation::eLeft);
}

// The user vanishes for a moment and reappears beside the target.
void leapToTarget(const DueSkillEffect &due)
{
	constexpr double HIDDEN_SECONDS = 0.3;
	constexpr int VANISH_EFFECT_ID = 302;
	Obj &user = due.user;
	if(BattleShow *show = user.battleShow())
		show->playEffect(VANISH_EFFECT_ID, 1, user);
	user.isVanished = true;
	user.invulnerable.ensureSecondsLeft(HIDDEN_SECONDS);

	const float distance = due.effect.actValue1.number;
	const Rect area = getReappearanceArea(*user.scene());
	user.callLater(HIDDEN_SECONDS, [&user, targetId = due.move.aiTarget, distance, area] {
		user.isVanished = false;
		const Obj *target = user.scene()->findObj(targetId);
		if(!target)
			return cclog("takeSkillSpaceMoveEffect ai target not found");
		reappearBeside(user, target->position(), distance, area);
	});
}

void spaceMove(const DueSkillEffect &due)
{
	if(int(due.effect.actValue2.number) == SkillSpaceMoveType::eOffsetToTarget)
		return leapToTarget(due);
	const Vec2 oldPosition = due.user.position();
	due.user.setX(oldPosition.x + inFacingDirection(due.user, {float(due.effect.actValue1.number), 0}).x);
	due.user.keepInArea(oldPosition);
}

// Kills every enemy at once, but a boss only loses a tenth of the full life.
void damageAllEnemies(const DueSkillEffect &due)
{
	constexpr double SHARE_OF_BOSS_LIFE = 0.1;
	const auto enemies = due.user.scene()->enemiesOf(due.user);
	for(Obj *enemy : enemies) {
		double damage = enemy->attr.hp;
		const auto *monster = dynamic_cast<const Monster *>(enemy);
		if(monster && monster->getMonsterType() == MonsterType::eBoss)
			damage = std::min(damage, std::floor(SHARE_OF_BOSS_LIFE * enemy->attr.hpLim));
		enemy->beAtk({due.user, HitType::eNormal, damage});
	}
	if(!enemies.empty())
		playHitSound(due.user);
}

// The table says who gets the buff and whose values it depends on: "t" for the targets, "s" for the user.
void buff(const DueSkillEffect &due)
{
	const SkillBuffRow *row = the<SkillCfg>().getSkillBuff(due.effect.actValue1.number);
	const bool isChosenByChance = the<GameRandom>().fromOneTo(10000) < due.effect.actValue2.number;
	if(!row || !isChosenByChance)
		return;

	const bool isForTargets = row->buffTargetStr == "t";
	const bool dependsOnTargets = row->buffRefStr == "t";
	const ObjId source = due.user.getInstID();
	if(!isForTargets && !dependsOnTargets)
		return due.user.buffs.add(source, *row, due.user);
	for(Obj *target : findTargets(due)) {
		Obj &receiver = isForTargets ? *target : due.user;
		const Obj &referenceFighter = dependsOnTargets ? *target : due.user;
		receiver.buffs.add(source, *row, referenceFighter);
	}
}

// Cancels all bullets of the move when the time of the tapping game is up.
const SkillEffectRow CANCEL_ALL_BULLETS{.actType = aCancelAllBullet};

// Starts the tapping game. The move holds back bullets for each level of the game, and launches them when the player
// reaches the level.
void tapGame(const DueSkillEffect &due)
{
	const SkillValue &settings = due.effect.actValue1, &tapsPerLevel = due.effect.actValue2;
	const double seconds = settings.number;
	due.move.effects.addOnce(CANCEL_ALL_BULLETS, seconds);
	due.move.levelsCancelBullets = settings.at(3) == int(SkillQTEEffectType::eReplace);
	if(due.user.getType() != ObjType::eMainRole || !due.user.battleShow())
		return;

	TapGame game{.seconds = seconds, .buttons = int(settings.at(2, 1)), .levels = int(due.move.heldBullets.size())};
	for(size_t position = 1; position <= tapsPerLevel.list.size(); position++)
		game.tapsPerLevel.push_back(tapsPerLevel.at(position));
	game.onLevelReached = whileAlive(due.user, [&user = due.user, move = due.user.skillMove](int level) {
		move->changeQTESkillLevel(level);
		// Sent in every battle, not only in those that the server decides.
		the<GameSocket>().send(ReportTappedSkillLevel{user.getInstID(), uint8_t(level)});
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

void soundForGender(const DueSkillEffect &due, GenderType::Value gender)
{
	const auto *role = dynamic_cast<const Role *>(&due.user);
	if(role && role->mGender == gender)
		sound(due);
}

void maleSound(const DueSkillEffect &due)
{
	soundForGender(due, GenderType::Male);
}

void femaleSound(const DueSkillEffect &due)
{
	soundForGender(due, GenderType::Female);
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
	void (*apply)(const DueSkillEffect &due);
	bool isOnlyVisible = false; // skipped if the scene isn't displayed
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
	for(auto &row : KINDS) {
		if(row.kind != due.effect.actType)
			continue;
		if(due.user.battleShow() || !row.isOnlyVisible)
			row.apply(due);
	}
}
