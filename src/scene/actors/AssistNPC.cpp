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
constexpr float OVER_BAR = 12;
constexpr int VANISHING = 302; // id of the effect when a temporary general vanishes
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
	nameNode().mNameTtf.setY(OVER_BAR);
	placeCareerIcon();
}

void AssistNPC::placeCareerIcon()
{
	const Size name = getName().empty() ? Size{} : nameNode().mNameTtf.size(), icon = mCareerIcon->size();
	mCareerIcon->setPosition(-(name.width + icon.width) / 2, OVER_BAR + std::max(name.height, icon.height) / 2);
}

void AssistNPC::checkAndFindTarget()
{
	const MainRole *hero = scene() ? scene()->hero() : nullptr;
	const Obj *last = hero ? scene()->findObj(hero->mLastAtkMonInstID) : nullptr;
	if(last && last->visible()) // an invisible monster is dead and waits for its revival
		return setTarget(last);
	Monster::checkAndFindTarget();
}

// A summoned general has the same enemies as his caller, as long as the caller is alive.
void AssistNPC::copyCallerEnemyType()
{
	if(!side.caller || !scene())
		return;
	const Obj *caller = scene()->findObj(side.caller);
	side.enemyType = caller && caller->attr.hp > 0 ? caller->side.enemyType : std::nullopt;
}

void AssistNPC::step(double dt)
{
	copyCallerEnemyType();
	Monster::step(dt);
	if(!scene())
		return;
	mHpBar->setPercent(attr.hpLim > 0 ? 100 * attr.hp / attr.hpLim : 0);
	if(mAssistEndTime > 0) {
		const int left = std::ceil(mAssistEndTime - Deadline::now());
		if(left != mLastSecond && left >= 0) {
			mLastSecond = left;
			showSecondsUntilLeaving();
		} else if(left <= 0)
			return endOfDuration();
	}
	const bool free = getState() == ObjState::eIDLE || getState() == ObjState::eWALK;
	if(mSpecialSkillInput <= 0 || !free || attackLock.isRunning())
		return;
	if(const auto *move = getFirstMoveOfSpecialSkill(); move && launchSkillMove(*move)) {
		mSpecialSkillInput = 0;
		onSpecialMoveLaunched();
	}
}

// ---------------------------------------------------------------- time limit of temporary generals

void AssistNPC::setDuration(double seconds)
{
	if(seconds <= 0)
		return;
	mAssistEndTime = Deadline::now() + seconds;
	deathEffect = VANISHING;
	mLastSecond = std::ceil(seconds);
	if(!scene())
		return;
	for(Obj *obj : scene()->findObjsByType(ObjType::eAssistNPC))
		if(auto *other = dynamic_cast<AssistNPC *>(obj); other && other != this && other->mAssistEndTime > 0)
			other->endOfDuration();
}

void AssistNPC::endOfDuration()
{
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
	const float name = getName().empty() ? 0 : nameNode().mNameTtf.size().height;
	const Size digits = mNodeDuration->size();
	mNodeDuration->setPosition(-digits.width / 2, getResourceHeight() + OVER_BAR + name + digits.height / 2);
	sayNode().addExtraChild(mNodeDuration);
}

void AssistNPC::death()
{
	mIsEndOfDuration = true;
	pendingDeath([this] { realDeath(); });
}

void AssistNPC::removeSelf()
{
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
	if(mIsTrap && hasHitSomebody && act.state == ObjState::eSKILL && !hasNextSkillStep()) {
		brain->stop();
		collapseToDeath();
	}
}

void AssistNPC::setSpecialSkillInfo(int id, int level, int slot)
{
	cclog("AssistNPC:setSpecialSkillInfo %d", id);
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
	return specialSkillAI && Deadline::now() > mSpecialSkillCDEndTime ? getFirstMoveOfSpecialSkill() : nullptr;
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

void AssistNPC::applySpecialSkillCD(double seconds)
{
	mSpecialSkillCDEndTime = Deadline::now() + seconds;
	if(onSpecialSkillCD)
		onSpecialSkillCD(seconds);
}
