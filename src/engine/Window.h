#pragma once
#include "engine/Geometry.h"
#include "engine/Painter.h"
#include "engine/Pixels.h"
#include <memory>
#include <string>

class Gpu;
class Theatre;
class WindowInput;

// How large it is when nobody says so: a small display, or one that shows everything larger, has less room.
Size usualWindow(Size display);

struct WindowOptions {
	std::string title;
	int width = 0, height = 0; // in pixels; 0 for the usual size
	bool offscreen = false; // draws without a display; so it does on its own where there is none
	bool vsync = true;
};

// The window, its graphics card and the player's hands. It outlives the runs; each run keeps it as a service:
//     run.keep(window);
class Window {
public:
	explicit Window(const WindowOptions &options); // throws when there is nothing to draw with
	~Window();
	Window(const Window &) = delete;
	Window &operator=(const Window &) = delete;

	// Hands what happened since the last call to the current run's Input.
	void listen();
	bool closed() const { return wantsClose; }
	bool offscreen() const; // there is no display, or none was wanted
	Size frameSize() const; // in pixels, for Theatre::setFrameSize

	void draw(Theatre &theatre);
	int longestTexture() const; // for Textures
	double shortestFrame() const; // in seconds; a display that sets the pace itself asks for next to nothing

	Pixels picture(); // of what was drawn last
	bool saveScreenshot(const std::string &path);

private:
	struct Sdl;
	void paint();

	std::unique_ptr<Sdl> sdl;
	std::unique_ptr<Gpu> gpu;
	std::unique_ptr<WindowInput> hands;
	Painter drawn;
	bool wantsClose = false;
};
