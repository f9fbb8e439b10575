/*
 * Decides which skills the skill screen lists, in which order, and which one it selects or shows
 * in the tutorial. The functions keep no state: they ask the controller each time, so their
 * results can change with the hero's level, coins and experience.
 */
#include "features/skill/SkillRules.h"
#include "config/tables/SkillCfg.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"

namespace {
bool canUpgrade(int skillId)
{
	return the<SkillController>().check_if_skill_can_upgrade(skillId).isPossible;
}
}

bool canLearn(int skillId)
{
	return the<SkillController>().check_if_skill_can_activate(skillId).isPossible;
}

bool canLearnOrUpgrade(int skillId)
{
	return canLearn(skillId) || canUpgrade(skillId);
}

std::vector<int> getSkillIds()
{
	const int normalAttack = the<SkillCfg>().getNormalAttackId(the<RoleController>().get_career());
	std::vector<int> ids;
	// The map is sorted by id, which gives the ascending order.
	for(auto &[id, skill] : the<SkillController>().get_all_skill_infos()) {
		const bool isKnown =
			the<SkillCfg>().get(id); // A newer server may have skills for which this client has no names.
		if(id != normalAttack && isKnown)
			ids.push_back(id);
	}
	return ids;
}

std::vector<int> getSkillIdsForList()
{
	auto ids = getSkillIds();
	// The stable partition keeps the order by id within both groups. If only 3 of the skills 1, 2,
	// 3, 4 is possible, the result is 3, 1, 2, 4.
	std::ranges::stable_partition(ids, canLearnOrUpgrade);
	return ids;
}

int chooseSkill(const std::vector<int> &listedIds, int selectedSkill)
{
	const bool isListed = std::ranges::find(listedIds, selectedSkill) != listedIds.end();
	if(isListed && canLearnOrUpgrade(selectedSkill))
		return selectedSkill;

	// Learning goes before upgrading, even if an upgradable skill stands higher in the list.
	const auto learnableSkill = std::ranges::find_if(listedIds, canLearn);
	if(learnableSkill != listedIds.end())
		return *learnableSkill;
	return listedIds.empty() ? 0 : listedIds.front(); // The first skill can be upgraded, if there is any.
}

int getSkillForTutorial(std::span<const int> listedIds)
{
	constexpr size_t FOURTH = 4;
	const auto ids = getSkillIds();
	if(ids.size() >= FOURTH) {
		// This is the fourth by id, not the fourth row of the list. Its record exists, because the
		// ids come from the controller's own map.
		const int fourthSkill = ids[FOURTH - 1];
		const bool isSkillLearnt = isLearnt(*the<SkillController>().get_skill_info_by_id(fourthSkill));
		if(!isSkillLearnt || canUpgrade(fourthSkill))
			return fourthSkill;
	}

	const auto upgradableSkill = std::ranges::find_if(listedIds, canUpgrade);
	return upgradableSkill == listedIds.end() ? 0 : *upgradableSkill;
}
