/*
 * Takes a monster from its table row through its fight to its removal or revival. The constructor
 * fills the attributes and chooses a brain, and `initSceneConfig` then applies the properties from
 * the map. A blow first wakes the monster and frees its captive, and only then reaches the base
 * class. `death` pauses the AI and hands `realDeath` to the base class as a callback, which
 * removes the monster or starts the revival clock. `step` advances that clock, and `revive` stops
 * it and resumes the AI.
 */
#include "scene/actors/Monster.h"
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Act.h"
#include "battle/show/BattleLines.h"
#include "battle/show/GuideSign.h"
#include "battle/show/SceneEffect.h"
#include "battle/skill/SkillMove.h"
#include "config/Registry.h"
#include "config/tables/BossAudioCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include "core/SoundManager.h"
#include "engine/Sprite.h"
#include "scene/Scene.h"
#include "scene/actors/Captive.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/DashBrain.h"
#include "scene/brains/NormalBrain.h"
#include "scene/brains/PassByBrain.h"
#include "scene/map/MapLayer.h"

namespace {
std::unique_ptr<Brain> createBrain(Monster &monster)
{
	switch(monster.getMonsterType()) {
	case MonsterType::eDashing: return std::make_unique<DashBrain>(monster);
	case MonsterType::eDashingOnce: return std::make_unique<DashBrain>(monster, true);
	case MonsterType::ePassBy: return std::make_unique<PassByBrain>(monster);
	// Bosses and lifeless objects have no case of their own and get this brain, too.
	default: return std::make_unique<NormalBrain>(monster);
	}
}
}

std::shared_ptr<Monster> Monster::create(int id)
{
	if(const MonsterRow *row = the<MonsterCfg>().get(id))
		return std::make_shared<Monster>(*row);
	ccerr("invalid monID %d", id);
	return nullptr;
}

Monster::Monster(const MonsterRow &row, ObjType::Value type) : Obj(row.res_id, type), row(row)
{
	attr = row;
	// The monster starts with full life and force, whatever the row's current values are.
	attr.hp = attr.hpLim;
	attr.force = attr.forceLim;
	mTpltID = row.id;
	mLvl = row.lvl;
	mSpeed = row.walkSpeed;
	mLayTime = row.lay_time;
	superBodyOverride = row.super_body;
	beAtkRect = row.getHittableArea();
	refloats.limit = the<Registry>().get("battleConf.totalRefloatLimPVE", 0);
	deathEffect = type == ObjType::eMonster ? MonDeathEffectId : 0;
	if(isBoss())
		setName(row.name, Color::RED);
	brain = createBrain(*this);
}

// Defined here because the header only declares Captive, and a unique_ptr needs the complete type
// to delete it.
Monster::~Monster() = default;

int Monster::getMonsterType() const
{
	return row.monsterType;
}

bool Monster::isBoss() const
{
	return row.monsterType == MonsterType::eBoss;
}

bool Monster::isLifeless() const
{
	return row.monsterType == MonsterType::eNonLiving;
}

bool Monster::getIsBlocking() const
{
	// Both are needed: a living monster never blocks the way, even if the map marks it as an
	// obstacle.
	return isBlockingConfig && isLifeless();
}

// ---------------------------------------------------------------- initial state

void Monster::initSceneConfig(SceneConfig config)
{
	sceneConfig = std::move(config);
	sceneConfigSet = true;

	// Reads the member, because the parameter has been moved from.
	const MonsterSetup setup(sceneConfig);
	if(setup.camp)
		side.camp = *setup.camp;
	if(setup.team3v3AttackSeq)
		team3v3AttackSeq = setup.team3v3AttackSeq;
	if(setup.facing)
		setOrient(*setup.facing);

	// Without an "initState" property, the entrance keeps its kind but still gets the parameter.
	// The kind is checked only afterwards, since this call may change it.
	entrance.prepare(setup.initState.value_or(entrance.getKind()), setup.initStateParam);
	if(entrance.getKind() == MonsterInitState::eAttackingNPC)
		captive = Captive::create(*this, setup.initStateParam);

	// Values of 0 or less count as not configured and leave the defaults in place.
	if(setup.reviveDuration > 0)
		revival.delay = setup.reviveDuration;
	if(setup.reviveGroup > 0)
		revival.group = setup.reviveGroup;

	if(setup.dialogInVision)
		dialogInVision = *setup.dialogInVision;
	// The guide for dropped items is used only if an attack guide is configured as well.
	if(setup.attackGuide) {
		loot.guideId = setup.dropGuide;
		attachedData<GuideSign>().addAtkGuide(*this, *setup.attackGuide);
	}
}

