#include "battle/show/GraphLoads.h"
#include "battle/show/Graph.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "engine/ArmatureData.h"
#include "engine/Theatre.h"
#include <algorithm>
#include <utility>

void GraphLoads::load(const std::shared_ptr<Graph> &graph, const std::string &path)
{
	const bool crowd = graph->belongsToScene();
	// A file that is already loaded doesn't wait for others. Otherwise, in a fight that keeps requesting files, no
	// figure would ever appear.
	if(the<Armatures>().isLoaded(path))
		return crowd ? notifyGraphInTurn({graph, path}) : notifyGraphLater({graph, path});
	auto &queue = crowd ? sceneEntries : screenEntries;
	const bool underWay = std::ranges::any_of(queue, [&](const Entry &it) { return it.path == path; });
	queue.push_back({graph, path});
	if(underWay) // the file is already loading
		return;
	if(!crowd)
		return the<Armatures>().loadAsync(
			path, [=, this](float) { onFileLoaded(path); }, true);
	outstanding++;
	the<Armatures>().loadAsync(path, [this](float) {
		if(--outstanding > 0)
			return;
		for(auto &entry : std::exchange(sceneEntries, {}))
			notifyGraphInTurn(entry);
	});
}

void GraphLoads::onFileLoaded(const std::string &path)
{
	const auto come = std::ranges::stable_partition(screenEntries, [&](const Entry &it) { return it.path != path; });
	const std::vector<Entry> now(come.begin(), come.end());
	screenEntries.erase(come.begin(), come.end());
	for(auto &entry : now)
		notifyGraphLater(entry);
}

void GraphLoads::notifyGraphInTurn(const Entry &entry)
{
	constexpr double TURN = 1.0 / 30; // seconds between two figures
	const double now = the<Theatre>().engineTime();
	lastTurn = std::max(lastTurn, now) + TURN;
	notifyGraphLater(entry, lastTurn - now);
}

void GraphLoads::notifyGraphLater(const Entry &entry, double seconds)
{
	the<Scheduler>().delayCall(
		[this, entry] {
			const auto graph = entry.graph.lock();
			if(!graph)
				return cclog("loadBoneAnimation done but obj seems to be released. obj=%s", entry.path);
			if(std::ranges::none_of(screenEntries, [&](const Entry &it) { return it.graph.lock() == graph; }))
				graph->onFilesLoaded(); // otherwise the graph waits for equipment that was added meanwhile
		},
		seconds);
}
