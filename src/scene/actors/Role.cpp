#include "scene/actors/Role.h"
#include "battle/fighter/Acts.h"
#include "battle/show/BattleShow.h"
#include "battle/show/SceneEffect.h"
#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/Log.h"
#include "engine/TileMap.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/ObjMgr.h"
#include "scene/brains/RoleBrain.h"
#include <utility>

namespace {
// A role walks WALK_SPEED units a second. After getting up, it is invulnerable for SAFE_ON_ITS_FEET seconds.
constexpr double WALK_SPEED = 440, SAFE_ON_ITS_FEET = 2;
constexpr Speech MAP_SPEECH{.showTime = 3, .fadeTime = 2, .repeatPause = 10};
constexpr int SHADOW_EFFECT = 54;
}

Role::Role(int resId, ObjType::Value type) : Obj(resId, type)
{
	mSpeed = WALK_SPEED;
	brain = std::make_unique<RoleBrain>(*this);
}

RoleBrain &Role::ai() const
{
	return dynamic_cast<RoleBrain &>(*brain);
}

void Role::AIStart()
{
	brain->start();
}
void Role::AIStop()
{
	brain->stop();
}
bool Role::isAIActive() const
{
	return brain->isActive();
}

const RoleTpltRow &Role::mRoleTplt() const
{
	return the<RoleTpltCfg>().getByCareerGender(mCareer, mGender);
}

void Role::calcPlayerProp(const DATA_BATTLE_ATTR &record)
{
	apply_data_battle_attr(record);
	attr.hpLim = attr.hp;
	attr.forceLim = attr.force;
}

void Role::initWithBaseMon(const MonsterRow &monster)
{
	mMonTplt = &monster;
	mTpltID = monster.id;
	mSpeed = monster.walkSpeed;
	attr.cloneBA(monster);
	attr.hp = attr.hpLim;
	attr.force = attr.forceLim;
	if(monster.id == GHOST_MON_ID)
		invulnerable.ensureSecondsLeft(Deadline::FOREVER); // the ghost of a defeated player can't be hit
}

void Role::initSceneConfig(const TileMap::Object &placed)
{
	const std::string line = placed.property("dialogID");
	const std::string words = line.empty() ? "" : the<Registry>().get("inBattleDialog." + line, std::string());
	if(!words.empty())
		say(words, MAP_SPEECH);
}

void Role::step(double dt)
{
	Obj::step(dt);
	checkForceUpdate();
}

// Force regenerates in tenths of a point, faster while the role is hit or uses its normal attack.
void Role::checkForceUpdate()
{
	constexpr double EVERY = 0.1; // seconds between two regenerations
	constexpr int POINT = 10, BEATEN = 15, STRIKING = 10, ELSE = 3;
	const double now = the<GameClock>().timeSinceAppStart();
	if(attr.force >= attr.forceLim || now - forceRegeneratedAt <= EVERY)
		return;
	forceRegeneratedAt = now;
	const auto state = getState();
	const bool beaten = state == ObjState::eHITTED || state == ObjState::eFLOAT || state == ObjState::eRECOVER;
	const bool striking = state == ObjState::eSKILL && usesNormalAttack;
	accForce += beaten ? BEATEN : striking ? STRIKING : ELSE;
	attr.force = std::min(attr.force + accForce / POINT, attr.forceLim);
	if(accForce >= POINT)
		updateForceDisplay();
	accForce %= POINT;
}

void Role::onActCompleted(const Act &act)
{
	if(act.state == ObjState::eRECOVER)
		invulnerable.ensureSecondsLeft(SAFE_ON_ITS_FEET);
}

int Role::hurtSoundNumber() const
{
	const RoleTpltRow &look = mRoleTplt();
	return attr.hp > 0 ? look.hitted_audio : look.dead_audio;
}

// The role stays on the ground until it is revived.
void Role::death()
{
	cclog("dead:%d, tplt:%d", getInstID().value(), mTpltID);
	sayNode().hide();
	AIStop();
	the<Event>().Trigger(ON_ROLE_DEATH, *this);
}

// ---------------------------------------------------------------- victory

void Role::victory(std::function<void()> onPoseEnded)
{
	const bool poses = victoryCB != nullptr; // victory() may be called twice
	victoryCB = onPoseEnded ? std::move(onPoseEnded) : [] {};
	if(poses)
		return;
	playVictoryPose();
	if(const int sound = mRoleTplt().victory_audio; sound > 0 && battleShow())
		battleShow()->playSound("monster/" + std::to_string(sound));
}

void Role::playVictoryPose()
{
	if(getState() == ObjState::eWALK)
		interruptAndStand(); // tells other clients that the role has stopped, since they aren't told of the pose
	const auto next = std::make_shared<PlayOnce>(ObjState::eIDLE, "victoryPose");
	next->onEnded = [this](Ended how) {
		if(!victoryCB)
			return;
		if(how == Ended::broken && attr.hp > 0)
			return playVictoryPose();
		const auto then = std::exchange(victoryCB, nullptr);
		// If the hero leaves the scene during his pose, the callback isn't called. For other players it is.
		if(how != Ended::gone || getType() != ObjType::eMainRole)
			then();
	};
	forceAct(next);
}

void Role::clearVictoryCB()
{
	if(std::exchange(victoryCB, nullptr))
		interruptAndStand();
}

// ---------------------------------------------------------------- other bodies and effects

void Role::changeBody(int monsterId)
{
	const MonsterRow *monster = the<MonsterCfg>().get(monsterId);
	if(!monster)
		return;
	const auto next = std::make_shared<Role>(monster->res_id);
	next->initAsNewBody(*monster, *this, Color::WHITE);
	the<Game>().otherRoleChangeBody(*this, next);
}

// Gives a new body the identity of the previous one.
void Role::initAsNewBody(const MonsterRow &monster, const Role &oldBody, Rgb nameColor)
{
	initWithBaseMon(monster);
	setName(oldBody.getName(), nameColor);
	mLvl = oldBody.mLvl;
	mCareer = oldBody.mCareer;
	mGender = oldBody.mGender;
	setInstID(oldBody.getInstID());
	loadNow(); // loads the body at once, or the role would be invisible for a moment
}

void Role::addShadowEffect()
{
	if(!mShadowEffect)
		add(mShadowEffect = SceneEffect::create(SHADOW_EFFECT));
}

void Role::removeShadowEffect()
{
	if(const auto effect = std::exchange(mShadowEffect, nullptr))
		effect->remove();
}
