#include "battle/show/GraphLoads.h"
#include "battle/show/Graph.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "engine/ArmatureData.h"
#include <utility>

namespace {
constexpr double TURN = 1.0 / 30; // seconds from one completion to the next
}

void GraphLoads::load(const std::shared_ptr<Graph> &waiting, const std::string &path)
{
	queue.push_back({waiting, path});
	outstanding++;
	the<Armatures>().loadAsync(path, [this](float) {
		if(--outstanding == 0)
			completeAll();
	});
}

void GraphLoads::completeAll()
{
	double turn = 0;
	for(auto &entry : std::exchange(queue, {}))
		the<Scheduler>().delayCall(
			[entry] {
				if(const auto graph = entry.waiting.lock())
					graph->filesLoaded();
				else
					cclog("loadBoneAnimation done but obj seems to be released. obj=%s", entry.path);
			},
			turn += TURN);
}
