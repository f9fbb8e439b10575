#pragma once
#include <span>
#include <vector>

// Rules for the list of skills in the skill screen. It leaves out the normal attack.

bool canLearn(int skillId);
bool canLearnOrUpgrade(int skillId);

std::vector<int> getSkillIds(); // in ascending order
std::vector<int> getSkillIdsForList(); // first the skills that can be learnt or upgraded
// Returns the skill to select after a change, or 0 for an empty list. The selected skill only stays selected while it
// can be upgraded or learnt.
int chooseSkill(const std::vector<int> &listedIds, int selectedSkill);
// The skill to which the tutorial points: the fourth one. Once that is learnt and can't be upgraded, the first skill in
// the list that can be upgraded. 0 for none.
int getSkillForTutorial(std::span<const int> listedIds);
