#pragma once
#include "net/messages/pt_45.h"
#include "ui/Screen.h"

struct CampInvestmentRow;

// An investment in a travelling merchant. It is paid back in parts, one for each inn on the merchant's road.
class CampInvestUI : public Screen<CampInvestUI> {
public:
	static constexpr const char *NAME = "CampInvestUI";

	static void showDlg(const BarracksInvestment &terms); // does nothing if the merchant has left
	CampInvestUI(const BarracksInvestment &terms, const DATA_CAMP_VISITOR &merchant) : terms(terms), merchant(merchant)
	{
	}
	void initUI() override;

private:
	void showTerms(const CampInvestmentRow &row);
	void showMerchantJourney(const CampInvestmentRow &row);
	void declineUnlessInvested();

	const BarracksInvestment terms;
	const DATA_CAMP_VISITOR merchant;
};
