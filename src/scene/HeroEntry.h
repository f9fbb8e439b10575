#pragma once
#include "engine/Geometry.h"

class MainRole;

// What happens to the hero when he enters a scene, in this order. In between, the map adds its own characters.

// Resets the hero's values, and what is left from the last scene.
void resetHeroForScene(MainRole &hero, Vec2 position);
void addHeroToScene(MainRole &hero);
