#include "battle/show/GraphLoads.h"
#include "battle/show/Graph.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "engine/ArmatureData.h"
#include "engine/Theatre.h"
#include <algorithm>
#include <utility>

void GraphLoads::load(const std::shared_ptr<Graph> &waiting, const std::string &path)
{
	const bool crowd = waiting->isOfScene();
	// A file that is already loaded doesn't wait for others. Otherwise, in a fight that keeps requesting files, no
	// figure would ever appear.
	if(the<Armatures>().isLoaded(path))
		return crowd ? completeInTurn({waiting, path}) : complete({waiting, path});
	auto &queue = crowd ? people : others;
	const bool underWay = std::ranges::any_of(queue, [&](const Entry &it) { return it.path == path; });
	queue.push_back({waiting, path});
	if(underWay) // the file is already loading
		return;
	if(!crowd)
		return the<Armatures>().loadAsync(path, [=, this](float) { arrived(path); }, true);
	outstanding++;
	the<Armatures>().loadAsync(path, [this](float) {
		if(--outstanding > 0)
			return;
		for(auto &entry : std::exchange(people, {}))
			completeInTurn(entry);
	});
}

void GraphLoads::arrived(const std::string &path)
{
	const auto come = std::ranges::stable_partition(others, [&](const Entry &it) { return it.path != path; });
	const std::vector<Entry> now(come.begin(), come.end());
	others.erase(come.begin(), come.end());
	for(auto &entry : now)
		complete(entry);
}

void GraphLoads::completeInTurn(const Entry &entry)
{
	constexpr double TURN = 1.0 / 30; // seconds between two figures
	const double now = the<Theatre>().time();
	lastTurn = std::max(lastTurn, now) + TURN;
	complete(entry, lastTurn - now);
}

void GraphLoads::complete(const Entry &entry, double wait)
{
	the<Scheduler>().delayCall(
		[this, entry] {
			const auto graph = entry.waiting.lock();
			if(!graph)
				return cclog("loadBoneAnimation done but obj seems to be released. obj=%s", entry.path);
			if(std::ranges::none_of(others, [&](const Entry &it) { return it.waiting.lock() == graph; }))
				graph->filesLoaded(); // otherwise it waits for equipment that was added meanwhile
		},
		wait);
}