// ---------------------------------------------------------------- target

void Monster::setTarget(const Obj *to)
{
	// Keeps the id instead of a pointer, so a target that is destroyed leaves nothing dangling.
	// `getTarget` looks it up in the scene each time.
	target = to ? to->getInstID() : ObjId();
}

Obj *Monster::getTarget() const
{
	return scene() && target ? scene()->findObj(target) : nullptr;
}

void Monster::checkAndFindTarget()
{
	const Obj *currentTarget = getTarget();
	// A living target is kept, even if another enemy is nearer by now.
	if(currentTarget && currentTarget->attr.hp != 0)
		return;
	setTarget(nullptr);
	if(!scene())
		return;

	for(ObjId id : targetPriorityTbl) {
		const Obj *preferredTarget = scene()->findObj(id);
		if(preferredTarget && preferredTarget->attr.hp > 0) {
			cclog("inst %d=>%d", getInstID().value(), id.value());
			return setTarget(preferredTarget);
		}
	}
	// Reached only if no preferred target is alive in the scene. The list is dropped for good, so
	// a preferred target that joins later gets no priority.
	targetPriorityTbl.clear();
	setTarget(getNearestObj(scene()->enemiesOf(*this)));
}

Obj *Monster::getNearestObj(const std::vector<Obj *> &among) const
{
	std::vector<Obj *> escorted = among;
	std::erase_if(escorted, [](const Obj *obj) { return obj->getType() != ObjType::eEscapeNPC; });
	// If the enemies include one escorted NPC, it is chosen even when others are nearer. Without
	// such NPCs, all of them are compared.
	return Obj::getNearestObj(escorted.empty() ? among : escorted);
}

void Monster::onTargetSeen()
{
	// `reactBeforeBlow` sets the same flag, so a monster that is hit while it waits never says
	// this line.
	const bool isFirstTarget = !mAlreadyInVision;
	mAlreadyInVision = true;
	if(isFirstTarget)
		sayLine(*this, dialogInVision, {.showTime = 5, .fadeTime = 2});
}

// ---------------------------------------------------------------- acts

void Monster::step(double dt)
{
	// Has a value only between `waitForRevival` and `revive`, so the clock stands still for living
	// monsters.
	if(revival.secondsDead)
		*revival.secondsDead += dt;
	Obj::step(dt);
	if(captive && scene())
		captive->step();
}

void Monster::onSkillMoveLaunched()
{
	// A leap needs a target. The skill has none yet if a message of the server has started it.
	if(!skillMove->aiTarget)
		skillMove->aiTarget = target;
	if(captive)
		captive->startBeatingDialog();
}

void Monster::hitEnemy()
{
	brain->onEnemyHit();
}

void Monster::onActCompleted(const Act &act)
{
	if(act.state != ObjState::eRECOVER)
		return;
	playBossVoice(BOSS_AUDIO_TYPE_RECOVER);
	superBody.ensureSecondsLeft(row.standup_super_body_time);
}

void Monster::playBossVoice(int audioType)
{
	if(!isBoss() || !battleShow())
		return;
	const BossAudio *audio = the<BossAudioCfg>().get_boss_audio(row.res_id, audioType);
	// With a percentage of 30, the numbers 1 to 30 let the boss speak and 31 to 100 keep it
	// silent. A percentage that is unset or 0 always keeps it silent.
	if(!audio || !audio->percent || the<ShowRandom>().fromOneTo(100) > *audio->percent)
		return;
	// Text that is empty or doesn't start with a number gives 0. The line is then said without a
	// sound.
	if(const int sound = std::atoi(audio->sound.c_str()))
		the<SoundManager>().playBossEffect(sound);
	say(audio->line, {.showTime = 2, .fadeTime = 1});
}

void Monster::rushOut()
{
	brain->stop();
	if(isPendingRevive())
		return removeSelf(); // a dead monster can't run, and would still be revived
	Obj::rushOut();
}

