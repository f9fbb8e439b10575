#include "engine/Window.h"
#include "engine/Audio.h"
#include "engine/FrameRate.h"
#include "engine/Gpu.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"
#include "engine/WindowInput.h"
#include <SDL.h>
#include <SDL_image.h>
#include <stdexcept>
#include <string_view>

namespace {
constexpr Size USUAL_SIZE{1136, 640};

bool hasDisplay()
{
	return getenv("DISPLAY") || getenv("WAYLAND_DISPLAY") || getenv("SDL_VIDEODRIVER");
}
}

Size defaultWindowSize(Size displaySize)
{
	constexpr float BARS_HEIGHT = 80; // of the window's title bar and the desktop's panel together
	const float widthFactor = displaySize.width / USUAL_SIZE.width;
	const float heightFactor = (displaySize.height - BARS_HEIGHT) / USUAL_SIZE.height;
	return USUAL_SIZE * std::min({1.f, widthFactor, heightFactor});
}

struct Window::Sdl {
	SDL_Window *window = nullptr;
	SDL_GLContext context = nullptr;
	bool offscreen;
	bool vsync = false;

	explicit Sdl(const WindowOptions &options) : offscreen(options.offscreen || !hasDisplay())
	{
		if(offscreen)
			SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
		SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // otherwise long compositions arrive in pieces
		SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // otherwise the click that activates the window is lost
		if(SDL_Init(SDL_INIT_VIDEO))
			fail("no display");
		// SDL also chooses the driver "offscreen" if it can't access the display.
		offscreen = SDL_GetCurrentVideoDriver() == std::string_view("offscreen");
		if(offscreen && !options.offscreen)
			SDL_Log("There is no display, so the game runs without a window. Ctrl+C ends it.");
		IMG_Init(IMG_INIT_JPG | IMG_INIT_PNG); // before background threads load pictures

		createWindow(options);
		SDL_StopTextInput();
		if(offscreen)
			return;
		vsync = options.vsync && SDL_GL_SetSwapInterval(1) == 0;
		SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // optional, so errors are ignored
	}

	~Sdl() { close(); }

	void createWindow(const WindowOptions &options)
	{
		SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
		SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
		SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
		SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
		const Size size = options.width ? Size{float(options.width), float(options.height)} : chooseSize();
		window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
								  int(size.width), int(size.height), SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI);
		if(!window)
			fail("no window");
		context = SDL_GL_CreateContext(window);
		if(!context)
			fail("no OpenGL ES 2");
	}

	Size chooseSize() const
	{
		SDL_Rect display;
		const bool isDisplayKnown = !offscreen && SDL_GetDisplayBounds(0, &display) == 0;
		return isDisplayKnown ? defaultWindowSize({float(display.w), float(display.h)}) : USUAL_SIZE;
	}

	void close()
	{
		if(context)
			SDL_GL_DeleteContext(context);
		if(window)
			SDL_DestroyWindow(window);
		SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_WasInit(SDL_INIT_GAMECONTROLLER));
	}

	[[noreturn]] void fail(const std::string &problem)
	{
		const std::string message = problem + ": " + SDL_GetError();
		close();
		throw std::runtime_error(message);
	}
};

Window::Window(const WindowOptions &options)
	: sdl(std::make_unique<Sdl>(options)), gpu(std::make_unique<Gpu>()),
	  input(std::make_unique<WindowInput>(sdl->window))
{
}

Window::~Window() = default;

void Window::passEventsToInput()
{
	input->updateTextInput();
	SDL_Event event;
	while(SDL_PollEvent(&event)) {
		if(event.type == SDL_QUIT)
			wantsClose = true;
		// The device in use is removed when the sound server ends.
		if(event.type == SDL_AUDIODEVICEREMOVED && event.adevice.which)
			the<Audio>().reopenDevice();
		input->handle(event);
	}
}

bool Window::isOffscreen() const
{
	return sdl->offscreen;
}

Size Window::sizeInPixels() const
{
	int width = 0, height = 0;
	SDL_GL_GetDrawableSize(sdl->window, &width, &height);
	return {float(width), float(height)};
}

int Window::maxTextureSize() const
{
	return gpu->maxTextureSize();
}

double Window::minFrameSeconds() const
{
	return sdl->vsync ? 1 / 250.0 : 1 / 60.0; // a limit even with vsync, since some drivers don't wait for the display
}

void Window::draw(Theatre &theatre)
{
	painter.beginFrame(theatre.visibleSize(), sizeInPixels().height / theatre.visibleSize().height);
	theatre.draw(painter);
	if(theatre.showFrameRate)
		the<FrameRate>().draw(painter);
	if(sdl->offscreen)
		return; // the frame is only rendered if takeScreenshot is called
	renderFrame();
	SDL_GL_SwapWindow(sdl->window);
}

void Window::renderFrame()
{
	const Size pixels = sizeInPixels();
	gpu->uploadPages(the<Textures>().pages());
	gpu->draw(painter, int(pixels.width), int(pixels.height));
}

Pixels Window::takeScreenshot()
{
	renderFrame(); // after a swap the content of the last frame is lost
	const Size pixels = sizeInPixels();
	return gpu->readPixels(int(pixels.width), int(pixels.height));
}

bool Window::saveScreenshot(const std::string &path)
{
	return savePixels(path, takeScreenshot());
}
