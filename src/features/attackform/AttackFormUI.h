#pragma once
#include "features/attackform/FormAttempt.h"
#include "features/attackform/StatueRing.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct AttFormStepRow;
using FormationStepTried = struct SCMD13101;

// The eight formations, one page each, with the price of the next attempt. The player can't turn the page during an
// attempt.
class AttackFormUI : public Screen<AttackFormUI> {
public:
	static constexpr const char *NAME = "AttackFormUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void attackFormMsgReturn(const FormationStepTried &reply);

private:
	struct Page {
		const AttFormRow *form = nullptr;
		std::unique_ptr<StatueRing> ring;
		bool isLimit = false; // whether the player's level is too low for this formation
	};
	struct PaymentLabels;

	void initFormList();
	void initAttributes();
	void renderForm(ListItem &cell, const AttFormRow &row);
	int currentForm() const { return forms->get_cur_page(); }
	void turnPage(int pages); // by this number of pages

	void onAttackForm(int paymentType);
	void showBrokenStatue(int form);

	void updateGeneralInfo();
	void updateFormInfo();
	void showPrices(int form);
	void showPaymentOption(const PaymentLabels &labels, const AttFormStepRow &row, int price, int balance);
	void clearPaymentOption(const PaymentLabels &labels);
	void setAttributeTableOpen(bool open);

	List<const AttFormRow *> *forms = nullptr;
	List<int> *attributes = nullptr;
	std::map<int, Page> pages; // by formation id; pages that the player hasn't come near are missing
	std::unique_ptr<FormAttempt> attempt;
	bool isAttributeTableOpen = true;
};
