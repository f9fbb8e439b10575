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
		brain->launched();
	if(!canChangeToState(ObjState::eSKILL))
		return false;
	authority().launched(*this, next->row);
	chained = nullptr;
	skillMove = std::move(next);
	hits = {};
	dodges = {};
	begin(std::make_shared<SkillAct>(skillMove));
	if(BattleShow *shown = show())
		shown->launched(*this);
	launched();
	return true;
}

bool Obj::demoSkillMove(const SkillMoveLevelRow &row, bool atCreation)
{
	if(!canChangeToState(ObjState::eSKILL))
		return false;
	chained = nullptr;
	skillMove = std::make_shared<SkillMove>(row, atCreation ? SkillMove::atCreation : SkillMove::onScreen);
	hits = {};
	begin(std::make_shared<SkillAct>(skillMove));
	return true;
}

// Starts the next step of the skill. `chained` is cleared even if that fails: a fighter who was hit meanwhile doesn't
// continue the skill after getting up.
void Obj::goOn()
{
	const SkillMoveLevelRow &next = *std::exchange(chained, nullptr);
	if(skillMove->demo)
		demoSkillMove(next, skillMove->demo == SkillMove::atCreation);
	else
		launchSkillMove(next);
}

void Obj::skillEnded()
{
	const auto &skills = the<SkillCfg>();
	const auto place = skills.skillMoveLevelInfoToIdLevelIndex(&skillMove->row);
	const SkillRow *skill = skills.get(place.skillId);
	const bool on = skill && skill->oneKeyLaunch && !skillMove->ordered && (skillMove->demo || mayGoOn());
	chained = on ? skills.getSkillMoveLevel(place.skillId, place.level, place.step + 1) : nullptr;
	if(chained)
		return;
	moveLock.extend(skillMove->row.omTime);
	attackLock.extend(skillMove->row.oaTime);
}

void Obj::moveInSkillTo(Vec2 offset, double seconds)
{
	constexpr float SHORTEST = 2;
	if(auto *skill = actsAs<SkillAct>(); skill && seconds > 0 && offset.length() >= SHORTEST)
		skill->way.head(position() + offset, offset.length() / seconds);
}

bool Obj::isSkillMoveBreakable() const
{
	const auto *skill = actsAs<SkillAct>();
	return !skill || skill->breakable();
}

// Handles a walk during a skill that moves the fighter. The skill then moves him towards the place that he would reach
// by walking for a second.
void Obj::steer(Vec2 velocity)
{
	auto *skill = actsAs<SkillAct>();
	if(!skill || !skillMove->row.moveLaunch)
		return;
	skill->way.head(position() + velocity, velocity.length());
	authority().walked(*this, velocity);
}
