#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <optional>

class Story;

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
//
// Meanwhile the player can't steer, and the timers of the battle stand still.
class StoryMgr {
public:
	void playStory(int64_t scene, StoryMoment when, std::function<void()> then);
	void leaveScene(); // the story that plays there ends without a word
	bool isPlayingStory() const { return story != nullptr; } // still true while `then` runs

	// Where the hero is to enter; nothing for the scene's own place. A story that has him on the stage leaves here
	// where he stood last.
	void setEnterScenePosition(std::optional<Vec2> at) { enterPosition = at; }
	std::optional<Vec2> getEnterScenePosition() const { return enterPosition; }
	Vec2 getCameraPosition() const; // what the camera looks at while a story plays

private:
	void takeOver(StoryMoment when);
	void handBack(int sceneId, StoryMoment when);

	std::shared_ptr<Story> story;
	std::optional<Vec2> enterPosition;
	bool heroFought = false; // by himself, when the story began
};
