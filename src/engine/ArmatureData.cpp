/*
 * Parses the JSON text of skeletal animations into ArmatureData, keeps the results by name and
 * samples their key tracks into poses. Loading has two stages: readWithNestedFiles only reads and
 * parses, so it can run in a background task, while storeFiles looks up the frames and fills
 * `loaded`. load runs both stages at once. loadAsync queues them, and finishNextLoad works on the
 * front of the queue, scheduling itself again until the queue is empty. Bones must be read before
 * movements, because tracks are indexed by bone.
 */
#include "engine/ArmatureData.h"
#include "engine/Errors.h"
#include "engine/Files.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"
#include <nlohmann/json.hpp>

using nlohmann::ordered_json; // parses faster than `json`; the slower search doesn't matter in small objects

namespace {
const std::unordered_map<std::string, Ease> EASES = {
	{"linear", Ease::linear}, {"in", Ease::in}, {"out", Ease::out}, {"inout", Ease::sineInOut}};

// findList returns a reference, so its empty result has to outlive the call.
const ordered_json NONE = ordered_json::array();

const ordered_json &findList(const ordered_json &object, const char *name)
{
	// Throws a JSON exception if `object` isn't an object; readWithNestedFiles catches it and
	// records the file as invalid.
	const auto &members = object.get_ref<const ordered_json::object_t &>();
	const auto found = members.find(name);
	return found == members.end() ? NONE : found->second;
}

ArmatureData::Key readKey(const ordered_json &object, int restingZ)
{
	ArmatureData::Key key;
	key.time = object.value("t", 0.0f);
	key.at = {object.value("x", 0.0f), object.value("y", 0.0f)};
	key.turn = object.value("turn", 0.0f);
	key.scaleX = object.value("sx", 1.0f);
	key.scaleY = object.value("sy", 1.0f);
	key.opacity = object.value("a", 255.0f);
	// Clamped while still a float, because converting a float that doesn't fit into an int is
	// undefined. A value of -3 becomes -1, which hides the bone.
	key.show = std::clamp(object.value("show", 0.0f), -1.0f, 1e6f);
	key.z = std::clamp(object.value<float>("z", restingZ), -1e6f, 1e6f);

	const std::string easeName = object.value("ease", "linear");
	// "hold" isn't in EASES, so `ease` becomes linear as for unknown names, but poseAt checks
	// `holds` first and doesn't use it.
	key.holds = easeName == "hold";
	const auto ease = EASES.find(easeName);
	key.ease = ease == EASES.end() ? Ease::linear : ease->second;
	return key;
}

ArmatureData::Bone readBone(const ordered_json &object, const std::string &folder)
{
	ArmatureData::Bone bone;
	bone.name = object.value("name", "");
	bone.at = {object.value("x", 0.0f), object.value("y", 0.0f)};
	bone.turn = object.value("turn", 0.0f);
	bone.light = bone.name.starts_with("Light");

	for(auto &entry : findList(object, "displays")) {
		ArmatureData::Display display;
		display.picture = entry.value("frame", "");
		display.pivot = {entry.value("px", 0.0f), entry.value("py", 0.0f)};
		if(entry.contains("armature"))
			display.armature = folder + entry["armature"].get<std::string>();
		bone.displays.push_back(std::move(display));
	}
	return bone;
}

ArmatureData::Movement readMovement(const ordered_json &object, const ArmatureData &data)
{
	// The sorting is stable, so entries with equal times keep their order in the file. poseAt
	// relies on sorted keys for its binary search.
	const auto isEarlier = [](auto &a, auto &b) { return a.time < b.time; };
	ArmatureData::Movement movement;
	movement.name = object.value("name", "");
	movement.length = object.value("length", 0.0f);
	movement.loop = object.value("loop", false);
	movement.blendSeconds = object.value("blend", 0.0f);

	// One track for each bone, even if it stays empty, since poseAt uses the bone's index without
	// a check.
	movement.tracks.resize(data.bones.size());
	for(auto &[boneName, keys] : findList(object, "bones").items()) {
		const int boneIndex = data.boneIndex(boneName);
		if(boneIndex < 0)
			continue;
		auto &track = movement.tracks[boneIndex];
		for(auto &key : keys)
			track.push_back(readKey(key, boneIndex));
		std::stable_sort(track.begin(), track.end(), isEarlier);
	}

	for(auto &event : findList(object, "events"))
		movement.events.push_back({event.value("name", ""), event.value("t", 0.0f)});
	std::stable_sort(movement.events.begin(), movement.events.end(), isEarlier);
	return movement;
}

// Sets the parent of each bone and fills `parentsFirst`, whatever the order of the bones in the file. If the parents
// form a cycle, one of these bones is attached to the figure itself.
void orderBones(ArmatureData &data, const ordered_json &bones)
{
	// `bones` and `data.bones` have the same order. A missing or unknown parent gives -1, which
	// attaches the bone to the figure.
	for(size_t i = 0; i < data.bones.size(); i++)
		data.bones[i].parent = data.boneIndex(bones[i].value("parent", ""));

	std::vector<bool> isPlaced(data.bones.size());
	// Each pass places the bones whose parent is already placed. If bone 0 is a child of bone 1,
	// the first pass skips 0 and places 1, the second places 0, and the result is {1, 0}.
	while(data.parentsFirst.size() < data.bones.size()) {
		const size_t oldCount = data.parentsFirst.size();
		for(size_t i = 0; i < data.bones.size(); i++) {
			const int parent = data.bones[i].parent;
			if(isPlaced[i] || (parent >= 0 && !isPlaced[parent]))
				continue;
			isPlaced[i] = true;
			data.parentsFirst.push_back(i);
		}

		const bool isCycle = data.parentsFirst.size() == oldCount;
		if(isCycle) {
			// Without a parent, this bone is sure to be placed in the next pass, so the loop ends.
			const auto firstUnplaced = std::find(isPlaced.begin(), isPlaced.end(), false) - isPlaced.begin();
			data.bones[firstUnplaced].parent = -1;
		}
	}
}

std::shared_ptr<ArmatureData> readArmature(const std::string &name, const std::string &text)
{
	const ordered_json file = ordered_json::parse(text);
	auto data = std::make_shared<ArmatureData>();
	data->name = name;

	const ordered_json &bones = findList(file, "bones");
	// Nested animations are named relative to this file: within "ui/hero", "sword" becomes
	// "ui/sword". Without a slash, rfind returns npos, npos + 1 is 0, and the folder is empty.
	const std::string folder = name.substr(0, name.rfind('/') + 1);
	for(auto &bone : bones)
		data->bones.push_back(readBone(bone, folder));
	orderBones(*data, bones);

	for(auto &movement : findList(file, "movements"))
		data->movements.push_back(readMovement(movement, *data));
	return data;
}

// Starts to load the pictures of an animation that will be shown soon. Returns true once all of them are loaded.
bool preloadPictures(const ArmatureData &data, bool urgent)
{
	bool areAllLoaded = true;
	// Doesn't stop at the first picture that isn't loaded, so that one call requests all of them.
	for(auto &bone : data.bones)
		for(auto &display : bone.displays)
			if(display.frame && !the<Textures>().preload(*display.frame, urgent))
				areAllLoaded = false;
	return areAllLoaded;
}
}

