#pragma once
#include "engine/TileMap.h"
#include "scene/actors/LoopProp.h"

// The objects and monsters on the way of a loop: a run in which a short map repeats, lap after lap.
class LoopCourse {
public:
	struct Entry {
		float x = 0, y = 0; // x from the start of the first lap
		int id = 0; // id in the monster table, which also contains lifeless objects
		int mountId = 0;
		LoopProp::Touch touch;
	};
	// Preloads all figures, so that none has to load on the way. An endless loop repeats its laps.
	LoopCourse(const TileMap &lap, int laps, bool endless);

	std::optional<Entry> takeNextObj(double beforeX); // removes and returns the next object before this x
	std::optional<Entry> takeNextMonster(double beforeX);
	// Adds the objects of an earlier lap, but no monsters, to lap number `lap`, which hasn't begun yet.
	void addRepeatedLap(int lap);

private:
	using Entries = std::vector<Entry>; // in reverse order, so that the next entry is the last
	using Laps = std::vector<Entries>;

	Laps readLaps(const TileMap &map, const std::string &group) const;
	static std::optional<Entry> takeNext(Entries &entries, double beforeX);

	const int laps;
	const float width;
	Laps lapsOfObjs;
	Entries objs, monsters;
	int lastRepeated; // number of the lap that was repeated last, from 1; 0 if the last lap was left empty
};
