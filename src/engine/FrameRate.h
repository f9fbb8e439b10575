#pragma once
#include <memory>

class Label;
class Painter;

// Frames a second and draw calls, in the corner of the screen.
class FrameRate {
public:
	FrameRate();
	~FrameRate();

	void show(bool on) { shown = on; }
	bool showing() const { return shown; }
	void draw(Painter &painter); // once a frame

private:
	bool shown = false;
	int frames = 0;
	double since = 0; // seconds of the steady clock
	std::unique_ptr<Label> label;
};
