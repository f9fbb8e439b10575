#pragma once
#include "core/Event.h"
#include "engine/TileMap.h"

class Portal;

// The portals of a map. Some exist from the start, and others only at a certain point of the fight.
class Portals {
public:
	Portals();

	void read(const TileMap &map); // also creates the portals that exist from the start
	void clear();
	void createAreaPortal(); // creates the portals through which escorted NPCs flee from the current area
	bool createDungeonPortal(); // creates the exit to the next map; false if this map has none

private:
	struct Placed {
		int id;
		Vec2 at;
		bool killAllMon; // the monsters have to be defeated even if the escorted NPCs have fled
	};
	struct EscapePortal : Placed {
		Rect area;
	};
	void readPortal(const TileMap::Object &object);
	void addEscapePortal(const Placed &placed);
	static std::shared_ptr<Portal> realCreatePortal(const Placed &placed);

	std::vector<EscapePortal> escapePortals;
	std::optional<Placed> dungeonPortal;
	Subscription levelSubscription; // when the hero reaches a higher level, more portals appear
};
