/*
 * Opens the ladder's list of reports on those of the ring, and tells the controller they are read.
 */
#include "features/ring/RingReportUI.h"
#include "features/ring/RingController.h"

RingReportUI::RingReportUI() : Screen("ring", "yanwuchang", the<RingController>().getRingInfo().ring_reports)
{
	the<RingController>().didReadReport();
}
