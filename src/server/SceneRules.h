#pragma once
#include <memory>

// Additional rules of a battle host for some kinds of scenes. They are created before the map is loaded, so that they
// also get the events of the first monsters.
class SceneRules {
public:
	virtual ~SceneRules() = default;
	virtual void step(double /*dt*/) {} // called every frame after all fighters
	virtual void onSceneReady() {} // called when the scene is complete
};

std::unique_ptr<SceneRules> createSceneRules(int sceneType); // null if this kind of scene has no additional rules

void collectReachedDrops(); // gives each drop to a living player who stands near it
