#pragma once
#include "scene/map/BossVoice.h"
#include "scene/map/Loops.h"
#include "scene/map/MapNPCs.h"
#include "scene/map/Portals.h"
#include "scene/map/Scenery.h"
#include "scene/map/Waves.h"

class MainRole;

// The map of the current scene. Loads it, and leads the hero from area to area. BattleCourse decides when he goes on.
class MapLayer {
public:
	MapLayer();
	~MapLayer();

	// Entering a scene: SceneEntry calls these functions in this order.
	bool changeTiledMap(int mapId); // reads "map/<mapId>.tmx"; false if it doesn't exist, then the scene is empty
	void addSceneElement(); // adds props and weather
	void addSceneElementLate(); // adds characters and portals; call after the story that precedes the fight
	int mainRoleIn(MainRole &hero); // enters the area where the hero stands; returns the id of its loop, or NO_LOOP
	void readyAll(); // starts the AI of monsters and followers; call when the player may fight

	// Leaving it
	void clearObjs(); // removes props
	void clearTiledMap();

	const TileMap *getTiledMap() const { return map.get(); }
	Size getTileMapSize() const { return map ? map->size() : Size{}; }
	Size getBgSize(int background) const { return scenery.getBgSize(background); }
	Waves waves;
	Loops loops;

	// Areas. The current area is the<Scene>().areas.current. Some areas begin with a loop, a run that comes before the
	// fight. Entering such an area returns the id of its loop, and the caller starts the area when the loop is over.
	// Other areas are started at once.
	static constexpr int NO_LOOP = 0, NO_NEXT_AREA = -1;
	static bool isLoop(int enteringResult) { return enteringResult > 0; }
	int goNextArea(); // enters the next area; returns the id of its loop, NO_LOOP or NO_NEXT_AREA
	void startArea(); // creates the first monsters, and starts the time limits
	void startNormalArea(); // like startArea, but the monsters attack at once instead of waiting for readyAll
	std::optional<Rect> getArea(Vec2 point) const;
	std::optional<Rect> getNextArea() const;
	int getCurAreaIndex() const; // number of the current area, from 1
	bool checkOneForAllInCurArea(int monsterId) const; // whether the death of this monster alone ends the fight
	// If the current area has no fight: distance after which the hero may go on.
	std::optional<float> check_empty_area() const;
	bool hasMonWaveTimer() const { return getMonWaveTimer() > 0; }
	double getMonWaveTimer() const; // seconds from wave to wave; 0 if a wave only comes when the last one is defeated

	bool createDungeonPortal() { return portals.createDungeonPortal(); } // false if this map leads to no other

private:
	const Area *curArea() const;
	const Area *findAreaToEnter(Vec2 heroPosition) const;

	std::shared_ptr<const TileMap> map;
	Scenery scenery;
	MapNPCs npcs;
	Portals portals;
	BossVoice bossVoice;
};
