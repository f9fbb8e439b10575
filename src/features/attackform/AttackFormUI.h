#pragma once
#include "features/attackform/StatueRing.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct AttFormRow;
using FormationStepTried = struct SCMD13101;

// The eight formations, one page each. An attempt lasts from the strike at a statue until the ring has turned.
// Meanwhile the player can't start another one or turn the page.
class AttackFormUI : public Screen<AttackFormUI> {
public:
	static constexpr const char *NAME = "AttackFormUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void attackFormMsgReturn(const FormationStepTried &reply);

private:
	struct Page {
		std::unique_ptr<StatueRing> ring;
		bool isLimit = false; // whether the player's level is too low for this formation
	};
	struct PaymentOption;

	void initFormList();
	void initAttributes();
	void renderForm(ListItem &cell, const AttFormRow &row);
	void updateGeneralInfo();
	void updateFormInfo();
	void showPaymentOption(const PaymentOption &option);

	void onAttackForm(int paymentType);
	void allowNextAttemptIfNoReply();
	void allowNextAttempt();
	void onStatueFallen(int form);
	void onLevelCompleted(int form, bool isFormComplete);
	void showFormUpgradeMsg(int form);

	void turnPage(int pages); // by this number of pages
	void setAttributeTableOpen(bool open);

	int currentForm() const { return forms->get_cur_page(); }
	StatueRing *findRing(int form);

	List<const AttFormRow *> *forms = nullptr;
	List<int> *attributes = nullptr;
	std::map<int, Page> pages;
	bool isAttacking = false, isFalling = false;
};
