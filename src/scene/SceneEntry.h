#pragma once
#include "engine/Geometry.h"
#include <cstdint>
#include <functional>
#include <optional>

// Takes the player from one scene to the next, behind the preload screen. The server orders it: see SceneController.
class SceneEntry {
public:
	using Call = std::function<void()>;

	// Without a place the hero begins where the scene's table says. `loaded` fills the scene before its story begins.
	void enterScene(int64_t scene, std::optional<Vec2> at, Call loaded);
	bool isEnterSceneCompleted() const { return true; }
};
