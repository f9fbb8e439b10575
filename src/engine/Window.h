#pragma once
#include "engine/Geometry.h"
#include "engine/Painter.h"
#include "engine/Pixels.h"
#include <memory>
#include <string>

class Gpu;
class Theatre;
class WindowInput;

// The default size of the window. It is smaller if the display is small or scales everything up.
Size defaultWindowSize(Size displaySize);

struct WindowOptions {
	std::string title;
	int width = 0, height = 0; // in pixels; 0 for the default size
	bool offscreen = false; // draw without a display, even if there is one
	bool vsync = true;
};

// The window, including its graphics output and input. It outlives a restart of the game, so the program gives the same
// window to each run, as a service.
class Window {
public:
	explicit Window(const WindowOptions &options); // throws if the window or its OpenGL context can't be created
	~Window();
	Window(const Window &) = delete;
	Window &operator=(const Window &) = delete;

	// Passes all new window events on to the current run's Input.
	void passEventsToInput();
	bool isCloseRequested() const { return wantsClose; }
	bool isOffscreen() const; // whether the game runs without a display, by choice or because there is none
	Size sizeInPixels() const; // for Theatre::setWindowSize

	void draw(Theatre &theatre);
	int maxTextureSize() const;
	double minFrameSeconds() const; // very short with vsync, since the display then limits the frame rate

	Pixels takeScreenshot(); // of the last frame
	bool saveScreenshot(const std::string &path);

private:
	struct Sdl;
	void renderFrame();

	std::unique_ptr<Sdl> sdl;
	std::unique_ptr<Gpu> gpu;
	std::unique_ptr<WindowInput> input;
	Painter painter;
	bool wantsClose = false;
};
