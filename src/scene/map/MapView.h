#pragma once
#include "core/Event.h"
#include "scene/map/Camera.h"
#include "scene/map/View.h"

class LoopMapLayer;
class Obj;

inline constexpr EventName<MapMode::Value> ON_MAP_MODE_CHANGE{"ON_MAP_MODE_CHANGE"};

struct MapModeOf {
	int loop = 0; // the strip, for eInfinite
	Obj *defender = nullptr; // the hero's opponent, for eSeperate
};

// How the player looks at the map: the camera, and what passes below it. It tells the scene what the screen shows,
// since that decides where jumps and summons end.
class MapView {
public:
	MapView();

	void follow(double dt); // each frame, before everybody acts
	void pan(float x); // where nobody leads the camera: the game layer stands there
	void jump() { camera.motion = Camera::Motion::eNone; } // to where the hero is, at once

	void changeMapMode(MapMode::Value to, MapModeOf what = {}); // nothing changes when that is missing
	MapMode::Value getMapMode() const { return mode; }

	// The hero has to run an endless stretch before he fights on. It begins as soon as he is there and the camera
	// rests; at a scene's entry he is there already.
	void awaitLoop(int loop, bool entry = false);
	bool awaitsLoop() const { return pendingLoop > 0; }
	void forgetLoop() { pendingLoop = 0; }
	void addProps(); // those that pass with a boat's banks

	// The stretch that runs
	bool isLoopMapEnd() const;
	bool isInParkour() const;
	bool isParkourRunning() const;
	double getCurrentParkourSpeed() const;
	bool isFiniteLoopMap() const;
	int getLoopMapPercent() const;

	Camera camera;

private:
	void startLoop();
	void look();
	const LoopMapLayer *strip() const;

	MapMode::Value mode = MapMode::eNormal;
	std::unique_ptr<View> view;
	Leaving leaving;
	int pendingLoop = 0; // the loop's map; 0 for none
};
