#pragma once
#include "engine/TileMap.h"
#include "scene/actors/Monster.h"
#include "scene/map/Blockers.h"

struct Area;
struct MonsterRow;

// The monsters of a map by area and wave, and which of them have come.
class Waves {
public:
	// Requests the preload of all monsters, in the order of the map, so that their ids are the same on all clients and
	// the host.
	void read(const TileMap &map);
	void clear();

	int get_cur_monster_wave() const { return currentWave; }
	// Sets the wave with which the next area starts. All areas after it start with their first wave.
	void setWave(int first) { nextFirstWave = first; }
	// Creates the first wave of the current area, and its obstacles. Returns the number of monsters.
	int startFirstWave();
	bool moreWavesInCurArea() const;
	bool checkNextWaveInCurArea(); // starts the next wave that has monsters; false if there is none

	// Call when a monster dies. If it is an obstacle, the way behind it becomes free at once.
	void checkAndRemoveBlockingMon(const Obj &monster);
	void updateNonMonObjsSubAreas() const;

	const std::vector<const MonsterRow *> &bosses() const { return all_bosses; }

	// Number of monsters that have come in the current area, including those that aren't from the map.
	int getMonsterCountInCurArea() const { return monsterCount; }
	// Call for monsters that aren't from the map, such as summoned ones.
	void incMonsterCountInCurArea() { monsterCount++; }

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

	void addPlacedMonster(const TileMap::Object &object);
	const std::vector<Wave> *getWavesInCurArea() const;
	int createWave();
	void createObstacles(const Wave &obstacles);
	std::shared_ptr<Monster> createMonster(const Placed &placed);
	void addMount(Monster &rider, const Placed &placed);
	void releasePreloads(const Wave &wave);

	static constexpr int OBSTACLES = 0; // the obstacles of an area are stored in place of its wave 0
	std::vector<std::vector<Wave>> byArea; // has an entry for each of Areas::all(), in the same order
	std::vector<const MonsterRow *> all_bosses;
	Blockers blockers;
	int currentWave = 1, monsterCount = 0;
	std::optional<int> nextFirstWave;
};
