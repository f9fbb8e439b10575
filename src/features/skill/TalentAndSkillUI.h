#pragma once
#include "features/skill/SkillController.h"
#include "features/skill/SkillDetails.h"
#include "features/skill/SkillListPanel.h"
#include "ui/Screen.h"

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

	void showTalentTree(); // The talents aren't open to players yet, so no control calls this.
	TalentPages *getTalentPages() const { return talentPages.get(); }

private:
	void initButtons();
	void initTalents();

	void fillSkillList();
	void addNotice(); // marks skills that can be learnt or upgraded now
	const SkillInfo *getSelectedSkill() const; // null for none
	void onSkillTapped(int skillId);
	void onSlotTapped(int slot);
	void learnSelectedSkill();
	void upgradeSelectedSkill();
	void playSkillFlight(int skillId, int slot);

	SkillStage *stage = nullptr;
	bool hasTappedSkill = false;
	std::optional<SkillListPanel> skillList;
	SkillDetails details{*this};
	std::unique_ptr<SkillSlots> slots;
	std::unique_ptr<TalentPages> talentPages;
};
