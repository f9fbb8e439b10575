/*
 * Decides when a monster should attack and draws the skill, while derived brains do the moving.
 * Brain::step calls their think, which starts with prepareToAct: that counts the thought, updates
 * the rage and stores the result of isAttackDue in canAtk. Hostility and attacksAfterStandingUp
 * change between thoughts, through step and the fighter's callbacks, and can make an attack due
 * regardless of chance and interval.
 */
#include "scene/brains/MonsterBrain.h"
#include "battle/fighter/Act.h"
#include "battle/show/Marks.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/BossAudioCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/actors/Monster.h"

namespace {
constexpr double DEFAULT_PERIOD = 0.5; // seconds from one thought to the next
constexpr double HOSTILITY_LIMIT = 100, HOSTILITY_PER_SECOND = 10;

double now()
{
	return the<GameClock>().timeSinceAppStart();
}
}

MonsterBrain::MonsterBrain(Monster &me)
	: Brain(me, me.row.actionPeriod > 0 ? me.row.actionPeriod : DEFAULT_PERIOD), me(me),
	  phase(the<GameRandom>().fromOneTo(100))
{
}

void MonsterBrain::step(double dt)
{
	if(isActive() && me.isBoss())
		hostility = std::min(HOSTILITY_LIMIT, hostility + HOSTILITY_PER_SECOND * dt);
	Brain::step(dt);
}

void MonsterBrain::onActEnded(const Act &act)
{
	if(act.state == ObjState::eRECOVER && me.row.standup_super_body_time > 0)
		attacksAfterStandingUp = true;
}

void MonsterBrain::onSkillRequested()
{
	// A boss at 100 drops to 50, so it needs five more seconds without a hit to be hostile again.
	hostility /= 2;
	attacksAfterStandingUp = false;
}

bool MonsterBrain::prepareToAct()
{
	if(me.isAIPaused() || !me.isResLoaded())
		return false;
	thoughtCount++;
	checkRampageStatus();
	if(me.moveLock.isRunning()) {
		me.stand();
		return false;
	}
	canAtk = isAttackDue();
	return true;
}

// Whether the monster should attack now. At regular intervals, chance decides whether an attack becomes due. It stays
// due until the monster carries it out. If the next one becomes due while `attackLock` is running, both are cancelled.
bool MonsterBrain::isAttackDue()
{
	if(hostility >= HOSTILITY_LIMIT || attacksAfterStandingUp || me.getSpecialMove())
		return true;

	const bool wantsToAttack = the<GameRandom>().fromOneTo(100) <= me.row.atkProbality;
	double intervalSeconds = me.row.atkPeriod;
	if(isRaging)
		intervalSeconds = std::max(0.0, me.row.atkPeriod - me.row.rampageHpAtkPeriodDelta);
	// The added 1 keeps the divisor below from being zero when the interval is 0. With a period of
	// 0.5 s and an interval of 2 s, this gives floor(4) + 1 = 5 thoughts, or 2.5 s.
	const int intervalThoughts = std::floor(intervalSeconds / period) + 1;
	const bool isIntervalOver = (thoughtCount + phase) % intervalThoughts == 0;
	if(!isIntervalOver || !wantsToAttack)
		return canAtk;
	return !me.attackLock.isRunning();
}

bool MonsterBrain::mayAttackOutOfReach() const
{
	return hostility >= HOSTILITY_LIMIT || attacksAfterStandingUp;
}

int MonsterBrain::getRandomSkillId() const
{
	auto &random = the<GameRandom>();
	const auto &standUpSkills = me.row.standup_skill;
	if(attacksAfterStandingUp && !standUpSkills.empty())
		return standUpSkills[random.fromOneTo(standUpSkills.size()) - 1];

	// With weights of 30 and 70 and a draw of 31, the first skill leaves 1 and the second -69, so
	// the second is chosen.
	int remainingWeight = random.fromOneTo(me.row.skillTotalP);
	for(auto &skill : me.row.skill) {
		remainingWeight -= skill.p;
		if(remainingWeight <= 0)
			return skill.id;
	}
	return 0;
}

void MonsterBrain::walkAnywhere(Vec2 destination)
{
	constexpr bool MAY_LEAVE_AREA = true;
	me.walkTo(destination, {}, MAY_LEAVE_AREA);
}

void MonsterBrain::checkRampageStatus()
{
	const MonsterRow &row = me.row;
	const bool isHurtEnough = row.rampageHp > 0 && me.attr.hp <= row.rampageHp && row.rampageDuration > 0;
	if(!isHurtEnough) {
		if(isRaging) {
			rageEnd.reset();
			leaveRampage();
		}
		return;
	}

	if(isRaging) {
		// Without a cooldown, the rage doesn't run out; it lasts until the monster heals above
		// rampageHp.
		if(row.rampageCD > 0 && *rageEnd <= now())
			leaveRampage();
		return;
	}
	// A rage entered at 100 s with a duration of 10 and a cooldown of 20 ends at 110, so the next
	// can start at 130.
	const bool isCoolingDown = rageEnd && *rageEnd + row.rampageCD > now();
	if(!isCoolingDown) {
		rageEnd = now() + row.rampageDuration;
		enterRampage();
	}
}

void MonsterBrain::enterRampage()
{
	cclog("enter rampage status, monster %d", me.getInstID().value());
	// Set before the early return, so that the shorter attack interval applies even without a
	// battle show.
	isRaging = true;
	if(!me.battleShow())
		return;
	me.attachedData<Marks>().playEffect(me, RampageEffectID);
	me.playBossVoice(BOSS_AUDIO_TYPE_RAMPAGE);
}

void MonsterBrain::leaveRampage()
{
	cclog("leave rampage status, monster %d", me.getInstID().value());
	isRaging = false;
	me.attachedData<Marks>().hideEffect(RampageEffectID);
}
