#pragma once
#include "engine/Geometry.h"
#include <optional>

class MainRole;
class Obj;

// The map of the scene: its pictures, its areas, and who comes in which wave. No map can be read yet: every scene is
// one open field without enemies.
class MapLayer {
public:
	void changeTiledMap(int /*sceneRow*/) {}
	void clearTiledMap() {}
	void clearObjs() {}			  // its props
	void addSceneElement() {}	  // props and particles
	void addSceneElementLate() {} // townspeople and portals

	int mainRoleIn(MainRole &hero); // the loop that runs first in his area, 0 for none: then its fight has begun
	void readyAll() {}				// everybody may act
	void updateNonMonObjsSubAreas() {}

	std::optional<Rect> getArea(Vec2 /*at*/) const { return {}; }
	std::optional<Rect> getNextArea() const { return {}; }
	int goNextArea() { return -1; } // its loop, 0 for none, -1 when there is no area
	int getCurAreaIndex() const { return 1; }
	bool checkOneForAllInCurArea(int /*monster*/) const { return false; } // with it all others fall
	std::optional<float> check_empty_area() const { return {}; }		  // how far the hero has to walk through it
	bool createDungeonPortal() { return false; }						  // false when the map has none
	void removeEscapeNPC(Obj & /*npc*/) {}
	void checkAndRemoveBlockingMon(Obj & /*monster*/) {}

	void incMonsterCountInCurArea() {} // one that the map doesn't know came
	int get_cur_monster_wave() const { return 1; }
	bool moreWavesInCurArea() const { return false; }
	bool checkNextWaveInCurArea() { return false; } // lets it in, if there is one
	bool hasMonWaveTimer() const { return getMonWaveTimer() > 0; }
	double getMonWaveTimer() const { return 0; } // seconds from wave to wave
};
