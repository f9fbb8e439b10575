#pragma once
#include "engine/Action.h"
#include "engine/BackgroundTasks.h"
#include "engine/Frames.h"
#include <string>
#include <unordered_map>
#include <vector>

class Files;

// The content of a skeletal animation's file, shared by all figures that use it. res/README.md describes the format.
struct ArmatureData {
	struct Display {
		std::string picture; // name of the frame to show
		FramePtr frame; // null if this display is a nested animation
		Vec2 pivot;
		std::string armature; // name of the nested animation
	};
	struct Bone {
		std::string name;
		int parent = -1; // -1: the figure itself
		Vec2 at;
		float turn = 0;
		std::vector<Display> displays;
		bool light = false; // drawn with additive blending
	};
	struct Pose { // relative to the bone's resting pose
		Vec2 at;
		float turn = 0, scaleX = 1, scaleY = 1, opacity = 255;
		int show = 0;
		int z = 0; // place in the drawing order

		// Moves towards another pose by this share of the difference. `show` and `z` stay as they are.
		void blendTowards(const Pose &other, float share);
	};
	struct Key : Pose {
		float time = 0;
		Ease ease = Ease::linear;
		bool holds = false; // no interpolation until the next key
	};
	struct Event {
		std::string name;
		float time = 0;
	};
	struct Movement {
		std::string name;
		float length = 0, blendSeconds = 0;
		bool loop = false;
		std::vector<std::vector<Key>> tracks; // the keys of each bone; a bone without keys keeps its resting pose
		std::vector<Event> events; // sorted by time
	};

	std::string name;
	std::vector<Bone> bones; // in drawing order, the last in front
	std::vector<int> parentsFirst; // indices of the bones, each parent before its children
	std::vector<Movement> movements;

	int boneIndex(const std::string &boneName) const; // -1 if there is no such bone
	const Movement *findMovement(const std::string &movementName) const; // null if there is no such movement
	Pose poseAt(const Movement &movement, int boneIndex, float time) const;
};
using ArmatureDataPtr = std::shared_ptr<const ArmatureData>;

// The loaded skeletal animations, by file name without extension.
class Armatures {
public:
	bool load(const std::string &name); // blocks until the file is read
	// Loads a file and its pictures in the background. Urgent files are loaded before all others. `progress` is called
	// when the file is loaded or turns out to be missing. It gets the finished share of all queued files, from 0 to 1.
	// At most one file is finished per tick.
	void loadAsync(const std::string &name, std::function<void(float progress)> progress, bool urgent = false);
	void unload(const std::string &name); // existing figures keep their data
	void unloadAll();

	bool isLoaded(const std::string &name) const { return loaded.contains(name); }
	ArmatureDataPtr data(const std::string &name) const; // empty if the animation isn't loaded

private:
	// A file that was read. Loading an animation with nested ones reads several files.
	struct File {
		std::string name;
		std::shared_ptr<ArmatureData> data; // null if the file is invalid
		std::string error;
	};
	struct Load {
		std::function<void(float)> progress;
		std::shared_ptr<std::vector<File>> files;
		BackgroundTaskPtr reading; // null if the animation was already loaded, or once the files are read
		bool urgent;
	};
	static void readWithNestedFiles(const Files &from, const std::string &name, std::vector<File> &files,
									const Armatures *known);
	void storeFiles(const std::vector<File> &files);
	bool finishIfReady(Load &load);
	void finishNextLoad();

	std::unordered_map<std::string, ArmatureDataPtr> loaded;
	std::vector<Load> queuedLoads;
	size_t finishedInBatch = 0;
};
