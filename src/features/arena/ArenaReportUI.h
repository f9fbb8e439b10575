/*
 * Puts the arena's reports into the report list of LadderReports.
 */
#pragma once
#include "features/ladder/LadderReports.h"

class ArenaReportUI : public Screen<ArenaReportUI, LadderReports> {
public:
	static constexpr const char *NAME = "ArenaReportUI";
	ArenaReportUI();
};
