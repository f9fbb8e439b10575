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
#include "scene/BodyChanges.h"
#include "scene/ObjMgr.h"
#include "scene/brains/RoleBrain.h"
#include <utility>

namespace {
constexpr double WALK_SPEED = 440; // units per second
constexpr double INVULNERABLE_AFTER_GETTING_UP = 2; // seconds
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
	// The record contains the full life and force of the player.
	attr.hpLim = attr.hp;
	attr.forceLim = attr.force;
}

void Role::initWithBaseMon(const MonsterRow &monster)
{
	mMonTplt = &monster;
	mTpltID = monster.id;
	mSpeed = monster.walkSpeed;
	attr.cloneBA(monster); // a monster row contains only the limits of life and force
	attr.hp = attr.hpLim;
	attr.force = attr.forceLim;
	if(monster.id == GHOST_MON_ID)
		invulnerable.ensureSecondsLeft(Deadline::FOREVER); // the ghost of a defeated player can't be hit
}

void Role::initSceneConfig(const TileMap::Object &placed)
{
	const std::string dialogId = placed.property("dialogID");
	if(dialogId.empty())
		return;
	const std::string speech = the<Registry>().get("inBattleDialog." + dialogId, std::string());
	if(!speech.empty())
		say(speech, MAP_SPEECH);
}

void Role::step(double dt)
{
	Obj::step(dt);
	checkForceUpdate();
}

// Force regenerates in tenths of a point, faster while the role is hit or uses its normal attack.
void Role::checkForceUpdate()
{
	// Minimum number of seconds between two regenerations. A frame regenerates at most once, so a low frame rate makes
	// the real interval longer.
	constexpr double INTERVAL = 0.1;
	constexpr int TENTHS_PER_POINT = 10;
	constexpr int TENTHS_WHILE_HIT = 15, TENTHS_WHILE_ATTACKING = 10, TENTHS_OTHERWISE = 3;

	const double now = the<GameClock>().timeSinceAppStart();
	if(attr.force >= attr.forceLim || now - forceRegeneratedAt <= INTERVAL)
		return;
	forceRegeneratedAt = now;

	const auto state = getState();
	if(state == ObjState::eHITTED || state == ObjState::eFLOAT || state == ObjState::eRECOVER)
		accForce += TENTHS_WHILE_HIT;
	else if(state == ObjState::eSKILL && usesNormalAttack)
		accForce += TENTHS_WHILE_ATTACKING;
	else
		accForce += TENTHS_OTHERWISE;

	// Add the full points, and keep the remaining tenths for the next time.
	attr.force = std::min(attr.force + accForce / TENTHS_PER_POINT, attr.forceLim);
	if(accForce >= TENTHS_PER_POINT)
		updateForceDisplay();
	accForce %= TENTHS_PER_POINT;
}

void Role::onActCompleted(const Act &act)
{
	if(act.state == ObjState::eRECOVER)
		invulnerable.ensureSecondsLeft(INVULNERABLE_AFTER_GETTING_UP);
}

int Role::hurtSoundNumber() const
{
	const RoleTpltRow &sounds = mRoleTplt();
	return attr.hp > 0 ? sounds.hitted_audio : sounds.dead_audio;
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
	const bool wasPosing = isPosing;
	isPosing = true;
	victoryCB = std::move(onPoseEnded);
	if(wasPosing)
		return; // the current pose goes on, and the new callback replaces the previous one

	playVictoryPose();
	const int sound = mRoleTplt().victory_audio;
	if(sound > 0 && battleShow())
		battleShow()->playSound("monster/" + std::to_string(sound));
}

void Role::playVictoryPose()
{
	if(getState() == ObjState::eWALK)
		interruptAndStand(); // tells other clients that the role has stopped, since they aren't told of the pose

	const auto pose = std::make_shared<PlayOnce>(ObjState::eIDLE, "victoryPose");
	pose->onEnded = [this](Ended how) {
		if(!isPosing)
			return; // clearVictoryCB() has ended it
		if(how == Ended::broken && attr.hp > 0)
			return playVictoryPose(); // replaces the act that has just interrupted the pose

		isPosing = false;
		const auto onPoseEnded = std::exchange(victoryCB, nullptr);
		// The callback shows the result of the fight. A player whose hero has left no longer needs it. But if another
		// player wins a duel and leaves, the loser still has to see the result.
		const bool hasHeroLeft = how == Ended::gone && getType() == ObjType::eMainRole;
		if(!hasHeroLeft && onPoseEnded)
			onPoseEnded();
	};
	forceAct(pose);
}

void Role::clearVictoryCB()
{
	if(!isPosing)
		return;
	isPosing = false; // first, or the interrupted pose would start again
	victoryCB = nullptr;
	interruptAndStand();
}

// ---------------------------------------------------------------- other bodies and effects

void Role::changeBody(int monsterId)
{
	const MonsterRow *monster = the<MonsterCfg>().get(monsterId);
	if(!monster)
		return;
	const auto newBody = std::make_shared<Role>(monster->res_id);
	newBody->initAsNewBody(*monster, *this, Color::WHITE);
	the<BodyChanges>().otherRoleChangeBody(*this, newBody);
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
