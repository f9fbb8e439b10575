#pragma once
#include "core/Event.h"
#include "scene/map/BossVoice.h"
#include "scene/map/Loops.h"
#include "scene/map/Scenery.h"
#include "scene/map/Waves.h"

class AssistNPC;
class EscapeNPC;
class MainRole;

// The map of the current scene: its scenery, characters, areas and waves. BattleCourse decides when an area is won, and
// what follows.
class MapLayer {
public:
	MapLayer();
	~MapLayer();

	// Loading and clearing, in the order in which a scene is entered
	bool changeTiledMap(int sceneRow); // false if the map doesn't exist; then the scene is empty
	void addSceneElement(); // adds props and weather
	void addSceneElementLate(); // adds characters and portals; call after the story that precedes the fight
	int mainRoleIn(MainRole &hero); // enters the area where the hero stands; returns the loop that comes first, or 0
	void readyAll(); // starts the AI of monsters and followers
	void clearObjs(); // removes props when the scene is left
	void clearTiledMap();

	const TileMap *getTiledMap() const { return map.get(); }
	Size getTileMapSize() const { return map ? map->size() : Size{}; }
	Scenery scenery;

	// Areas. The current area is the<Scene>().areas.current.
	std::optional<Rect> getArea(Vec2 point) const;
	std::optional<Rect> getNextArea() const;
	int getCurAreaIndex() const; // number of the current area, from 1
	bool checkOneForAllInCurArea(int monsterId) const; // whether the death of this monster alone ends the fight
	// If the current area has no fight: distance after which the hero may go on.
	std::optional<float> check_empty_area() const;
	void startArea();
	void startNormalArea(); // like startArea, but also starts the AI of the monsters
	int goNextArea(); // returns the loop that comes first, 0 if the next area has begun, -1 after the last area

	// Loops: runs that come before the fight in an area
	double getTMXLoopSpeed(int loopId) const;
	std::optional<Rect> getLoopRoleArea(int loopId) const;
	std::optional<Vec2> getLoopStartPoint(int loopId) const;
	// Hands over the layer of the loop. Null after the first call.
	std::shared_ptr<LoopMapLayer> getLoopMapLayer(int loopId) { return loops.takeLayer(loopId); }

	// Waves
	int get_cur_monster_wave() const { return waves.getCurrentWave(); }
	bool moreWavesInCurArea() const { return waves.hasNextWave(); }
	bool checkNextWaveInCurArea() { return waves.startNextWave(); } // starts the next wave; false if there is none
	bool hasMonWaveTimer() const { return getMonWaveTimer() > 0; }
	double getMonWaveTimer() const;
	int getMonsterCountInCurArea() const { return waves.getMonsterCountInCurArea(); }
	// Call for monsters that aren't from the map, such as summoned ones.
	void incMonsterCountInCurArea() { waves.incMonsterCountInCurArea(); }
	void checkAndRemoveBlockingMon(const Obj &monster) { waves.checkAndRemoveBlockingMon(monster); }
	void updateNonMonObjsSubAreas() const { waves.updateNonMonObjsSubAreas(); }
	void setWave(int wave) { waves.setFirstWave(wave); }
	Waves waves;

	// Portals and allies
	bool createDungeonPortal(); // adds the exit to the next map; false if this map has none
	std::shared_ptr<EscapeNPC> createEscapeNPC(Vec2 at, int monsterId, ObjId id = {}, bool joins = false);
	void removeEscapeNPC(Obj &npc);
	struct AssistWay {
		ObjId id;
		bool joins = false, follows = true;
	};
	std::shared_ptr<AssistNPC> createAssistNPC(Vec2 at, int monsterId, AssistWay how = {ObjId(), false, true});

private:
	struct PlacedPortal {
		int id;
		Vec2 at;
		bool killAllMon;
		std::optional<Rect> area; // if set, the portal only exists during the fight in this area
	};
	void verifyCheckSum(int sceneRow) const;
	void preloadTownsman(const TileMap::Object &object);
	void createNPC(const TileMap::Object &object);
	void createEscort(const TileMap::Object &object, int id);
	void createTownsman(const TileMap::Object &object, int id);
	void readPortals();
	void readPortal(const TileMap::Object &object);
	std::shared_ptr<Obj> realCreatePortal(const PlacedPortal &placed);
	void createGuildStatue();
	void placeFollower(Obj &follower, const MainRole &hero) const;
	const Area *curArea() const;

	std::shared_ptr<const TileMap> map;
	std::map<std::string, ObjId> npcIds; // ids of the preloaded NPCs, by their names on the map
	std::vector<PlacedPortal> escapePortals;
	std::optional<PlacedPortal> dungeonPortal;
	Subscription levelSubscription; // when the hero reaches a higher level, more portals appear
	BossVoice bossVoice;
	Loops loops;
};
