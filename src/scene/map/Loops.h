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
	int map = 0; // id of the short map
	bool endless = false; // if false, the loop ends after `laps`
	int laps = 1;
	double speed = 900; // speed of the ground, in units a second
	std::optional<Rect> monsterArea, roleArea; // where monsters and the hero have to stay during the loop
	std::optional<Vec2> startPoint; // the loop begins when the hero gets there
};

// The loops of a scene's map, by the id of the short map. Their nodes are created together with the map, so that a loop
// can begin at once.
class Loops {
public:
	void read(const TileMap &map, const Scenery &scenery);
	void clear();

	// If the map has no such loop, these functions return the default values of `Loop`.
	double getTMXLoopSpeed(int loopId) const { return get(loopId).speed; }
	std::optional<Rect> getLoopRoleArea(int loopId) const { return get(loopId).roleArea; }
	std::optional<Vec2> getLoopStartPoint(int loopId) const { return get(loopId).startPoint; }

	// Hands over the layer of the loop. Null after the first call.
	std::shared_ptr<LoopMapLayer> getLoopMapLayer(int loopId);

private:
	Loop get(int loopId) const;
	static void readAreasAndStartPoint(const TileMap &map, Loop &loop);

	std::map<int, Loop> loops;
	std::map<int, std::shared_ptr<LoopMapLayer>> layers;
};
