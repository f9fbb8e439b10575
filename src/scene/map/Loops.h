#pragma once
#include "engine/Geometry.h"
#include <map>
#include <memory>
#include <optional>

class LoopMapLayer;
class Scenery;
class TileMap;

// A stretch on which the hero runs on the spot while a short map passes below him, lap after lap.
struct Loop {
	int map = 0; // the short one
	bool endless = false; // else it is over after its laps
	int laps = 1;
	double speed = 900; // of the ground, units a second
	std::optional<Rect> monsterArea, roleArea; // who is held where meanwhile
	std::optional<Vec2> startPoint; // it begins as soon as he is there
};

// Those of a map, by the number of the short one. What they show is built with the map, so that they begin at once.
class Loops {
public:
	void read(const TileMap &map, const Scenery &scenery);
	void clear();

	const Loop *find(int loop) const; // null for none
	std::shared_ptr<LoopMapLayer> take(int loop); // once

private:
	static void readPlaces(const TileMap &map, Loop &loop);

	std::map<int, Loop> loops;
	std::map<int, std::shared_ptr<LoopMapLayer>> layers;
};
