#pragma once

// The lottery's own music, which replaces that of the town. Whoever calls `play` must also call `stop`.
class DrawMusic {
public:
	void play(); // plays the music from the beginning
	void hush(); // silence until the next draw; the town's music stays paused
	void stop();

private:
	int tune = 0;
	bool inPlace = false;
};
