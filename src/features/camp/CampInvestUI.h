#pragma once
#include "net/messages/pt_45.h"
#include "ui/Screen.h"

struct CampInvestmentRow;

// A merchant asks for money and travels; at each inn on his road a payment comes in.
class CampInvestUI : public Screen<CampInvestUI> {
public:
	static constexpr const char *NAME = "CampInvestUI";

	static void showDlg(const SCMD45014 &terms); // of a merchant who is here
	CampInvestUI(const SCMD45014 &terms, const DATA_CAMP_VISITOR &merchant) : terms(terms), merchant(merchant) {}
	void initUI() override;

private:
	void showTerms(const CampInvestmentRow &row);
	void showJourney(const CampInvestmentRow &row);
	void leave();

	const SCMD45014 terms;
	const DATA_CAMP_VISITOR merchant;
};
