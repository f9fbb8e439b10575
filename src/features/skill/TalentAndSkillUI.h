#pragma once
#include "features/skill/SkillDetails.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class SkillSlots;
class SkillStage;
class TalentPages;

// Here the player learns and upgrades skills and puts them on the skill buttons. A small stage demonstrates them.
class TalentAndSkillUI : public Screen<TalentAndSkillUI> {
public:
	static constexpr const char *NAME = "TalentAndSkillUI";
	TalentAndSkillUI();
	~TalentAndSkillUI() override;

	void initUI() override;
	void refresh() override;
	// Returns the list entry of the fourth skill. Once that skill is learnt and can't be upgraded, returns the first
	// entry that can be upgraded. Also turns the list to the page of this entry.
	Node *findTutorialTarget(const std::string &what) override;

	void addNotice(); // marks skills that can be learnt or upgraded now
	void showTalentTree(); // not called by any control yet
	TalentPages *getTalentPages() const { return talentPages.get(); }

private:
	void initSkillList();
	void initButtons();
	void initTalents();

	void fillSkillList();
	void renderSkill(ListItem &cell, int skillId);
	void selectSkill(int skillId);
	void demonstrateSkill(int skillId);

	void onSlotTapped(int slot);
	void learnSelectedSkill();
	void upgradeSelectedSkill();
	void playSkillFlight(int skillId, int slot);

	SkillStage *stage = nullptr;
	List<int> *skillList = nullptr;
	int selectedSkill = 0; // 0 for none
	bool hasTappedSkill = false; // The first tap only shows the details, without a demonstration.
	SkillDetails details{*this};
	std::unique_ptr<SkillSlots> slots;
	std::unique_ptr<TalentPages> talentPages;
};
