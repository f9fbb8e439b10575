/*
 * Runs a general or trap on the hero's side: his target, life bar, time limit and special skill.
 * Each step first copies the caller's enemy type, then lets Monster act, and then updates the bar,
 * the countdown and a requested special skill. A time limit set by setDuration is watched in step
 * and leads through endOfDuration to death, which sets the flag that checkDuration reads.
 */
#include "scene/actors/AssistNPC.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Act.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "engine/Gauge.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/ArtNum.h"
#include <utility>

namespace {
constexpr float NAME_ABOVE_BAR = 12; // between the life bar and the name above it
constexpr int VANISH_EFFECT_ID = 302; // for temporary generals
}

std::shared_ptr<AssistNPC> AssistNPC::create(int monId)
{
	if(const MonsterRow *row = the<MonsterCfg>().get(monId))
		return std::make_shared<AssistNPC>(*row);
	ccerr("invalid monID %d", monId);
	return nullptr;
}

AssistNPC::AssistNPC(const MonsterRow &row)
	: Monster(row, ObjType::eAssistNPC), mIsTrap(row.hpLim <= 0 && row.walkSpeed <= 0),
	  mInfoNode(std::make_shared<Node>())
{
	the<Frames>().addSheet("ui/zhandojiemian");
	mInfoNode->addNew<Sprite>("zhandojiemian_xuetiaodi.png");
	// This pointer and the next one refer to children of mInfoNode, so those must stay in it as
	// long as the general lives.
	mHpBar = &mInfoNode->addNew<Gauge>("zhandojiemian_xuetiao.png");
	mCareerIcon = &mInfoNode->addNew<Sprite>();
	mInfoNode->setY(getResourceHeight());
	mInfoNode->setVisible(!mIsTrap);
	sayNode().addExtraChild(mInfoNode);
}

void AssistNPC::setCareerIcon(const std::string &frame)
{
	mCareerIcon->setFrame(frame);
	placeCareerIcon();
}

void AssistNPC::setName(const std::string &to, std::optional<Rgb> color)
{
	Monster::setName(to, color);
	nameNode().mNameTtf.setY(NAME_ABOVE_BAR);
	placeCareerIcon();
}

// Depends on the sizes of both name and icon, so it has to run after either changes. With a name
// of 100 x 20 and an icon of 30 x 30, the icon goes to x = -65 and y = 12 + 15 = 27.
void AssistNPC::placeCareerIcon()
{
	const Size name = getName().empty() ? Size{} : nameNode().mNameTtf.size();
	const Size icon = mCareerIcon->size();
	mCareerIcon->setPosition(-(name.width + icon.width) / 2, NAME_ABOVE_BAR + std::max(name.height, icon.height) / 2);
}

// Monster's own choice only counts if there is no hero, or if the enemy he hit last is gone or
// invisible.
void AssistNPC::checkAndFindTarget()
{
	const MainRole *hero = scene() ? scene()->hero() : nullptr;
	const Obj *enemyOfHero = hero ? scene()->findObj(hero->mLastAtkMonInstID) : nullptr;
	if(enemyOfHero && enemyOfHero->visible()) // an invisible monster is dead and waits for its revival
		return setTarget(enemyOfHero);
	Monster::checkAndFindTarget();
}

// A summoned general has the same enemies as his caller, as long as the caller is alive.
void AssistNPC::copyCallerEnemyType()
{
	if(!side.caller || !scene())
		return;
	const Obj *caller = scene()->findObj(side.caller);
	const bool isCallerAlive = caller && caller->attr.hp > 0;
	// A dead or vanished caller clears the enemy type, so that the last copied one doesn't stay in
	// force.
	side.enemyType = isCallerAlive ? caller->side.enemyType : std::nullopt;
}

void AssistNPC::step(double dt)
{
	copyCallerEnemyType();
	Monster::step(dt);
	// Outside a scene the time limit isn't checked either; a general whose time runs out there
	// leaves in his first step after joining one.
	if(!scene())
		return;
	// The limit may be 0, as for traps, and must not be divided by.
	mHpBar->setPercent(attr.hpLim > 0 ? 100 * attr.hp / attr.hpLim : 0);

	if(hasTimeLimit()) {
		const int secondsLeft = std::ceil(mAssistEndTime - Deadline::now());
		// After setDuration(5), mLastSecond is already 5, so the first number drawn is 4. On
		// reaching 0, one step draws the 0, and the next step finds it unchanged and ends the
		// general's time. If a long frame skips the 0, the second branch ends it directly.
		if(secondsLeft != mLastSecond && secondsLeft >= 0) {
			mLastSecond = secondsLeft;
			showSecondsUntilLeaving();
		} else if(secondsLeft <= 0)
			return endOfDuration();
	}

	// A request made during another act isn't lost: it waits until the general is idle or walking,
	// unless the button is released before.
	const bool isFree = getState() == ObjState::eIDLE || getState() == ObjState::eWALK;
	const bool isSpecialSkillRequested = mSpecialSkillInput > 0;
	if(!isSpecialSkillRequested || !isFree || attackLock.isRunning())
		return;
	const auto *move = getFirstMoveOfSpecialSkill();
	if(move && launchSkillMove(*move)) {
		// Cleared only after a successful launch; otherwise the next step tries again.
		mSpecialSkillInput = 0;
		onSpecialMoveLaunched();
	}
}

