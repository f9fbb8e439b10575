#pragma once
#include "engine/TileMap.h"
#include "scene/actors/SceneObj.h"

// What lies on an endless road and who comes along it: the laps of a short map, laid end to end.
class LoopCourse {
public:
	struct Entry {
		float x = 0, y = 0; // x from the start of the first lap
		int id = 0; // of the monster table, also for what only lies there
		int mountId = 0;
		SceneObj::Touch touch;
	};
	// An endless road repeats its laps. Their figures are asked for now, so that nobody waits for them on the way.
	LoopCourse(const TileMap &lap, int laps, bool endless);

	std::optional<Entry> nextObj(double before); // the next one that lies before there
	std::optional<Entry> nextMonster(double before);
	void repeat(int lap); // as that one, which hasn't begun yet, comes one that was there already; monsters don't

private:
	using Entries = std::vector<Entry>; // the last one comes first
	using Laps = std::vector<Entries>;

	Laps read(const TileMap &map, const std::string &group) const;
	static std::optional<Entry> next(Entries &of, double before);

	const int laps;
	const float width;
	Laps lapsOfObjs;
	Entries objs, monsters;
	int lastRepeated; // from 1; 0: a single lap had its turn off
};
