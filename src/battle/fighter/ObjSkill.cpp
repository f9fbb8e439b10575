// Obj: using skills.
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "battle/skill/SkillAct.h"
#include "battle/skill/SkillMove.h"
#include "core/FunctionMonitor.h"
#include "scene/brains/Brain.h"
#include <utility>

bool Obj::launchSkillMove(const SkillMoveLevelRow &row)
{
	return launchSkillMove(std::make_shared<SkillMove>(row));
}

bool Obj::launchSkillMove(std::shared_ptr<SkillMove> next)
{
	const Monitored here("Obj::launchSkillMove");
	if(brain)
		brain->onSkillRequested();
	if(!canChangeToState(ObjState::eSKILL))
		return false;

	authority().onSkillMoveLaunched(*this, next->row);
	nextSkillStep = nullptr;
	skillMove = std::move(next);
	hits = {};
	dodges = {};
	forceAct(std::make_shared<SkillAct>(skillMove));
	if(BattleShow *show = battleShow())
		show->onSkillMoveLaunched(*this);
	onSkillMoveLaunched();
	return true;
}

bool Obj::demoSkillMove(const SkillMoveLevelRow &row, bool atCreation)
{
	if(!canChangeToState(ObjState::eSKILL))
		return false;
	nextSkillStep = nullptr;
	skillMove = std::make_shared<SkillMove>(row, atCreation ? SkillMove::atCreation : SkillMove::onScreen);
	hits = {};
	forceAct(std::make_shared<SkillAct>(skillMove));
	return true;
}

// Starts the next step of the skill. `nextSkillStep` is cleared even if that fails: a fighter who was hit meanwhile
// doesn't continue the skill after getting up.
void Obj::startNextSkillStep()
{
	const SkillMoveLevelRow &next = *std::exchange(nextSkillStep, nullptr);
	if(skillMove->demo)
		demoSkillMove(next, skillMove->demo == SkillMove::atCreation);
	else
		launchSkillMove(next);
}

void Obj::onSkillMoveEnded()
{
	const auto &skills = the<SkillCfg>();
	const auto place = skills.skillMoveLevelInfoToIdLevelIndex(&skillMove->row);
	const SkillRow *skill = skills.get(place.skillId);
	const bool continuesByItself =
		skill && skill->oneKeyLaunch && !skillMove->isStartedByMessage && (skillMove->demo || mayAutoContinueSkill());
	nextSkillStep = nullptr;
	if(continuesByItself)
		nextSkillStep = skills.getSkillMoveLevel(place.skillId, place.level, place.step + 1);
	if(nextSkillStep)
		return;

	moveLock.ensureSecondsLeft(skillMove->row.omTime);
	attackLock.ensureSecondsLeft(skillMove->row.oaTime);
}

void Obj::moveInSkillTo(Vec2 offset, double seconds)
{
	constexpr float MIN_LENGTH = 2;
	auto *skill = currentActAs<SkillAct>();
	if(skill && seconds > 0 && offset.length() >= MIN_LENGTH)
		skill->slide.setDestination(position() + offset, offset.length() / seconds);
}

bool Obj::isSkillMoveBreakable() const
{
	const auto *skill = currentActAs<SkillAct>();
	return !skill || skill->isInterruptedByHits();
}

// Handles a walk during a skill that moves the fighter. The skill then moves him towards the place that he would reach
// by walking for a second.
void Obj::steerSkillMovement(Vec2 velocity)
{
	auto *skill = currentActAs<SkillAct>();
	if(!skill || !skillMove->row.moveLaunch)
		return;
	skill->slide.setDestination(position() + velocity, velocity.length());
	authority().onWalk(*this, velocity);
}
