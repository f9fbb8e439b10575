#pragma once
#include "features/skill/SkillController.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class SkillStage;
class TalentPages;
struct SkillLevelRow;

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
	void initButtons();
	void initSkillSlots();
	void initTalents();

	void fillSkillList();
	int findRowToSelect(const std::vector<int> &skillIds) const;
	void renderSkill(ListItem &cell, int skillId);
	void selectSkill(int skillId, bool demonstrate);
	void showSkillDetails();
	void showNextLevelCosts(const SkillLevelRow *nextLevel); // null at the highest level
	void showCost(const char *labelName, const std::string &cost, bool hasEnough);
	void fillSkillSlots();
	void onSlotTapped(int slot);

	void learnSelectedSkill();
	void upgradeSelectedSkill();
	void playSkillFlight(int skillId, int slot);

	const SkillInfo *getSelectedSkill() const { return the<SkillController>().get_skill_info_by_id(selectedSkill); }
	SkillStage *stage = nullptr;
	List<int> *skillList = nullptr;
	int selectedSkill = 0; // 0 for none
	bool firstTap = true; // The first tap only shows the details, without a demonstration.
	std::unique_ptr<TalentPages> talentPages;
};