bool Monster::floatFly(const Throw &how)
{
	resumeAI(); // a monster that is thrown up while it jumps in has entered the fight
	return Obj::floatFly(how);
}

std::shared_ptr<Node> Monster::makeShadow() const
{
	if(!mRes.showShadow)
		return nullptr;
	const auto shadow = std::make_shared<Sprite>("hs.png");
	if(!isBoss())
		return shadow;
	const auto glow = SceneEffect::create(MonBossShadowEffectId, {.removes = false});
	glow->add(shadow);
	return glow;
}

// Lifeless objects aren't pushed when they collapse.
void Monster::collapse(Vec2 push, double layTime)
{
	Obj::collapse(isLifeless() ? Vec2{} : push, layTime);
}

int Monster::hurtSoundNumber() const
{
	// Depends on the life at the time of the call, so a deadly blow gives `dead_audio` only once
	// the life has been taken off.
	return attr.hp > 0 ? row.hitted_audio : row.dead_audio;
}

// ---------------------------------------------------------------- being hit

void Monster::takeBlow(const Blow &blow)
{
	reactBeforeBlow(blow);

	MainRole *hero = scene() ? scene()->hero() : nullptr;
	const Side &attacker = blow.attacker.side;
	// Also true for attackers that the hero owns, not just for his own blows.
	const bool isHitByHero = hero && (attacker.id == hero->getInstID() || attacker.owner == hero->getInstID());
	if(isHitByHero)
		hero->mLastAtkMonInstID = getInstID();

	Obj::takeBlow(blow);
}

// Buffs call this function, too. So monsters killed by burning also drop their items.
void Monster::onLifeLoss(double howMuch)
{
	if(scene())
		loot.onLifeLoss(howMuch);
}

// Lifeless objects turn red for a moment instead of showing the damage.
void Monster::showHurt(const Blow &blow)
{
	constexpr double RED_SECONDS = 0.3;
	if(isLifeless())
		setColorPeriod(Color::RED, RED_SECONDS);
	else
		Obj::showHurt(blow);
}

void Monster::reactBeforeBlow(const Blow &blow)
{
	if(captive && blow.damage > 0) {
		// Taking the captive out first leaves the member empty, so it is released only once. The
		// local pointer keeps it alive until `release` has returned.
		const auto releasedCaptive = std::move(captive);
		releasedCaptive->release();
	}
	if(entrance.getKind() == MonsterInitState::eStand)
		mSpeed = row.walkSpeed;
	// Even a blow without damage ends up here, whereas the captive above is freed only by real
	// damage.
	if(entrance.isWaiting()) {
		mAlreadyInVision = true;
		stand();
	}
}

// ---------------------------------------------------------------- death

void Monster::death()
{
	pauseAI();
	the<MapLayer>().waves.checkAndRemoveBlockingMon(*this);
	attachedData<GuideSign>().completeGuide();
	pendingDeath([this] { realDeath(); });
}

void Monster::realDeath()
{
	// A monster that can be revived leaves before the events below, so listeners aren't told of
	// its death.
	if(isReviveMon())
		return waitForRevival();

	if(currentAct())
		clearState(); // a monster killed by a buff may still be busy with an act, which would delay its removal
	removeSelf();
	// Lifeless objects are removed without a death event.
	if(isLifeless())
		return;

	const auto keep = shared_from_this(); // keeps the monster alive, since a listener may end the scene
	if(scene())
		scene()->events({EventType::eMonsterDeath, this});
	the<Event>().Trigger(ON_MONSTER_REAL_DEATH, *this);
}

// A monster whose AI has been stopped isn't revived any more.
void Monster::waitForRevival()
{
	setVisible(false);
	if(!brain->isActive())
		return removeSelf();
	// From now on `isPendingRevive` is true. With a delay of 5, `isRevivable` becomes true once
	// more than 5 seconds have been counted.
	revival.secondsDead = 0;
	brain->reset();
}

void Monster::revive()
{
	revival.secondsDead.reset();
	setHp(attr.hpLim);
	resetState();
	entrance.restartAfterRevival();
	// Undoes the pause that `death` has set.
	resumeAI();
	authority().onRevived(*this);
}

void Monster::freeze()
{
	frozen = true;
	brain->stop();
	invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	// A dead monster that waits for its revival would otherwise remain in the scene.
	if(isPendingRevive())
		removeSelf();
}