int ArmatureData::boneIndex(const std::string &boneName) const
{
	// If several bones share a name, the first is found. An empty name gives -1 even if there is a
	// bone without a name, since orderBones looks up missing parents as "".
	const auto found = std::ranges::find(bones, boneName, &Bone::name);
	return boneName.empty() || found == bones.end() ? -1 : found - bones.begin();
}

const ArmatureData::Movement *ArmatureData::findMovement(const std::string &movementName) const
{
	const auto found = std::ranges::find(movements, movementName, &Movement::name);
	return found == movements.end() ? nullptr : &*found;
}

void ArmatureData::Pose::blendTowards(const Pose &other, float share)
{
	// A share of 0 changes nothing. With 0.25, an opacity of 255 moves towards 55 by a quarter of
	// -200, to 205.
	const auto mix = [&](float from, float to) { return from + (to - from) * share; };
	at = at + (other.at - at) * share;
	turn = mix(turn, other.turn);
	scaleX = mix(scaleX, other.scaleX);
	scaleY = mix(scaleY, other.scaleY);
	opacity = mix(opacity, other.opacity);
}

ArmatureData::Pose ArmatureData::poseAt(const Movement &movement, int boneIndex, float time) const
{
	const auto &keys = movement.tracks[boneIndex];
	if(keys.empty()) {
		// The bone's index as `z` keeps its usual place in the drawing order, as in readKey; the
		// default 0 would not.
		Pose restingPose;
		restingPose.z = boneIndex;
		return restingPose;
	}

	// Finds the first key after `time`. Of several keys at exactly this time, the last one becomes
	// `previous`.
	const auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, auto &key) { return t < key.time; });
	if(next == keys.begin())
		return keys.front();
	const Key &previous = next[-1];
	if(next == keys.end() || previous.holds)
		return previous;

	// Copies `show` and `z` too, so these switch only when the next key is reached.
	Pose pose = previous;
	// The divisor is positive, since next->time > time >= previous.time. Between keys at 1 and 3,
	// time 1.5 gives 0.25.
	const float progress = (time - previous.time) / (next->time - previous.time);
	pose.blendTowards(*next, easedProgress(previous.ease, progress));
	return pose;
}

