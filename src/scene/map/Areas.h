#pragma once
#include "engine/Geometry.h"
#include <optional>

class Obj;

// Where on the map the fight is. Areas are compared by value, since the server sends them too.
class Areas {
public:
	std::optional<Rect> current; // none before a map is loaded: then everybody may be anywhere

	bool holds(Vec2 point, const std::optional<Rect> &area) const { return !area || area->contains(point); }
	bool keepIn(Obj &obj) const; // its own part of the area, or the whole; whether it had to be moved
};
