#include "scene/map/LoopCourse.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/MountCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/ObjMgr.h"

namespace {
LoopCourse::Entry entryOf(const TileMap::Object &object, float lapBegins)
{
	LoopCourse::Entry entry{object.at.x + lapBegins, object.at.y, std::atoi(object.name.c_str())};
	entry.mountId = object.numberProperty("mountId");
	entry.touch.effect = object.numberProperty("effect");
	entry.touch.sound = object.numberProperty("sound", entry.touch.sound);
	entry.touch.bounceDist = object.numberProperty("bounceDist");
	return entry;
}

// Preloads figures for the worst case, in which the two laps with most copies of a figure follow each other.
void keepFigures(const std::vector<std::vector<LoopCourse::Entry>> &laps)
{
	// By resource id: the largest number of copies in a lap, and the next smaller number.
	std::map<int, std::pair<int, int>> most;
	for(auto &lap : laps) {
		std::map<int, int> here;
		for(auto &entry : lap) {
			if(const MonsterRow *row = the<MonsterCfg>().get(entry.id))
				here[row->res_id]++;
			if(const MountRow *row = entry.mountId ? the<MountCfg>().getMountById(entry.mountId) : nullptr)
				here[row->res_id]++;
		}
		for(auto [resId, count] : here) {
			auto &[first, second] = most[resId];
			if(count > first)
				second = std::exchange(first, count);
			else if(count < first) // Intended: equal counts are left out. Missing figures are created when they appear.
				second = std::max(second, count);
		}
	}
	for(auto &[resId, counts] : most)
		the<ObjMgr>().requestArmCache(resId, counts.first + counts.second);
}

std::vector<LoopCourse::Entry> endToEnd(const std::vector<std::vector<LoopCourse::Entry>> &laps)
{
	std::vector<LoopCourse::Entry> all;
	for(auto lap = laps.rbegin(); lap != laps.rend(); ++lap)
		all.insert(all.end(), lap->begin(), lap->end());
	std::stable_sort(all.begin(), all.end(), [](auto &a, auto &b) { return a.x > b.x; });
	return all;
}
}

LoopCourse::LoopCourse(const TileMap &lap, int count, bool endless)
	: laps(count), width(lap.size().width), lastRepeated(count)
{
	Laps ofObjs = readLaps(lap, "loopObjs"), ofMonsters = readLaps(lap, "loopMons");
	keepFigures(ofObjs);
	keepFigures(ofMonsters);
	objs = endToEnd(ofObjs);
	monsters = endToEnd(ofMonsters);
	if(endless)
		lapsOfObjs = std::move(ofObjs);
}

LoopCourse::Laps LoopCourse::readLaps(const TileMap &map, const std::string &name) const
{
	Laps all(laps);
	for(int lap = 0; lap < laps; lap++)
		if(const auto *group = map.findGroup(name + std::to_string(lap + 1))) {
			for(auto &object : group->objects)
				all[lap].push_back(entryOf(object, lap * width));
			std::stable_sort(all[lap].begin(), all[lap].end(), [](auto &a, auto &b) { return a.x > b.x; });
		}
	return all;
}

std::optional<LoopCourse::Entry> LoopCourse::takeNext(Entries &entries, double beforeX)
{
	if(entries.empty() || entries.back().x >= beforeX)
		return {};
	const Entry entry = entries.back();
	entries.pop_back();
	return entry;
}

std::optional<LoopCourse::Entry> LoopCourse::takeNextObj(double beforeX)
{
	return takeNext(objs, beforeX);
}

std::optional<LoopCourse::Entry> LoopCourse::takeNextMonster(double beforeX)
{
	return takeNext(monsters, beforeX);
}

// Never repeats the same lap twice in a row. If there is only one lap, every other lap stays empty.
void LoopCourse::addRepeatedLap(int lap)
{
	if(lapsOfObjs.empty())
		return;
	cclog("prepare loopObjs for loop %d", lap);
	if(laps == 1 && lastRepeated == 1) {
		lastRepeated = 0;
		return;
	}
	const int before = lastRepeated - 1, after = laps - lastRepeated;
	auto &chance = the<GameRandom>();
	lastRepeated = after <= before ? chance.fromOneTo(before) : lastRepeated + chance.fromOneTo(after);
	Entries ahead = lapsOfObjs[lastRepeated - 1];
	for(auto &entry : ahead)
		entry.x += (lap - lastRepeated) * width;
	objs.insert(objs.begin(), ahead.begin(), ahead.end());
}
