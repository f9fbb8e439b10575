#pragma once

// The lottery's own music, which replaces the town's music. After `play`, `stop` must be called.
class DrawMusic {
public:
	void play(); // plays the music from the beginning
	void hush(); // Ends the lottery's music until the next draw. The town's music stays paused.
	void stop();

private:
	int tune = 0;
	bool inPlace = false;
};
