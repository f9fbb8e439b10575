#pragma once
#include "core/Enums.h"
#include "engine/Node.h"
#include <set>

// A way to show a map: controls the camera, and how the ground moves below it. A view removes everything that it has
// added to the game's layers.
//
// Positions and sizes are in map units. On the screen, they are `sceneScale()` times as large.
class View {
public:
	virtual ~View() = default;
	virtual void update(double dt) = 0; // called each frame

protected:
	static constexpr int BACKGROUNDS = 5;

	static Node &gameLayer();
	static Node &layer(int layerOrder);
	static Node &background(int number); // `number` counts from 1
	static Size screenSize();
	static float sceneScale();
	static Size mapSize();
	static float backgroundWidth(int number);

	// The position of the game layer that shows a place in the middle of the screen, but nothing beyond two edges of
	// the map.
	static Vec2 getLayerPositionCenteredOn(Vec2 center, float leftEdge, float rightEdge);
	static Vec2 getCameraFocus(); // the position of the hero, or of what a story shows
	static float getRelativeBackgroundSpeed(int number); // relative to the ground
	// The x of a background that moves at its relative speed, while the game layer is at `cameraX`.
	static float backgroundX(int number, float cameraX);
};

// The speed of a background relative to the ground of a map. Narrow backgrounds are slower, and those that aren't wider
// than the screen don't move. All widths must be in the same unit.
float getRelativeBackgroundSpeed(float backgroundWidth, float mapWidth, float screenWidth);

// Moves the ground and the backgrounds off the screen to the left. Each of them stops when it has left the screen.
class LeavingLayers {
public:
	static constexpr int GROUND = 0; // layer number of the ground; the others are those of the backgrounds
	void moveLeft(int layerNumber, Node &layer, float distance, float width);
	bool hasLeft(int layerNumber) const { return leftLayers.contains(layerNumber); }

private:
	std::set<int> leftLayers; // numbers of the layers that have left the screen
};

// Moves two nodes of the same width, one behind the other. They follow `ahead` as long as that is on the screen. A node
// that has left the screen at `edge` jumps behind the other. Each position is computed from the node in front; if all
// moved by themselves, rounding errors would leave gaps between them.
void scrollEndlessly(Node &one, Node &other, const Node *ahead, float distance, float edge);
