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
constexpr double USUAL_PERIOD = 0.5; // seconds from one thought to the next
constexpr double HOSTILITY_LIMIT = 100, HOSTILITY_UP = 10; // HOSTILITY_UP is the increase per second

double now()
{
	return the<GameClock>().timeSinceAppStart();
}
}

MonsterBrain::MonsterBrain(Monster &me)
	: Brain(me, me.row.actionPeriod > 0 ? me.row.actionPeriod : USUAL_PERIOD), me(me),
	  phase(the<GameRandom>().fromOneTo(100))
{
}

void MonsterBrain::step(double dt)
{
	if(isActive() && me.getMonsterType() == MonsterType::eBoss)
		hostility = std::min(HOSTILITY_LIMIT, hostility + HOSTILITY_UP * dt);
	Brain::step(dt);
}

void MonsterBrain::onActEnded(const Act &act)
{
	if(act.state == ObjState::eRECOVER && me.row.standup_super_body_time > 0)
		attacksAfterStandingUp = true;
}

void MonsterBrain::onSkillRequested()
{
	hostility /= 2;
	attacksAfterStandingUp = false;
}

bool MonsterBrain::prepareToAct()
{
	if(me.pauseAIFlag || !me.isResLoaded())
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
	const bool wants = the<GameRandom>().fromOneTo(100) <= me.row.atkProbality;
	const double between =
		isRaging ? std::max(0.0, me.row.atkPeriod - me.row.rampageHpAtkPeriodDelta) : me.row.atkPeriod;
	const int every = std::floor(between / period) + 1;
	return (thoughtCount + phase) % every == 0 && wants ? !me.attackLock.isRunning() : canAtk;
}

bool MonsterBrain::mayAttackOutOfReach() const
{
	return hostility >= HOSTILITY_LIMIT || attacksAfterStandingUp;
}

int MonsterBrain::getRandomSkillId() const
{
	auto &random = the<GameRandom>();
	const auto &standsUp = me.row.standup_skill;
	if(attacksAfterStandingUp && !standsUp.empty())
		return standsUp[random.fromOneTo(standsUp.size()) - 1];
	int drawn = random.fromOneTo(me.row.skillTotalP);
	for(auto &skill : me.row.skill)
		if((drawn -= skill.p) <= 0)
			return skill.id;
	return 0;
}

void MonsterBrain::checkRampageStatus()
{
	const MonsterRow &row = me.row;
	const bool hurtEnough = row.rampageHp > 0 && me.attr.hp <= row.rampageHp && row.rampageDuration > 0;
	if(!hurtEnough) {
		if(isRaging) {
			rageEnd = 0;
			leaveRampage();
		}
	} else if(!isRaging && (rageEnd == 0 || rageEnd + row.rampageCD <= now())) {
		rageEnd = now() + row.rampageDuration;
		enterRampage();
	} else if(isRaging && row.rampageCD > 0 && rageEnd <= now())
		leaveRampage();
}

void MonsterBrain::enterRampage()
{
	cclog("enter rampage status, monster %d", me.getInstID().value());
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
