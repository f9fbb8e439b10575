#pragma once
#include "features/skill/SkillController.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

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
	// the entry of the fourth skill or, if that skill can't be learnt or upgraded, of another one that can be upgraded
	Node *findTutorialTarget(const std::string &what) override;

	void addNotice(); // marks skills that can be learnt or upgraded now
	void showTalents(); // shows the talent tree; no control calls this yet
	TalentPages *talents() const { return talentPages.get(); }

private:
	void initControls();
	void initSlots();
	void initTalents();

	void fillList();
	int rowToSelect(const std::vector<int> &ids) const;
	void renderSkill(ListItem &cell, int id);
	void choose(int id, bool demonstrates);
	void showDetails();
	void showCost(const char *label, const std::string &cost, bool enough);
	void fillSlots();
	void tapSlot(int slot);

	void learn();
	void upgrade();
	void flyToSlot(int id, int slot);

	const SkillInfo *skill() const { return the<SkillController>().get_skill_info_by_id(selected); }
	SkillStage *stage = nullptr;
	List<int> *skills = nullptr;
	int selected = 0; // 0 for none
	bool firstTap = true; // The first tap only shows the details, without a demonstration.
	std::unique_ptr<TalentPages> talentPages;
};