// Reads a file and the files of its nested animations, except files that are already loaded. A background thread can't
// check this, so it passes null and reads all of them.
void Armatures::readWithNestedFiles(const Files &from, const std::string &name, std::vector<File> &files,
									const Armatures *known)
{
	const bool isAlreadyLoaded = known && known->isLoaded(name);
	const bool wasRead = std::any_of(files.begin(), files.end(), [&](auto &file) { return file.name == name; });
	if(isAlreadyLoaded || wasRead)
		return;
	const auto text = from.read(name + ".ExportJson");
	if(!text)
		return;

	// Added before the nested files are read, so that animations which contain each other don't
	// recurse forever. It also holds the error if parsing fails.
	files.push_back({name});
	try {
		files.back().data = readArmature(name, *text);
	} catch(const ordered_json::exception &error) {
		files.back().error = error.what();
		return;
	}

	// A copy of the pointer, not a reference into `files`, since the recursive calls append to
	// `files` and may move its elements.
	const auto data = files.back().data;
	for(auto &bone : data->bones)
		for(auto &display : bone.displays)
			if(!display.armature.empty())
				readWithNestedFiles(from, display.armature, files, known);
}

void Armatures::storeFiles(const std::vector<File> &files)
{
	for(auto &[name, data, error] : files) {
		// May have been loaded since the reading began, or by an earlier entry in the queue. The
		// data already in use stays.
		if(isLoaded(name))
			continue;
		if(!data) {
			the<Errors>().reportError("can't read the figure " + name + ": " + error);
			continue;
		}

		the<Frames>().addSheet(name + "0", true); // at full resolution, since some screens enlarge figures
		// The sheet must have been added before its frames are looked up. This is also the last
		// chance to change the data, as `loaded` holds it as const.
		for(auto &bone : data->bones)
			for(auto &display : bone.displays)
				display.frame = the<Frames>().find(display.picture);
		loaded[name] = data;
	}
}

bool Armatures::load(const std::string &name)
{
	std::vector<File> files;
	readWithNestedFiles(the<Files>(), name, files, this);
	storeFiles(files);
	// Depends only on the file itself; a nested file that is missing or invalid doesn't make the
	// result false.
	return isLoaded(name);
}

void Armatures::loadAsync(const std::string &name, std::function<void(float)> progress, bool urgent)
{
	// If the queue isn't empty, a call of finishNextLoad is already due. A second one would finish
	// two files per tick.
	if(queuedLoads.empty())
		the<Theatre>().callInNextTick([this] { finishNextLoad(); });

	// Shared by the task, which fills the list, and the queue entry, which reads it once the task
	// is done.
	const auto files = std::make_shared<std::vector<File>>();
	BackgroundTaskPtr reading;
	if(!isLoaded(name))
		reading = the<BackgroundTasks>().enqueue(
			[name, files, from = the<Files>()] { readWithNestedFiles(from, name, *files, nullptr); });
	if(urgent && reading)
		the<BackgroundTasks>().moveToFront(reading);

	// Behind the earlier urgent loads and before the first other one.
	const auto place = urgent ? std::ranges::find(queuedLoads, false, &Load::urgent) : queuedLoads.end();
	queuedLoads.insert(place, {std::move(progress), files, reading, urgent});
}

bool Armatures::finishIfReady(Load &load)
{
	if(load.reading) {
		if(the<BackgroundTasks>().hasThreads() && !load.reading->isDone())
			return false;
		callSafely([&] {
			load.reading->runOrWait();
			storeFiles(*load.files);
		});
		load.reading = nullptr;
	}

	// Skips invalid files. If the file was missing, the list is empty and the load counts as
	// finished, so `progress` is still called.
	for(auto &file : *load.files)
		if(file.data && !preloadPictures(*file.data, load.urgent))
			return false;
	return true;
}

void Armatures::finishNextLoad()
{
	if(!finishIfReady(queuedLoads.front())) {
		the<Theatre>().callInNextTick([this] { finishNextLoad(); });
		return;
	}

	// Taken out of the queue before `progress` is called, because the callback may call loadAsync
	// and so change the queue.
	const Load finishedLoad = std::move(queuedLoads.front());
	queuedLoads.erase(queuedLoads.begin());
	finishedInBatch++;
	// With 4 loads queued, the second to finish gives 2 / (2 + 2) = 0.5, and the last gives 1.
	// Loads added meanwhile lower the share.
	const float finishedShare = float(finishedInBatch) / (finishedInBatch + queuedLoads.size());
	if(queuedLoads.empty())
		finishedInBatch = 0;
	else
		the<Theatre>().callInNextTick([this] { finishNextLoad(); });
	finishedLoad.progress(finishedShare);
}

void Armatures::unload(const std::string &name)
{
	if(loaded.erase(name))
		the<Frames>().removeSheet(name + "0");
}

void Armatures::unloadAll()
{
	// The name is copied because unload still needs it after erasing the entry that owns the key.
	while(!loaded.empty())
		unload(std::string(loaded.begin()->first));
}

ArmatureDataPtr Armatures::data(const std::string &name) const
{
	const auto found = loaded.find(name);
	if(found != loaded.end())
		return found->second;
	// Isn't stored in `loaded`, so the file can still be loaded later.
	auto emptyData = std::make_shared<ArmatureData>();
	emptyData->name = name;
	return emptyData;
}
