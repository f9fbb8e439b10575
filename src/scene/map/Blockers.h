#pragma once
#include "engine/Geometry.h"
#include "net/ObjId.h"
#include <optional>
#include <vector>

class Obj;
class Scene;

// Barriers that stand in the way: they cut an area into parts, and each fighter stays in his own until one falls.
class Blockers {
public:
	void clear() { standing.clear(); }
	void add(const Obj &barrier, float x); // where the map put it
	bool remove(ObjId id); // whether it was one

	// The free stretches of an area, from left to right. None: all of it.
	std::vector<Rect> subAreas(const std::optional<Rect> &area) const;

private:
	struct Barrier {
		float x, halfWidth;
		ObjId id;
	};
	std::vector<Barrier> standing; // from left to right
};
