/*
 * Creates at most two queued effects for each update; the rest wait with their old time stamps
 * until they expire.
 */
#include "battle/show/EffectMgr.h"
#include "core/FunctionMonitor.h"
#include "engine/Errors.h"
#include <utility>

namespace {
constexpr int sMaxEffectAddPerUpdate = 2;
constexpr double sEffectTimeout = 0.08; // in seconds; effects that have waited longer are dropped
}

void EffectMgr::update(Node &effectLayer)
{
	const Monitored here("EffectMgr::update");
	const double now = the<GameClock>().timeSinceAppStart();
	int created = 0;
	// The queue is emptied first, so requests added meanwhile don't disturb this loop.
	for(auto &request : std::exchange(requested, {})) {
		if(now - request.ts > sEffectTimeout)
			continue;
		if(created == sMaxEffectAddPerUpdate) {
			requested.push_back(std::move(request));
			continue;
		}
		created++;
		callSafely([&] { request.make(effectLayer); });
	}
}
