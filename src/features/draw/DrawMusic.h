#pragma once

// The lottery's own music. It replaces the town's music until the caller stops it.
class DrawMusic {
public:
	void play(); // plays the music from the beginning
	void silenceUntilNextDraw(); // Ends the lottery's music until the next draw. The town's music stays paused.
	void stop();

private:
	int effectId = 0;
	bool isTownMusicPaused = false;
};
