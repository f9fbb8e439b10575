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
	int waves = 1;
	int oneForAll = 0; // id of the monster whose death ends the fight; 0 for none
	std::string bossAlert; // announcement of a boss as the fight starts, written as "effect,music,sound"
	std::optional<double> emptyArea; // set if the area has no fight: distance after which the hero may go on
	double monWaveTimer = 0, passTime = 0; // seconds from wave to wave, and to clear the area; 0 for no limit
};

// The areas of a map, which lie side by side. They also keep the fighters inside. An area is identified by its bounds,
// since the server sends areas, too.
class Areas {
public:
	std::optional<Rect> current; // empty before a map is loaded; then objects can go anywhere

	void read(const TileMap &map);
	const std::vector<Area> &all() const { return areas; } // from left to right
	// Null if the map has no such area, as in tests or if the server chose its own.
	const Area *find(const std::optional<Rect> &bounds) const;
	const Area *findAt(Vec2 point) const; // the area that contains the x of the point; y is ignored
	const Area *findNext() const; // the next area to the right of the current one; null if there is none
	int getCurrentNumber() const; // number of the current area, from 1; 0 if the map doesn't have it

	bool isInside(Vec2 point, const std::optional<Rect> &area) const { return !area || area->contains(point); }
	// Moves an object back into its subArea, or else into the current area; returns whether it had left.
	bool keepInside(Obj &obj) const;

	// Where objects can go. `area`: everywhere in the current area. `onTheWay`: also on to the right, but not back off
	// the left edge of the screen. `afterLoop`: only in the visible part of the area. MapView updates it.
	enum class Hold { area, onTheWay, afterLoop } hold = Hold::area;

private:
	Rect getAllowedBounds(const Obj &obj) const;

	std::vector<Area> areas;
	float mapWidth = 0;
};
