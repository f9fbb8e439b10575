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

const ordered_json NONE = ordered_json::array();

const ordered_json &listIn(const ordered_json &from, const char *name)
{
	const auto &members = from.get_ref<const ordered_json::object_t &>();
	const auto found = members.find(name);
	return found == members.end() ? NONE : found->second;
}

ArmatureData::Key readKey(const ordered_json &from, int restingZ)
{
	ArmatureData::Key key;
	key.time = from.value("t", 0.0f);
	key.at = {from.value("x", 0.0f), from.value("y", 0.0f)};
	key.turn = from.value("turn", 0.0f);
	key.scaleX = from.value("sx", 1.0f);
	key.scaleY = from.value("sy", 1.0f);
	key.opacity = from.value("a", 255.0f);
	key.show = std::clamp(from.value("show", 0.0f), -1.0f, 1e6f);
	key.z = std::clamp(from.value<float>("z", restingZ), -1e6f, 1e6f);
	const std::string ease = from.value("ease", "linear");
	key.holds = ease == "hold";
	const auto known = EASES.find(ease);
	key.ease = known == EASES.end() ? Ease::linear : known->second;
	return key;
}

ArmatureData::Bone readBone(const ordered_json &from, const std::string &folder)
{
	ArmatureData::Bone bone;
	bone.name = from.value("name", "");
	bone.at = {from.value("x", 0.0f), from.value("y", 0.0f)};
	bone.turn = from.value("turn", 0.0f);
	bone.light = bone.name.starts_with("Light");
	for(auto &it : listIn(from, "displays")) {
		ArmatureData::Display display;
		display.picture = it.value("frame", "");
		display.pivot = {it.value("px", 0.0f), it.value("py", 0.0f)};
		if(it.contains("armature"))
			display.armature = folder + it["armature"].get<std::string>();
		bone.displays.push_back(std::move(display));
	}
	return bone;
}

ArmatureData::Movement readMovement(const ordered_json &from, const ArmatureData &data)
{
	ArmatureData::Movement movement;
	movement.name = from.value("name", "");
	movement.length = from.value("length", 0.0f);
	movement.loop = from.value("loop", false);
	movement.blend = from.value("blend", 0.0f);
	movement.tracks.resize(data.bones.size());
	for(auto &[name, keys] : listIn(from, "bones").items()) {
		const int bone = data.bone(name);
		if(bone < 0)
			continue;
		auto &track = movement.tracks[bone];
		for(auto &key : keys)
			track.push_back(readKey(key, bone));
		std::stable_sort(track.begin(), track.end(), [](auto &a, auto &b) { return a.time < b.time; });
	}
	for(auto &event : listIn(from, "events"))
		movement.events.push_back({event.value("name", ""), event.value("t", 0.0f)});
	std::stable_sort(movement.events.begin(), movement.events.end(), [](auto &a, auto &b) { return a.time < b.time; });
	return movement;
}

// Bones may come before their parents in the file. If the parents form a cycle, one of these bones is attached to the
// figure itself.
void orderBones(ArmatureData &data, const ordered_json &bones)
{
	for(size_t i = 0; i < data.bones.size(); i++)
		data.bones[i].parent = data.bone(bones[i].value("parent", ""));
	std::vector<bool> placed(data.bones.size());
	while(data.parentsFirst.size() < data.bones.size()) {
		const size_t before = data.parentsFirst.size();
		for(size_t i = 0; i < data.bones.size(); i++) {
			const int parent = data.bones[i].parent;
			if(placed[i] || (parent >= 0 && !placed[parent]))
				continue;
			placed[i] = true;
			data.parentsFirst.push_back(i);
		}
		if(data.parentsFirst.size() == before)
			data.bones[std::find(placed.begin(), placed.end(), false) - placed.begin()].parent = -1;
	}
}

std::shared_ptr<ArmatureData> readArmature(const std::string &name, const std::string &text)
{
	const ordered_json file = ordered_json::parse(text);
	auto data = std::make_shared<ArmatureData>();
	data->name = name;
	const ordered_json &bones = listIn(file, "bones");
	const std::string folder = name.substr(0, name.rfind('/') + 1);
	for(auto &bone : bones)
		data->bones.push_back(readBone(bone, folder));
	orderBones(*data, bones);
	for(auto &movement : listIn(file, "movements"))
		data->movements.push_back(readMovement(movement, *data));
	return data;
}

// Loads all pictures of an animation ahead. Returns whether they are all loaded.
bool expectPictures(const ArmatureData &data, bool first)
{
	bool there = true;
	for(auto &bone : data.bones)
		for(auto &display : bone.displays)
			there = (!display.frame || the<Textures>().expect(*display.frame, first)) && there;
	return there;
}

