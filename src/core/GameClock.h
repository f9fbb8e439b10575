#pragma once

// The clock for everything in fights, in seconds since the start of the run. Slow motion slows it down and a pause
// stops it.
class GameClock {
public:
	double timeSinceAppStart() const { return seconds; }
	void appTimerPause() { paused = true; }
	void appTimerResume() { paused = false; }
	void tick(double dt) { seconds += paused ? 0 : dt; } // called once a frame; slow motion makes `dt` smaller

private:
	double seconds = 0.001; // never 0, since some users store the time 0 for "not active"
	bool paused = false;
};
