#pragma once

// Plays the stories between the fights. None plays yet.
class StoryMgr {
public:
	bool isPlayingStory() const { return false; }
};
