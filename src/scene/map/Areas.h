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
	int loopMap = 0; // loop map that comes before the fight; 0 for none
	int waves = 1; // of monsters
	int oneForAll = 0; // the monster whose death ends the fight
	std::string bossAlert; // "effect,music,sound", shown as it starts
	std::optional<double> emptyArea; // set if the area has no fight: distance after which the hero may go on
	double monWaveTimer = 0, passTime = 0; // seconds; 0 for none
};

// The areas of a map, and how they hold the fighters. Areas lie side by side. They are compared by value, since the
// server sends areas, too.
class Areas {
public:
	std::optional<Rect> current; // none before a map is loaded; then nobody is held

	void read(const TileMap &map);
	const std::vector<Area> &all() const { return areas; } // from left to right
	// Null if the map has no such area, as in tests or if the server chose its own.
	const Area *find(const std::optional<Rect> &bounds) const;
	const Area *at(Vec2 point) const; // by its x alone
	const Area *next() const; // after the current one
	int index() const; // of the current area, from 1; 0 if the map doesn't have it

	bool holds(Vec2 point, const std::optional<Rect> &area) const { return !area || area->contains(point); }
	bool keepIn(Obj &obj) const; // in its subArea or else the current area; returns whether the object was moved

	// On the way to the next area, and after a loop, objects have to stay on the screen as well.
	enum class Hold { area, onTheWay, afterLoop } hold = Hold::area;

private:
	Rect boundsFor(const Obj &obj) const;

	std::vector<Area> areas;
	float mapWidth = 0;
};
