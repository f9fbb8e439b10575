#pragma once
#include <memory>

// What a battle host does in some kinds of scenes besides the common course. Rules are made before the map is loaded,
// and so meet the first monsters too.
class SceneRules {
public:
	virtual ~SceneRules() = default;
	virtual void step(double /*dt*/) {} // each frame, after everybody has acted
	virtual void ready() {} // the scene stands
};

std::unique_ptr<SceneRules> sceneRules(int sceneType); // null for kinds without any of their own

// Each drop goes to a living player who stands by it. Those for whom nobody comes are given up after a while, if so
// wished.
void pickUpNearby(bool givesUp, double dt);
