#include "scene/map/LoopCourse.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/MountCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "scene/ObjMgr.h"

namespace {
LoopCourse::Entry readEntry(const TileMap::Object &object, float lapStartX)
{
	LoopCourse::Entry entry{object.at.x + lapStartX, object.at.y, std::atoi(object.name.c_str())};
	entry.mountId = object.numberProperty("mountId");
	entry.touch.effect = object.numberProperty("effect");
	entry.touch.sound = object.numberProperty("sound", entry.touch.sound);
	entry.touch.bounceDist = object.numberProperty("bounceDist");
	return entry;
}

// Returns the number of copies by resource id.
std::map<int, int> countFigures(const std::vector<LoopCourse::Entry> &lap)
{
	std::map<int, int> copies;
	for(auto &entry : lap) {
		if(const MonsterRow *row = the<MonsterCfg>().get(entry.id))
			copies[row->res_id]++;
		if(const MountRow *row = entry.mountId ? the<MountCfg>().getMountById(entry.mountId) : nullptr)
			copies[row->res_id]++;
	}
	return copies;
}

// Preloads figures for the worst case, in which the two laps with most copies of a figure follow each other.
void preloadFigures(const std::vector<std::vector<LoopCourse::Entry>> &laps)
{
	struct TwoLargest {
		int largest = 0, second = 0;
	};
	std::map<int, TwoLargest> copiesInLap; // by resource id
	// Equal counts are left out on purpose. Missing figures are created when they appear.
	for(auto &lap : laps)
		for(auto [resId, count] : countFigures(lap)) {
			auto &[largest, second] = copiesInLap[resId];
			if(count > largest) {
				second = largest;
				largest = count;
			} else if(count < largest)
				second = std::max(second, count);
		}
	for(auto &[resId, copies] : copiesInLap)
		the<ObjMgr>().requestArmCache(resId, copies.largest + copies.second);
}

std::vector<LoopCourse::Entry> joinLaps(const std::vector<std::vector<LoopCourse::Entry>> &laps)
{
	std::vector<LoopCourse::Entry> entries;
	for(auto lap = laps.rbegin(); lap != laps.rend(); ++lap)
		entries.insert(entries.end(), lap->begin(), lap->end());
	std::stable_sort(entries.begin(), entries.end(), [](auto &a, auto &b) { return a.x > b.x; });
	return entries;
}
}

LoopCourse::LoopCourse(const TileMap &lap, int count, bool endless)
	: laps(count), width(lap.size().width), lastRepeated(count)
{
	Laps objLaps = readLaps(lap, "loopObjs"), monsterLaps = readLaps(lap, "loopMons");
	preloadFigures(objLaps);
	preloadFigures(monsterLaps);
	objs = joinLaps(objLaps);
	monsters = joinLaps(monsterLaps);
	if(endless)
		lapsOfObjs = std::move(objLaps);
}

LoopCourse::Laps LoopCourse::readLaps(const TileMap &map, const std::string &name) const
{
	Laps result(laps);
	for(int i = 0; i < laps; i++) {
		const auto *group = map.findGroup(name + std::to_string(i + 1));
		if(!group)
			continue;
		Entries &lap = result[i];
		for(auto &object : group->objects)
			lap.push_back(readEntry(object, i * width));
		std::stable_sort(lap.begin(), lap.end(), [](auto &a, auto &b) { return a.x > b.x; });
	}
	return result;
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

	// Choose from the laps before or after the last one, whichever are more.
	const int earlierLaps = lastRepeated - 1, laterLaps = laps - lastRepeated;
	if(earlierLaps >= laterLaps)
		lastRepeated = the<GameRandom>().fromOneTo(earlierLaps);
	else
		lastRepeated += the<GameRandom>().fromOneTo(laterLaps);

	Entries newEntries = lapsOfObjs[lastRepeated - 1];
	for(auto &entry : newEntries)
		entry.x += (lap - lastRepeated) * width;
	objs.insert(objs.begin(), newEntries.begin(), newEntries.end());
}
