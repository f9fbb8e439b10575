/*
 * Keeps each requested file as an entry with a weak reference to its graph, and tells the graph
 * through the scheduler once the file is there. Graphs of the scene are held back as a group until
 * the count of outstanding files is back at 0, and then get turns spaced out in time. Other graphs
 * are released path by path.
 */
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
	const bool isInScene = graph->belongsToScene();
	// A file that is already loaded doesn't wait for others. Otherwise, in a fight that keeps requesting files, no
	// figure would ever appear.
	if(the<Armatures>().isLoaded(path)) {
		if(isInScene)
			notifyGraphInTurn({graph, path});
		else
			notifyGraphLater({graph, path});
		return;
	}

	auto &entries = isInScene ? sceneEntries : screenEntries;
	// Only the first request for a path starts a load. Later ones just add their entry and are
	// served by the same callback.
	const bool isAlreadyLoading = std::ranges::any_of(entries, [&](const Entry &it) { return it.path == path; });
	entries.push_back({graph, path});
	if(isAlreadyLoading)
		return;

	if(isInScene) {
		// Counted before the load starts, so that even a callback that ran at once would find its
		// own file in the count.
		outstanding++;
		the<Armatures>().loadAsync(path, [this](float) { onSceneFileLoaded(); });
	} else
		the<Armatures>().loadAsync(
			path, [=, this](float) { onScreenFileLoaded(path); }, true);
}

void GraphLoads::onSceneFileLoaded()
{
	outstanding--;
	if(outstanding > 0)
		return;
	// The list is emptied first, so requests that come in from now on form a new group.
	for(auto &entry : std::exchange(sceneEntries, {}))
		notifyGraphInTurn(entry);
}

void GraphLoads::onScreenFileLoaded(const std::string &path)
{
	std::vector<Entry> loadedEntries, otherEntries;
	for(auto &entry : screenEntries)
		if(entry.path == path)
			loadedEntries.push_back(entry);
		else
			otherEntries.push_back(entry);
	screenEntries = std::move(otherEntries);
	for(auto &entry : loadedEntries)
		notifyGraphLater(entry);
}

void GraphLoads::notifyGraphInTurn(const Entry &entry)
{
	constexpr double SECONDS_BETWEEN_FIGURES = 1.0 / 30;
	const double now = the<Theatre>().engineTime();
	// Turns continue from the last one given, but never start in the past. With `lastTurn` at 4
	// and the time at 10, three graphs get delays of 1/30, 2/30 and 3/30 of a second.
	lastTurn = std::max(lastTurn, now) + SECONDS_BETWEEN_FIGURES;
	notifyGraphLater(entry, lastTurn - now);
}

void GraphLoads::notifyGraphLater(const Entry &entry, double seconds)
{
	const auto notifyGraph = [this, entry] {
		// The entry doesn't keep the graph alive, so it may be gone when the delay is over.
		const auto graph = entry.graph.lock();
		if(!graph)
			return cclog("loadBoneAnimation done but obj seems to be released. obj=%s", entry.path);
		const auto isSameGraph = [&](const Entry &it) { return it.graph.lock() == graph; };
		const bool waitsForEquipment = std::ranges::any_of(screenEntries, isSameGraph); // that was added meanwhile
		if(!waitsForEquipment)
			graph->onFilesLoaded();
	};
	the<Scheduler>().delayCall(notifyGraph, seconds);
}
