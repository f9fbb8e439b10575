#include "features/wing/WingController.h"
#include "battle/show/Graph.h"
#include "config/tables/WingCfg.h"
#include "core/Log.h"

void WingController::load_wing(Graph &figure, int wing) const
{
	constexpr const char *BONE = "chibang_duiwei";
	figure.removeSubResource(BONE);
	if(wing <= 0)
		return;
	const WingRow *row = the<WingCfg>().get(wing);
	if(!row)
		return ccerr("unknown base wing for id %d", wing);
	cclog("load wing %d, res_id %d", wing, row->res_id);
	figure.addSubResource(row->res_id, BONE);
}
