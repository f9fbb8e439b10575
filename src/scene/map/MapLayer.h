#pragma once
#include "core/Event.h"
#include "scene/map/BossVoice.h"
#include "scene/map/Loops.h"
#include "scene/map/Scenery.h"
#include "scene/map/Waves.h"

class AssistNPC;
class EscapeNPC;
class MainRole;

// The map of the scene in which the player is: what it looks like, who stands there, and which fight comes when.
// When an area is won and what follows is decided by BattleCourse.
class MapLayer {
public:
	MapLayer();
	~MapLayer();

	// Coming and going, in the order of a scene's entry
	bool changeTiledMap(int sceneRow); // false when there is no such map: the scene then is empty
	void addSceneElement(); // props and weather
	void addSceneElementLate(); // people and portals, after the story before the fight
	int mainRoleIn(MainRole &hero); // into the area where he stands; the loop that has to be run first, or 0
	void readyAll(); // everybody may act
	void clearObjs(); // props, when the scene is left
	void clearTiledMap();

	const TileMap *getTiledMap() const { return map.get(); }
	Size getTileMapSize() const { return map ? map->size() : Size{}; }
	Scenery scenery;

	// Areas. The current one is the<Scene>().areas.current.
	std::optional<Rect> getArea(Vec2 point) const;
	std::optional<Rect> getNextArea() const;
	int getCurAreaIndex() const; // from 1
	bool checkOneForAllInCurArea(int monster) const;
	std::optional<float> check_empty_area() const; // no fight: the hero goes on when he is so far in
	void startArea();
	void startNormalArea(); // and lets its monsters act: after a loop, or for a mode that has its own waves
	int goNextArea(); // the loop that has to be run first, 0 when the next area has begun, -1 after the last

	// Loops: areas in which a stretch of running comes before the fight
	double getTMXLoopSpeed(int loop) const;
	std::optional<Rect> getLoopRoleArea(int loop) const;
	std::optional<Vec2> getLoopStartPoint(int loop) const;
	std::shared_ptr<LoopMapLayer> getLoopMapLayer(int loop) { return loops.take(loop); } // once; null for none

	// Waves
	int get_cur_monster_wave() const { return waves.current(); }
	bool moreWavesInCurArea() const { return waves.more(); }
	bool checkNextWaveInCurArea() { return waves.next(); } // whether one came
	bool hasMonWaveTimer() const { return getMonWaveTimer() > 0; }
	double getMonWaveTimer() const;
	int getMonsterCountInCurArea() const { return waves.getMonsterCountInCurArea(); }
	void incMonsterCountInCurArea() { waves.incMonsterCountInCurArea(); } // one that the map doesn't know came
	void checkAndRemoveBlockingMon(const Obj &monster) { waves.checkAndRemoveBlockingMon(monster); }
	void updateNonMonObjsSubAreas() const { waves.updateNonMonObjsSubAreas(); }
	void setWave(int wave) { waves.startWith(wave); }
	Waves waves;

	// Portals and company
	bool createDungeonPortal(); // the way to the next map; false when this one has none
	std::shared_ptr<EscapeNPC> createEscapeNPC(Vec2 at, int monster, ObjId id = {}, bool joins = false);
	void removeEscapeNPC(Obj &npc);
	struct AssistWay {
		ObjId id;
		bool joins = false, follows = true;
	};
	std::shared_ptr<AssistNPC> createAssistNPC(Vec2 at, int monster, AssistWay how = {ObjId(), false, true});

private:
	struct PlacedPortal {
		int id;
		Vec2 at;
		bool killAllMon;
		std::optional<Rect> area; // only while it is fought in
	};
	void checkSum(int sceneRow) const;
	void createNPC(const TileMap::Object &object);
	void readPortals();
	void readPortal(const TileMap::Object &object);
	std::shared_ptr<Obj> realCreatePortal(const PlacedPortal &placed);
	void createStatue();
	void placeFollower(Obj &follower, const MainRole &hero) const;
	const Area *curArea() const;

	std::shared_ptr<const TileMap> map;
	std::map<std::string, ObjId> people; // preloaded, by their name on the map
	std::vector<PlacedPortal> escapePortals;
	std::optional<PlacedPortal> dungeonPortal;
	Subscription growth; // opens more portals
	BossVoice bossVoice;
	Loops loops;
};
