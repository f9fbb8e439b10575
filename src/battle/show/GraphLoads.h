#pragma once
#include <memory>
#include <string>
#include <vector>

class Graph;

// Loads files for Graph nodes. The characters of a scene wait until all their files have loaded and then appear one
// after another, so that a scene full of new figures doesn't create them all in one frame. Other figures, mostly on
// screens, don't wait for them: each appears as soon as its own files, including those of its equipment, have loaded.
class GraphLoads {
public:
	void load(const std::shared_ptr<Graph> &graph, const std::string &path); // calls `Graph::onFilesLoaded` afterwards

private:
	struct Entry {
		std::weak_ptr<Graph> graph;
		std::string path;
	};
	void onSceneFileLoaded();
	void onScreenFileLoaded(const std::string &path);
	void notifyGraphLater(const Entry &entry, double seconds = 0);
	void notifyGraphInTurn(const Entry &entry);

	std::vector<Entry> sceneEntries, screenEntries;
	int outstanding = 0; // files that the scene's characters still wait for
	double lastTurn = 0;
};
