#pragma once
#include "engine/Geometry.h"
#include <optional>
#include <string>
#include <vector>

class Obj;
class TileMap;

// A stretch of a map in which one fight takes place.
struct Area {
	Rect bounds;
	int loopMap = 0; // runs that loop first; 0 for none
	int waves = 1; // of monsters
	int oneForAll = 0; // the monster whose death ends the fight
	std::string bossAlert; // "effect,music,sound", shown as it starts
	std::optional<double> emptyArea; // no fight: the hero goes on when he is so far in
	double monWaveTimer = 0, passTime = 0; // seconds; 0 for none
};

// Where on the map the fight is, and who is held where. Areas lie side by side and are compared by value, since the
// server sends them too.
class Areas {
public:
	std::optional<Rect> current; // none before a map is loaded: then everybody may be anywhere

	void read(const TileMap &map);
	const std::vector<Area> &all() const { return areas; } // from left to right
	const Area *find(const std::optional<Rect> &bounds) const; // null for a test's or the server's own
	const Area *at(Vec2 point) const; // by its x alone
	const Area *next() const; // after the current one
	int index() const; // of the current one, from 1; 0 when it isn't the map's

	bool holds(Vec2 point, const std::optional<Rect> &area) const { return !area || area->contains(point); }
	bool keepIn(Obj &obj) const; // its own part of the area, or the whole; whether it had to be moved

	// While the hero goes on to the next area, and after a loop, everybody is held by the screen as well.
	enum class Hold { area, onTheWay, afterLoop } hold = Hold::area;

private:
	Rect boundsFor(const Obj &obj) const;

	std::vector<Area> areas;
	float mapWidth = 0;
};
