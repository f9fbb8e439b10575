#pragma once
#include "engine/TileMap.h"
#include "scene/actors/Monster.h"
#include "scene/map/Blockers.h"
#include <utility>

struct Area;
struct MonsterRow;

// The monsters that a map lists, by area and wave, and those that stand there now because of it.
class Waves {
public:
	// Asks for everybody's preload, in the order of the map: so their ids are the same wherever it is loaded.
	void read(const TileMap &map);
	void clear();

	int current() const { return wave; }
	void startWith(int first) { nextStart = first; } // the next area, once
	// The first wave of the current area, with its barriers. How many monsters came.
	int begin();
	bool more() const; // whether one is still to come in the current area
	bool next(); // whether one came; empty ones are passed over

	// A barrier that falls frees the way at once.
	void checkAndRemoveBlockingMon(const Obj &monster);
	void updateNonMonObjsSubAreas() const;

	const std::vector<const MonsterRow *> &bosses() const { return all_bosses; } // of the whole map

	// Monsters of the current area so far, whoever made them.
	int getMonsterCountInCurArea() const { return count; }
	void incMonsterCountInCurArea() { count++; }

private:
	struct Placed {
		int id;
		Vec2 at;
		Rect area;
		SceneConfig config;
		int mount;
		ObjId reserved, reservedMount;
	};
	using Wave = std::vector<Placed>;

	void place(const TileMap::Object &object);
	const std::vector<Wave> *ofArea() const;
	std::vector<Wave> *ofArea() { return const_cast<std::vector<Wave> *>(std::as_const(*this).ofArea()); }
	int create();
	std::shared_ptr<Monster> create(Placed &placed, bool later);
	void mount(Monster &rider, const Placed &placed);
	void release(const Wave &wave);

	std::vector<std::vector<Wave>> byArea; // in the order of the areas; wave 0 holds the barriers
	std::vector<const MonsterRow *> all_bosses;
	Blockers blockers;
	int wave = 1, count = 0;
	std::optional<int> nextStart;
};
