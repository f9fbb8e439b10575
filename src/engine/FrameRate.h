#pragma once
#include <memory>

class Label;
class Painter;

// Frames a second and draw calls, in the corner of the screen.
class FrameRate {
public:
	FrameRate();
	~FrameRate();

	void draw(Painter &painter); // once a frame

private:
	int frames = 0;
	double since = 0; // seconds of the steady clock
	std::unique_ptr<Label> label;
};
