#pragma once
#include "engine/Geometry.h"
#include "net/ObjId.h"
#include <optional>
#include <vector>

class Obj;
class Scene;

// Obstacles that divide an area. Each fighter has to stay in his part until an obstacle next to it is destroyed.
class Blockers {
public:
	void clear() { standing.clear(); }
	void add(const Obj &obstacle, float x); // `x`: the obstacle's place on the map
	bool remove(ObjId id); // false if `id` is no obstacle

	// The parts between the obstacles, from left to right. Empty if the area has no obstacles.
	std::vector<Rect> splitArea(const std::optional<Rect> &area) const;

private:
	struct Barrier {
		float x, halfWidth;
		ObjId id;
	};
	std::vector<Barrier> standing; // from left to right
};
