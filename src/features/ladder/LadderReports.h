#pragma once
#include "features/ladder/FightReport.h"
#include "ui/Screen.h"
#include <vector>

// Base of the screens that list the latest fights on a ladder:
//
//	class RingReportUI : public Screen<RingReportUI, LadderReports> {
class LadderReports : public DialogUI {
public:
	// The prefixes are those of the ladder's text keys and picture names, as in "ring" and "yanwuchang".
	template <class Record>
	LadderReports(std::string textPrefix, std::string picturePrefix, const std::vector<Record> &records)
		: textPrefix(std::move(textPrefix)), picturePrefix(std::move(picturePrefix)),
		  fights(records.begin(), records.begin() + std::min(records.size(), MAX_REPORTS))
	{
	}

	void initUI() override;

private:
	static constexpr size_t MAX_REPORTS = 16;

	const std::string textPrefix, picturePrefix;
	const std::vector<FightReport> fights;
};
