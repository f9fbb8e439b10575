#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

class Armature;
struct ResRow;

// A pool of skeletal figures, by the path of their file, so that another figure of the same kind is available at once.
// A figure is free when only the pool refers to it, so its users just drop their pointers.
class ArmCache {
public:
	int init(); // call once the resource table is loaded; returns the number of figures to preload
	// Creates one of the figures to preload. `number` goes from 1 to the result of `init`. The figure stays until the
	// game ends.
	void preload(int number);
	void addResourceId(int resId, int count = 1); // creates figures that stay until the next clean-up

	// Returns a free figure, or a new one that joins the pool. If the file is missing, the figure has no bones.
	std::shared_ptr<Armature> takeOrCreate(const ResRow &res);
	// The two steps of `takeOrCreate`: whether the pool has a figure of this file, free or in use; and a free figure,
	// reset to its initial state, or null if there is none.
	bool isInCache(const std::string &path) const;
	std::shared_ptr<Armature> requestArmature(const std::string &path);

	// Removes all figures that weren't preloaded, and unloads files without figures. With `keepInUse`, figures in use
	// and those of attack effects stay.
	void removeAllTemp(bool keepInUse = false);

private:
	struct Figure {
		std::shared_ptr<Armature> armature;
		bool isPersistent = false; // stays until the game ends
		bool isInUse() const { return armature.use_count() > 1; }
	};
	struct Kind {
		int id = 0; // resource id of the first figure
		std::vector<Figure> figures;
	};
	void addOne(const ResRow &res, int count, bool isPersistent);
	Kind &getOrCreateKind(const ResRow &res);

	std::map<std::string, Kind> kinds; // by path
	std::vector<const ResRow *> preloadResInfos; // one entry per figure to preload
};