template <class List> int placeOf(const List &list, const std::string &name)
{
	const auto it = std::find_if(list.begin(), list.end(), [&](auto &entry) { return entry.name == name; });
	return it == list.end() ? -1 : it - list.begin();
}
}

int ArmatureData::bone(const std::string &withName) const
{
	return withName.empty() ? -1 : placeOf(bones, withName);
}

int ArmatureData::movement(const std::string &withName) const
{
	return placeOf(movements, withName);
}

void ArmatureData::Pose::approach(const Pose &other, float share)
{
	const auto mix = [&](float from, float to) { return from + (to - from) * share; };
	at = at + (other.at - at) * share;
	turn = mix(turn, other.turn);
	scaleX = mix(scaleX, other.scaleX);
	scaleY = mix(scaleY, other.scaleY);
	opacity = mix(opacity, other.opacity);
}

ArmatureData::Pose ArmatureData::poseAt(const Movement &movement, int bone, float time) const
{
	const auto &keys = movement.tracks[bone];
	if(keys.empty()) {
		Pose rest;
		rest.z = bone;
		return rest;
	}
	const auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, auto &key) { return t < key.time; });
	if(next == keys.begin())
		return keys.front();
	const Key &from = next[-1];
	if(next == keys.end() || from.holds)
		return from;
	Pose pose = from;
	pose.approach(*next, eased(from.ease, (time - from.time) / (next->time - from.time)));
	return pose;
}

// Reads a file and the files of its nested animations, except files that are already loaded. A background thread can't
// check this, so it passes null and reads all of them.
void Armatures::read(const Files &from, const std::string &name, std::vector<File> &files, const Armatures *known)
{
	if((known && known->hasData(name)) ||
	   std::any_of(files.begin(), files.end(), [&](auto &file) { return file.name == name; }))
		return;
	const auto text = from.read(name + ".ExportJson");
	if(!text)
		return;
	files.push_back({name});
	try {
		files.back().data = readArmature(name, *text);
	} catch(const ordered_json::exception &error) {
		files.back().error = error.what();
		return;
	}
	const auto data = files.back().data;
	for(auto &bone : data->bones)
		for(auto &display : bone.displays)
			if(!display.armature.empty())
				read(from, display.armature, files, known);
}

void Armatures::keep(const std::vector<File> &files)
{
	for(auto &[name, data, error] : files) {
		if(hasData(name))
			continue;
		if(!data) {
			the<Errors>().caught("can't read the figure " + name + ": " + error);
			continue;
		}
		the<Frames>().addSheet(name + "0", true); // at full resolution, since some screens enlarge figures
		for(auto &bone : data->bones)
			for(auto &display : bone.displays)
				display.frame = the<Frames>().find(display.picture);
		loaded[name] = data;
	}
}

bool Armatures::load(const std::string &name)
{
	std::vector<File> files;
	read(the<Files>(), name, files, this);
	keep(files);
	return hasData(name);
}

void Armatures::loadAsync(const std::string &name, std::function<void(float)> progress, bool first)
{
	if(waiting.empty())
		the<Theatre>().soon([this] { loadNext(); });
	const auto files = std::make_shared<std::vector<File>>();
	ErrandPtr reading;
	if(!hasData(name))
		reading = the<Errands>().send([name, files, from = the<Files>()] { read(from, name, *files, nullptr); });
	if(first && reading)
		the<Errands>().hurry(reading);
	const auto place = first ? std::ranges::find(waiting, false, &Load::first) : waiting.end();
	waiting.insert(place, {std::move(progress), files, reading, first});
}

bool Armatures::arrived(Load &load)
{
	if(load.reading && the<Errands>().helped() && !load.reading->done())
		return false;
	if(load.reading)
		trapped([&] {
			load.reading->finish();
			keep(*load.files);
		});
	load.reading = nullptr;
	for(auto &file : *load.files)
		if(file.data && !expectPictures(*file.data, load.first))
			return false;
	return true;
}

void Armatures::loadNext()
{
	if(!arrived(waiting.front()))
		return the<Theatre>().soon([this] { loadNext(); });
	const Load next = std::move(waiting.front());
	waiting.erase(waiting.begin());
	doneOfBatch++;
	const float share = float(doneOfBatch) / (doneOfBatch + waiting.size());
	if(waiting.empty())
		doneOfBatch = 0;
	else
		the<Theatre>().soon([this] { loadNext(); });
	next.progress(share);
}

void Armatures::unload(const std::string &name)
{
	if(loaded.erase(name))
		the<Frames>().removeSheet(name + "0");
}

void Armatures::purge()
{
	while(!loaded.empty())
		unload(std::string(loaded.begin()->first));
}

ArmatureDataPtr Armatures::data(const std::string &name) const
{
	const auto it = loaded.find(name);
	if(it != loaded.end())
		return it->second;
	auto empty = std::make_shared<ArmatureData>();
	empty->name = name;
	return empty;
}
