#pragma once
#include "features/ladder/FightReport.h"
#include "ui/Screen.h"
#include <vector>

// A ladder's latest fights as a book of bamboo slips, one for each. Base of the screens that show them:
//
//	class RingReportUI : public Screen<RingReportUI, LadderReports> {
class LadderReports : public DialogUI {
public:
	// `art` begins the names of its pictures.
	template <class Told>
	LadderReports(std::string ladder, std::string art, const std::vector<Told> &told)
		: ladder(std::move(ladder)), art(std::move(art)),
		  fights(told.begin(), told.begin() + std::min(told.size(), MOST))
	{
	}

	void initUI() override;

private:
	static constexpr size_t MOST = 16;

	const std::string ladder, art;
	const std::vector<FightReport> fights;
};
