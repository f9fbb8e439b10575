#pragma once

// The lottery's own music, in place of the town's. Whoever plays it stops it.
class DrawMusic {
public:
	void play(); // from its start
	void hush(); // until the next draw is played; the town's goes on waiting
	void stop();

private:
	int tune = 0;
	bool inPlace = false;
};
