/*
 * The ladder's report screen, filled with the reports of the ring.
 */
#pragma once
#include "features/ladder/LadderReports.h"

class RingReportUI : public Screen<RingReportUI, LadderReports> {
public:
	static constexpr const char *NAME = "RingReportUI";
	RingReportUI();
};
