#pragma once
#include <memory>
#include <string>
#include <vector>

class Graph;

// Loads files for display objects. The people of a scene wait for each other's and then complete one after another, so
// that a scene full of new figures does not build them all in one frame. Whatever else is shown, on screens above all,
// doesn't wait for them: it completes when its own files are there, with those of what it wears.
class GraphLoads {
public:
	void load(const std::shared_ptr<Graph> &waiting, const std::string &path); // `Graph::filesLoaded` follows

private:
	struct Entry {
		std::weak_ptr<Graph> waiting;
		std::string path;
	};
	void arrived(const std::string &path);
	void complete(const Entry &entry, double wait = 0);
	void completeInTurn(const Entry &entry);

	std::vector<Entry> people, others;
	int outstanding = 0; // files of the people
	double lastTurn = 0;
};
