/*
 * Shows the arena's fight reports, which count as read once it opens.
 */
#include "features/arena/ArenaReportUI.h"
#include "features/arena/ArenaController.h"

ArenaReportUI::ArenaReportUI() : Screen("arena", "jjc", the<ArenaController>().getArenaInfo().arena_reports)
{
	the<ArenaController>().didReadReport();
}
