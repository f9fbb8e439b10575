#pragma once
#include "engine/TileMap.h"
#include "net/ObjId.h"

// The characters that a map contains besides its monsters: townsmen, escorted NPCs and generals.
class MapNPCs {
public:
	void preload(const TileMap &map);
	void create(const TileMap &map);
	void clear() { preloadedIds.clear(); }

private:
	void createNPC(const TileMap::Object &object);
	void createTownsman(const TileMap::Object &object, int id);

	std::map<std::string, ObjId> preloadedIds; // by the names of the objects on the map
};
