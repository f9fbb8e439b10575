#include "battle/show/GraphLoads.h"
#include "battle/show/Graph.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "engine/ArmatureData.h"
#include "engine/Theatre.h"
#include <algorithm>
#include <utility>

namespace {
constexpr double TURN = 1.0 / 30; // seconds from one completion to the next
}

void GraphLoads::load(const std::shared_ptr<Graph> &waiting, const std::string &path)
{
	// A file that is there needn't wait for others. Else in a fight that asks all the time nobody would ever have a
	// turn.
	if(the<Armatures>().hasData(path))
		return complete({waiting, path});
	const bool underWay = std::ranges::any_of(queue, [&](const Entry &it) { return it.path == path; });
	queue.push_back({waiting, path});
	if(underWay) // a crowd of one kind needs its file but once
		return;
	outstanding++;
	the<Armatures>().loadAsync(path, [this](float) {
		if(--outstanding > 0)
			return;
		for(auto &entry : std::exchange(queue, {}))
			complete(entry);
	});
}

void GraphLoads::complete(const Entry &entry)
{
	const double now = the<Theatre>().time();
	lastTurn = std::max(lastTurn, now) + TURN;
	the<Scheduler>().delayCall(
		[entry] {
			if(const auto graph = entry.waiting.lock())
				graph->filesLoaded();
			else
				cclog("loadBoneAnimation done but obj seems to be released. obj=%s", entry.path);
		},
		lastTurn - now);
}
