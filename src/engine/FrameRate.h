#pragma once
#include <memory>

class Label;
class Painter;

// Shows the frames per second and the number of draw calls in a corner of the screen.
class FrameRate {
public:
	FrameRate();
	~FrameRate();

	void draw(Painter &painter); // call this once a frame, since it also counts the frames

private:
	int frames = 0;
	double measuredSince = 0; // start of the current measurement, in seconds of the steady clock
	std::unique_ptr<Label> label;
};
