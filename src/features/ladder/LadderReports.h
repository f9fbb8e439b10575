#pragma once
#include "features/ladder/FightReport.h"
#include "ui/Screen.h"
#include <vector>

// Base of the screens that list the latest fights on a ladder:
//
//	class RingReportUI : public Screen<RingReportUI, LadderReports> {
class LadderReports : public DialogUI {
public:
	// `art` is the prefix of the ladder's pictures.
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
