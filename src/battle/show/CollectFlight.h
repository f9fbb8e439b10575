#pragma once
#include "engine/Geometry.h"
#include <functional>

class Obj;

// What somebody picked up flies to him as a light.
void flyToCollector(Vec2 from, const Obj &collector, std::function<void()> arrived = {});
