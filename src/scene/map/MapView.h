#pragma once
#include "core/Event.h"
#include "scene/map/Camera.h"
#include "scene/map/View.h"

class LoopMapLayer;
class Obj;

inline constexpr EventName<MapMode::Value> ON_MAP_MODE_CHANGE{"ON_MAP_MODE_CHANGE"};

struct MapModeOf {
	int loop = 0; // id of the loop map, for eInfinite
	Obj *defender = nullptr; // the hero's opponent, for eSeperate
};

// The player's view of the map: the camera, and the ground that moves below it. Tells the scene which part of the map
// is visible, since jumps and summons depend on it.
class MapView {
public:
	MapView();

	void update(double dt); // call each frame, before the objects act
	void setGameLayerX(float x); // sets the position of the game layer, for scenes in which the camera follows nobody
	void jumpCameraToHero() { camera.motion = Camera::Motion::eNone; }

	void changeMapMode(MapMode::Value newMode, MapModeOf what = {}); // ignored if a value for the mode is missing
	MapMode::Value getMapMode() const { return mode; }

	// A loop comes before the next fight. It begins once the hero has reached its start and the camera has stopped.
	// With `jumpsToStart`, the camera jumps to the start, as when a scene begins with a loop.
	void prepareLoopMap(int loopId, bool jumpsToStart = false);
	bool isLoopMapPending() const { return pendingLoop > 0; }
	void cancelPendingLoopMap() { pendingLoop = 0; }
	void addBoatProps(); // adds the props that move with the backgrounds of a boat

	// The current loop
	bool isLoopMapEnd() const;
	bool isInParkour() const;
	bool isParkourRunning() const;
	double getCurrentParkourSpeed() const;
	bool isFiniteLoopMap() const;
	int getLoopMapPercent() const;

	Camera camera;

private:
	void startLoopMapIfReached();
	void updateVisibleRect();
	const LoopMapLayer *getLoopLayer() const;

	MapMode::Value mode = MapMode::eNormal;
	std::unique_ptr<View> view;
	LeavingLayers leaving;
	int pendingLoop = 0; // id of the map of a loop that will begin; 0 for none
};
