#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <optional>

class Story;

// An event in a scene that may start a story.
struct StoryMoment {
	enum Kind { beforeFight, afterFight, areaCleared, waveCleared } kind = beforeFight;
	// For waveCleared: the area's number, from 1. For areaCleared: the number of areas cleared so far in this scene.
	int area = 0;
	int wave = 0; // for waveCleared: the wave's number in the area

	int getStoryStage() const; // the number in storys.ini, a StoryStage
};

// Plays the stories between fights. Call playStory() at every scene entry, cleared area and cleared wave, and continue
// in `onDone`, which is called after the story, or at once if there is none:
//
//	the<StoryMgr>().playStory(sceneId, {StoryMoment::areaCleared, 1}, [] { prepareNextArea(); });
//
// During a story the player can't control the hero, and the timers of the battle are paused.
class StoryMgr {
public:
	void playStory(int64_t scene, StoryMoment moment, std::function<void()> onDone);
	void leaveScene(); // drops a running story without calling its `onDone`
	bool isPlayingStory() const { return story != nullptr; } // still true while `onDone` runs

	// Where the hero enters the scene; empty for the scene's usual place. A story in which the hero takes part stores
	// the hero's last position here.
	void setEnterScenePosition(std::optional<Vec2> position) { enterPosition = position; }
	std::optional<Vec2> getEnterScenePosition() const { return enterPosition; }
	Vec2 getCameraPosition() const; // what the camera looks at while a story plays

private:
	void beginStoryMode(StoryMoment moment);
	void endStoryMode(int sceneId, StoryMoment moment);

	std::shared_ptr<Story> story;
	std::optional<Vec2> enterPosition;
	bool wasAutoFighting = false; // The hero was fighting automatically when the story began.
};
