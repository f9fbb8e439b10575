#include "scene/actors/Monster.h"
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Act.h"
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
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/Captive.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/DashBrain.h"
#include "scene/brains/NormalBrain.h"
#include "scene/brains/PassByBrain.h"
#include "scene/map/MapLayer.h"

namespace {
// The value of a property as a number; 0 if the property is missing or no number.
int numberOf(const SceneConfig &config, const char *key)
{
	const auto it = config.find(key);
	return it == config.end() ? 0 : std::atoi(it->second.c_str());
}

std::string textOf(const SceneConfig &config, const char *key)
{
	const auto it = config.find(key);
	return it == config.end() ? "" : it->second;
}

std::unique_ptr<Brain> brainOf(Monster &monster)
{
	switch(monster.getMonsterType()) {
	case MonsterType::eDashing: return std::make_unique<DashBrain>(monster);
	case MonsterType::eDashingOnce: return std::make_unique<DashBrain>(monster, true);
	case MonsterType::ePassBy: return std::make_unique<PassByBrain>(monster);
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
	if(row.monsterType == MonsterType::eBoss)
		setName(row.name, Color::RED);
	brain = brainOf(*this);
}

Monster::~Monster() = default;

int Monster::getMonsterType() const
{
	return row.monsterType;
}

bool Monster::getIsBlocking() const
{
	return isBlockingConfig && row.monsterType == MonsterType::eNonLiving;
}

// ---------------------------------------------------------------- initial state

void Monster::initSceneConfig(SceneConfig config)
{
	sceneConfig = std::move(config);
	sceneConfigSet = true;
	const auto says = [&](const char *key) { return sceneConfig.contains(key); };
	setExtraParam(textOf(sceneConfig, "extra_param"));
	if(const std::string orient = textOf(sceneConfig, "initOrient"); orient == "left")
		turnLeft();
	else if(orient == "right")
		turnRight();
	const std::string param = textOf(sceneConfig, "initStateParam");
	entrance.prepare(says("initState") ? numberOf(sceneConfig, "initState") : entrance.getKind(), param);
	if(entrance.getKind() == MonsterInitState::eAttackingNPC)
		captive = Captive::create(*this, param);
	if(const double seconds = std::atof(textOf(sceneConfig, "reviveDuration").c_str()); seconds > 0)
		reviveDuration = seconds;
	if(const int group = numberOf(sceneConfig, "reviveGroupID"); group > 0)
		reviveGroup = group;
	if(says("dialogID"))
		dialogInVision = numberOf(sceneConfig, "dialogID");
	if(says("atkGuideID")) {
		dropGuide = numberOf(sceneConfig, "dropGuideID");
		attachedData<GuideSign>().addAtkGuide(*this, numberOf(sceneConfig, "atkGuideID"));
	}
}

// Reads pairs like "camp=1,team_3v3_attack_seq=2". Any characters may separate them.
void Monster::setExtraParam(const std::string &text)
{
	const auto word = [](char sign) { return std::isalnum(static_cast<unsigned char>(sign)) || sign == '_'; };
	for(size_t mark = text.find('='); mark != text.npos; mark = text.find('=', mark + 1)) {
		size_t first = mark, end = mark + 1;
		while(first > 0 && word(text[first - 1]))
			first--;
		while(end < text.size() && word(text[end]))
			end++;
		const std::string key = text.substr(first, mark - first);
		const int value = std::atoi(text.substr(mark + 1, end - mark - 1).c_str());
		if(key == "camp")
			side.camp = value;
		else if(key == "team_3v3_attack_seq")
			team3v3AttackSeq = value;
	}
}

// ---------------------------------------------------------------- target

void Monster::setTarget(const Obj *to)
{
	target = to ? to->getInstID() : ObjId();
}

Obj *Monster::getTarget() const
{
	return scene() && target ? scene()->findObj(target) : nullptr;
}

void Monster::checkAndFindTarget()
{
	if(const Obj *now = getTarget(); now && now->attr.hp != 0)
		return;
	setTarget(nullptr);
	if(!scene())
		return;
	for(ObjId id : targetPriorityTbl)
		if(const Obj *first = scene()->findObj(id); first && first->attr.hp > 0) {
			cclog("inst %d=>%d", getInstID().value(), id.value());
			return setTarget(first);
		}
	targetPriorityTbl.clear();
	setTarget(getNearestObj(scene()->enemiesOf(*this)));
}

Obj *Monster::getNearestObj(const std::vector<Obj *> &among) const
{
	std::vector<Obj *> escorted = among;
	std::erase_if(escorted, [](const Obj *obj) { return obj->getType() != ObjType::eEscapeNPC; });
	return Obj::getNearestObj(escorted.empty() ? among : escorted);
}

// ---------------------------------------------------------------- acts

void Monster::step(double dt)
{
	if(secondsDead)
		*secondsDead += dt;
	Obj::step(dt);
	if(captive && scene())
		captive->step();
}

void Monster::onSkillMoveLaunched()
{
	if(!skillMove->aiTarget)
		// A leap needs a target; the skill has none yet if a message of the server has started it.
		skillMove->aiTarget = target;
	if(captive)
		captive->startBeatingDialog();
}

void Monster::hitEnemy()
{
	if(brain)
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
	if(row.monsterType != MonsterType::eBoss || !battleShow())
		return;
	const BossAudio *audio = the<BossAudioCfg>().get_boss_audio(row.res_id, audioType);
	if(!audio || !audio->percent || the<ShowRandom>().fromOneTo(100) > *audio->percent)
		return;
	if(const int sound = std::atoi(audio->sound.c_str()))
		the<SoundManager>().playBossEffect(sound);
	say(audio->line, {.showTime = 2, .fadeTime = 1});
}

void Monster::jumpIn(const JumpWay &way)
{
	if(entrance.getKind() == MonsterInitState::eFallIn)
		entrance.pendingFallIn(way);
	else
		entrance.jumpIn(way);
}

void Monster::rushOut()
{
	brain->stop();
	Obj::rushOut();
}

bool Monster::floatFly(const Throw &how)
{
	pauseAIFlag = false;
	return Obj::floatFly(how);
}

std::shared_ptr<Node> Monster::makeShadow() const
{
	if(!mRes.showShadow)
		return nullptr;
	const auto shadow = std::make_shared<Sprite>("hs.png");
	if(row.monsterType != MonsterType::eBoss)
		return shadow;
	const auto glow = SceneEffect::create(MonBossShadowEffectId, {.removes = false});
	glow->add(shadow);
	return glow;
}

// Lifeless objects aren't pushed when they collapse.
void Monster::collapse(Vec2 push, double layTime)
{
	Obj::collapse(row.monsterType == MonsterType::eNonLiving ? Vec2{} : push, layTime);
}

int Monster::hurtSoundNumber() const
{
	return attr.hp > 0 ? row.hitted_audio : row.dead_audio;
}

// ---------------------------------------------------------------- being hit

void Monster::takeBlow(const Blow &blow)
{
	wakeUpByBlow(blow);
	const Side &attacker = blow.attacker.side;
	if(MainRole *hero = scene() ? scene()->hero() : nullptr;
	   hero && (attacker.id == hero->getInstID() || attacker.owner == hero->getInstID()))
		hero->mLastAtkMonInstID = getInstID();
	Obj::takeBlow(blow);
}

// Buffs call this function, too. So monsters killed by burning also drop their items.
void Monster::onLifeLoss(double howMuch)
{
	if(!scene())
		return;
	dropItems(howMuch);
	if(attr.hp > 0 && attr.hp <= howMuch)
		createTraps();
}

// Lifeless objects turn red for a moment instead of showing the damage.
void Monster::showHurt(const Blow &blow)
{
	constexpr double BLUSHES = 0.3;
	if(row.monsterType == MonsterType::eNonLiving)
		setColorPeriod(Color::RED, BLUSHES);
	else
		Obj::showHurt(blow);
}

void Monster::wakeUpByBlow(const Blow &blow)
{
	if(captive && blow.damage > 0)
		std::exchange(captive, nullptr)->release();
	else if(entrance.getKind() == MonsterInitState::eStand)
		mSpeed = row.walkSpeed;
	if(entrance.waits) {
		mAlreadyInVision = true;
		stand();
	}
}

void Monster::dropItems(double damage)
{
	auto &random = the<GameRandom>();
	for(const DropRow &drop : calcDropItemWithHp(attr.hp, attr.hp - damage, attr.hpLim, row.monDrop,
												 row.monDrop_independent, dropped, random)) {
		const float aside = random.fromOneTo(201) - 101, up = random.fromOneTo(101) - 51;
		DropItem::dropFrom(*this, drop, {aside, up}, dropGuide);
	}
}

void Monster::createTraps()
{
	for(const MonsterTrap &trap : row.trap_conf) {
		if(trap.type != ObjType::eMonster)
			continue;
		const auto made = the<ObjMgr>().create(ObjType::eMonster, trap.id);
		if(!made)
			continue;
		made->actArea = actArea;
		made->subArea = subArea;
		made->setPosition(position());
		scene()->objJoinScene(made);
		authority().onMonsterAdded(*made);
		the<MapLayer>().incMonsterCountInCurArea();
		made->brain->start();
	}
}

// ---------------------------------------------------------------- death

void Monster::death()
{
	pauseAIFlag = true;
	the<MapLayer>().checkAndRemoveBlockingMon(*this);
	attachedData<GuideSign>().completeGuide();
	pendingDeath([this] { realDeath(); });
}

void Monster::realDeath()
{
	if(isReviveMon()) {
		setVisible(false);
		if(!brain || !brain->isActive())
			return removeSelf();
		secondsDead = 0;
		return brain->reset();
	}
	if(currentAct())
		clearState(); // a monster killed by a buff may still be busy with an act, which would delay its removal
	removeSelf();
	if(row.monsterType == MonsterType::eNonLiving)
		return;
	const auto keep = shared_from_this(); // keeps the monster alive, since a listener may end the scene
	if(scene())
		scene()->events({EventType::eMonsterDeath, this});
	the<Event>().Trigger(ON_MONSTER_REAL_DEATH, *this);
}

void Monster::revive()
{
	secondsDead.reset();
	setHp(attr.hpLim);
	resetState();
	entrance.restartAfterRevival();
	pauseAIFlag = false;
	authority().onRevived(*this);
}

void Monster::freeze()
{
	frozen = true;
	if(brain)
		brain->stop();
	invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	if(secondsDead)
		removeSelf();
}
