#pragma once
#include "features/skill/SkillController.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class SkillStage;
class TalentPages;

// The player's skills: learnt, raised and put under his thumb here. A small stage shows what the chosen one does.
class TalentAndSkillUI : public Screen<TalentAndSkillUI> {
public:
	static constexpr const char *NAME = "TalentAndSkillUI";
	TalentAndSkillUI();
	~TalentAndSkillUI() override;

	void initUI() override;
	void refresh() override;
	Node *pointAt(const std::string &what) override; // the fourth skill, or another one when only that can be raised

	void addNotice(); // marks what can be learnt or raised now
	void showTalents(); // in place of the skills; no control does so yet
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
	bool firstTap = true; // that one only shows the details
	std::unique_ptr<TalentPages> talentPages;
};
