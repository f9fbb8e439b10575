#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <optional>

// What has just happened in a scene, so that a story may play.
struct StoryMoment {
	enum Kind { beforeFight, afterFight, areaCleared, waveCleared } kind = beforeFight;
	int area = 0; // the first is 1; cleared areas are counted from the entry
	int wave = 0; // of that area

	int stage() const; // as storys.ini numbers them, a StoryStage
};

// Plays the stories between the fights. Every scene entry, cleared area and cleared wave goes through it, whether there
// is a story or not, and goes on in `then`:
//
//	the<StoryMgr>().playStory(sceneId, {StoryMoment::areaCleared, 1}, [] { prepareNextArea(); });
class StoryMgr {
public:
	void playStory(int sceneId, StoryMoment when, std::function<void()> then);
	bool isPlayingStory() const { return false; } // still true while `then` runs

	// Where the hero is to enter; nothing for the scene's own place. A story that has him on the stage leaves here where
	// he stood last.
	void setEnterScenePosition(std::optional<Vec2> at) { enterPosition = at; }
	std::optional<Vec2> getEnterScenePosition() const { return enterPosition; }
	Vec2 getCameraPosition() const { return {}; } // what the camera looks at while a story plays

private:
	std::optional<Vec2> enterPosition;
};
