#pragma once
#include "ui/widgets/List.h"

class DialogUI;

// The list of the hero's skills in the skill screen. The selected skill is drawn larger.
class SkillListPanel {
public:
	SkillListPanel(const DialogUI &screen, std::function<void(int skillId)> onTapped);
	// Selects a skill and turns to its page. 0 selects none.
	void show(const std::vector<int> &skillIds, int newSelection);
	void markPossibleSkills(); // those that can be learnt or upgraded now
	void turnPage(int step);

	int getSelectedSkill() const { return selectedSkill; } // 0 for none
	std::span<const int> getListedSkills() { return list.get_data(); }
	ListItem *findEntry(int skillId); // null if the skill isn't listed
	ListItem *turnToEntry(int skillId);

private:
	void renderSkill(ListItem &cell, int skillId);
	int findRow(int skillId); // from 1; 0 if the skill isn't listed

	List<int> &list; // skill ids
	int selectedSkill = 0;
};
