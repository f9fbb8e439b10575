#pragma once
#include "engine/Action.h"
#include "engine/Errands.h"
#include "engine/Frames.h"
#include <string>
#include <unordered_map>
#include <vector>

class Files;

// What a skeletal animation's file says, shared by all figures of its kind. res/README.md tells the format.
struct ArmatureData {
	struct Display {
		std::string picture; // by name
		FramePtr frame; // or, when null,
		Vec2 pivot;
		std::string armature; // another skeletal animation by name
	};
	struct Bone {
		std::string name;
		int parent = -1; // -1: the figure itself
		Vec2 at;
		float turn = 0;
		std::vector<Display> displays;
		bool light = false; // added to what lies behind
	};
	struct Pose { // a bone's difference from rest
		Vec2 at;
		float turn = 0, scaleX = 1, scaleY = 1, opacity = 255;
		int show = 0;
		int z = 0; // place in the drawing order

		// Goes part of the way to another pose, but for what it shows and its place in the order.
		void approach(const Pose &other, float share);
	};
	struct Key : Pose {
		float time = 0;
		Ease ease = Ease::linear;
		bool holds = false; // until the next key
	};
	struct Event {
		std::string name;
		float time = 0;
	};
	struct Movement {
		std::string name;
		float length = 0, blend = 0;
		bool loop = false;
		std::vector<std::vector<Key>> tracks; // by bone; an empty one rests
		std::vector<Event> events; // by time
	};

	std::string name;
	std::vector<Bone> bones; // in drawing order, the last in front
	std::vector<int> parentsFirst; // the same in an order in which every parent comes before its children
	std::vector<Movement> movements;

	int bone(const std::string &withName) const; // -1 when there is none
	int movement(const std::string &withName) const;
	Pose poseAt(const Movement &movement, int bone, float time) const;
};
using ArmatureDataPtr = std::shared_ptr<const ArmatureData>;

// The skeletal animations that are loaded, by the name of their file without its ending.
class Armatures {
public:
	bool load(const std::string &name); // at once
	// Beside the game, at most one file a tick, and its pictures; some `first`. When one is done, `progress` hears how
	// much of all outstanding loads that is, 1 at the last; also for files that are missing.
	void loadAsync(const std::string &name, std::function<void(float progress)> progress, bool first = false);
	void unload(const std::string &name); // figures that live keep what they show
	void purge();

	bool hasData(const std::string &name) const { return loaded.contains(name); }
	ArmatureDataPtr data(const std::string &name) const; // the empty armature when there is none

private:
	// A file, and those of what hangs on its bones.
	struct File {
		std::string name;
		std::shared_ptr<ArmatureData> data; // null when there is an error
		std::string error;
	};
	struct Load {
		std::function<void(float)> progress;
		std::shared_ptr<std::vector<File>> files;
		ErrandPtr reading; // null when they are read
		bool first;
	};
	static void read(const Files &from, const std::string &name, std::vector<File> &files, const Armatures *known);
	void keep(const std::vector<File> &files);
	bool arrived(Load &load);
	void loadNext();

	std::unordered_map<std::string, ArmatureDataPtr> loaded;
	std::vector<Load> waiting;
	size_t doneOfBatch = 0;
};
