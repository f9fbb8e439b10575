#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

class Armature;
struct ResRow;

// The pool of skeletal figures, by the path of their file, so that the next of a kind is there at once. A figure is
// free when nobody but the pool holds it: whoever shows one just lets go of it.
class ArmCache {
public:
	int init(); // once the resource table is loaded; returns how many figures want to be built before the game starts
	void preload(int place); // from 1; builds a figure that stays for the whole run
	void addResourceId(int resId, int count = 1); // builds figures that stay until the next clean-up

	bool isInCache(const std::string &path) const; // free or in use
	std::shared_ptr<Armature> requestArmature(const std::string &path); // a free one, as good as new, or null
	// A free one or a new one, which joins the pool. When its file is missing, the figure without bones.
	std::shared_ptr<Armature> take(const ResRow &res);

	// Drops what isn't there for the whole run, and the files of which nothing is left. With the flag, figures in use
	// and those of flying attacks stay.
	void removeAllTemp(bool keepInUse = false);

private:
	struct Pooled {
		std::shared_ptr<Armature> armature;
		bool persistent = false;
		bool inUse() const { return armature.use_count() > 1; }
	};
	struct Kind {
		int id = 0; // the resource that came first
		std::vector<Pooled> table;
	};
	void addOne(const ResRow &res, int count, bool persistent);

	std::map<std::string, Kind> cache;
	std::vector<const ResRow *> preloadResInfos; // one entry a figure
};

// Seconds of a movement, read from the resource's file; 0 when there is none. A fight that waits for the end of
// something shown waits so long in its own time, whether anybody looks or not.
double lengthOf(int resId, const std::string &movement);
