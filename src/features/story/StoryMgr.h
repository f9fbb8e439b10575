#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <optional>

class Story;

// An event in a scene that may start a story.
struct StoryMoment {
	enum Kind { beforeFight, afterFight, areaCleared, waveCleared } kind = beforeFight;
	int area = 0; // from 1; for areaCleared the number of areas cleared since the scene's entry
	int wave = 0; // the wave's number in that area

	int stage() const; // the number in storys.ini, a StoryStage
};

// Plays the stories between fights. Call playStory() at every scene entry, cleared area and cleared wave, and continue
// in `then`, which is called after the story, or at once if there is none:
//
//	the<StoryMgr>().playStory(sceneId, {StoryMoment::areaCleared, 1}, [] { prepareNextArea(); });
//
// During a story the player can't control the hero, and the timers of the battle are paused.
class StoryMgr {
public:
	void playStory(int64_t scene, StoryMoment when, std::function<void()> then);
	void leaveScene(); // drops a running story without calling its `then`
	bool isPlayingStory() const { return story != nullptr; } // still true while `then` runs

	// Where the hero enters the scene; empty for the scene's usual place. A story in which the hero takes part stores
	// the hero's last position here.
	void setEnterScenePosition(std::optional<Vec2> at) { enterPosition = at; }
	std::optional<Vec2> getEnterScenePosition() const { return enterPosition; }
	Vec2 getCameraPosition() const; // what the camera looks at while a story plays

private:
	void takeOver(StoryMoment when);
	void handBack(int sceneId, StoryMoment when);

	std::shared_ptr<Story> story;
	std::optional<Vec2> enterPosition;
	bool heroFought = false; // The hero was fighting automatically when the story began.
};
