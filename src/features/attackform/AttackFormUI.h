#pragma once
#include "features/attackform/FormAttempt.h"
#include "features/attackform/FormAttributeTable.h"
#include "features/attackform/StatueRing.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

using FormationStepTried = struct SCMD13101;

// The eight formations, one page each, with the price of the next attempt. The player can't turn the page during an
// attempt.
class AttackFormUI : public Screen<AttackFormUI> {
public:
	static constexpr const char *NAME = "AttackFormUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void attackFormMsgReturn(const FormationStepTried &reply); // called with the result of each attempt

private:
	struct Page {
		const AttFormRow *form = nullptr;
		std::unique_ptr<StatueRing> ring;
		bool isLocked = false; // whether the player's level is too low for this formation
	};

	void initFormList();
	void renderForm(ListItem &cell, const AttFormRow &row);
	int currentForm() const { return forms->get_cur_page(); }
	void turnPage(int pages); // by this number of pages

	void onAttackForm(int paymentType);
	void showBrokenStatue(int form);

	void updateGeneralInfo(); // everything except the pages
	void updateFormInfo(); // the name, level and prices of the current formation

	List<const AttFormRow *> *forms = nullptr;
	std::map<int, Page> pages; // by formation id; pages that the player hasn't come near are missing
	std::unique_ptr<FormAttempt> attempt;
	std::unique_ptr<FormAttributeTable> attributeTable;
};
