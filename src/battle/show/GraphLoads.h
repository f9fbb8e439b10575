#pragma once
#include <memory>
#include <string>
#include <vector>

class Graph;

// Loads files for display objects and lets those that wait complete one after another, so that a scene full of new
// figures does not build them all in one frame.
class GraphLoads {
public:
	void load(const std::shared_ptr<Graph> &waiting, const std::string &path); // `Graph::filesLoaded` follows

private:
	struct Entry {
		std::weak_ptr<Graph> waiting;
		std::string path;
	};
	void complete(const Entry &entry); // when its turn comes

	std::vector<Entry> queue;
	int outstanding = 0;
	double lastTurn = 0;
};