// ---------------------------------------------------------------- time limit of temporary generals

void AssistNPC::setDuration(double seconds)
{
	// Zero or a negative time changes nothing: a permanent general stays permanent, and a running
	// limit goes on.
	if(seconds <= 0)
		return;
	mAssistEndTime = Deadline::now() + seconds;
	deathEffect = VANISH_EFFECT_ID;
	mLastSecond = std::ceil(seconds);
	// The other temporary generals are only sent away if this one is in a scene already, so call
	// this after he has joined.
	if(!scene())
		return;

	for(Obj *obj : scene()->findObjsByType(ObjType::eAssistNPC)) {
		auto *general = dynamic_cast<AssistNPC *>(obj);
		if(general && general != this && general->hasTimeLimit())
			general->endOfDuration();
	}
}

void AssistNPC::endOfDuration()
{
	// While the dying general is still in the scene, step keeps calling this. The flag, set in
	// death(), keeps him from dying again.
	if(mIsEndOfDuration)
		return;
	brain->stop();
	stand();
	death();
}

void AssistNPC::showSecondsUntilLeaving()
{
	if(mNodeDuration)
		mNodeDuration->remove();
	mNodeDuration = getArtNum("common_sxj", mLastSecond);
	const float nameHeight = getName().empty() ? 0 : nameNode().mNameTtf.size().height;
	const Size digits = mNodeDuration->size();
	// The digits stand on top of the name. With a body height of 150, a name 20 high and digits 30
	// high, y is 150 + 12 + 20 + 15 = 197.
	const float y = getResourceHeight() + NAME_ABOVE_BAR + nameHeight + digits.height / 2;
	mNodeDuration->setPosition(-digits.width / 2, y);
	sayNode().addExtraChild(mNodeDuration);
}

void AssistNPC::death()
{
	// Set for every death, also one by lost life. That is why checkDuration() asks for a time
	// limit too: a general without one passes its check even after his death.
	mIsEndOfDuration = true;
	pendingDeath([this] { realDeath(); });
}

void AssistNPC::removeSelf()
{
	// Leaving the followers may release the last other reference, so this one keeps the object
	// alive until the function ends.
	const auto keep = shared_from_this();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->followers->removeFollower(*this);
	Monster::removeSelf();
}

// ---------------------------------------------------------------- skills

void AssistNPC::onSkillMoveLaunched()
{
	Monster::onSkillMoveLaunched();
	hasHitSomebody = false;
}

void AssistNPC::hitEnemy()
{
	Monster::hitEnemy();
	hasHitSomebody = true;
}

void AssistNPC::onActCompleted(const Act &act)
{
	Monster::onActCompleted(act);
	const bool hasFinishedSkill = act.state == ObjState::eSKILL && !hasNextSkillStep();
	// Waits for the last step of the skill, so that a trap plays a skill of several steps to its
	// end before it collapses. The hit must belong to the latest move, as each launch resets the
	// flag.
	if(mIsTrap && hasHitSomebody && hasFinishedSkill) {
		brain->stop();
		collapseToDeath();
	}
}

void AssistNPC::setSpecialSkillInfo(int id, int level, int slot)
{
	cclog("AssistNPC:setSpecialSkillInfo %d", id);
	// An id or level of 0 removes the skill.
	mSpecialSkillInfo = id && level ? std::optional(SlotSkill{id, level, {}}) : std::nullopt;
	if(scene())
		scene()->events({.type = EventType::eAssistSpecialSkillUpdate, .obj = this, .value = double(slot)});
}

const SkillMoveLevelRow *AssistNPC::getFirstMoveOfSpecialSkill() const
{
	const auto &skill = mSpecialSkillInfo;
	return skill ? the<SkillCfg>().getSkillMoveLevel(skill->id, skill->level, 1) : nullptr;
}

const SkillMoveLevelRow *AssistNPC::getSpecialMove() const
{
	// For the AI's choice only. A press of the button is handled in step, which takes the first
	// move directly and so doesn't depend on specialSkillAI.
	if(!specialSkillAI || Deadline::now() <= mSpecialSkillCDEndTime)
		return nullptr;
	return getFirstMoveOfSpecialSkill();
}

void AssistNPC::onSpecialMoveLaunched()
{
	applySpecialSkillCD(specialSkillCD());
}

double AssistNPC::specialSkillCD() const
{
	const auto &skill = mSpecialSkillInfo;
	const auto *level = skill ? the<SkillCfg>().getSkillLevel(skill->id, skill->level) : nullptr;
	return level ? level->cd : 0;
}

double AssistNPC::specialSkillCDLeft() const
{
	return std::max(0.0, mSpecialSkillCDEndTime - Deadline::now());
}

// Replaces a running cooldown instead of adding to it: with 8 seconds left, a call with 3 leaves
// 3. The callback also runs for 0 seconds, which is what specialSkillCD() returns without a skill.
void AssistNPC::applySpecialSkillCD(double seconds)
{
	mSpecialSkillCDEndTime = Deadline::now() + seconds;
	if(onSpecialSkillCD)
		onSpecialSkillCD(seconds);
}
