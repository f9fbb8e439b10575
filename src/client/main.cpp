#include "battle/BattleAuthority.h"
#include "client/Client.h"
#include "client/Options.h"
#include "client/PrintTable.h"
#include "client/ScriptWords.h"
#include "core/Format.h"
#include "engine/FileSystem.h"
#include "engine/Input.h"
#include "engine/Script.h"
#include "engine/Window.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include <chrono>
#include <iostream>
#include <thread>

namespace {
constexpr double MAX_FRAME_SECONDS = 0.1; // limits the time step after the program was interrupted
// The time step without a window, where the game may run faster than the clock.
constexpr double OFFSCREEN_FRAME_SECONDS = 1 / 30.0;
constexpr const char *STANDARD_INPUT = "-"; // as the name of the script

// Without a window, returns the minimum real time of a frame, which the server needs for its answers.
double getOffscreenPause()
{
	constexpr double PAUSE = 0.001;
	constexpr double PAUSE_BEFORE_FIRST_SCENE = 0.01; // the login takes the server longer
	// A server that decides the battle runs in real time, so the game has to do the same.
	if(!the<Scene>().authority->isBattleDecidedHere())
		return OFFSCREEN_FRAME_SECONDS;
	if(the<GameSocket>().get_socket_state() == Connection::not_connected)
		return 0;
	return the<Game>().getSceneID() ? PAUSE : PAUSE_BEFORE_FIRST_SCENE;
}

class FrameTimer {
public:
	explicit FrameTimer(bool offscreen) : offscreen(offscreen) {}

	// Waits for the next frame and returns the time step.
	double waitForNextFrame(double minSeconds)
	{
		const double pause = offscreen ? getOffscreenPause() : minSeconds;
		std::this_thread::sleep_until(lastFrame + std::chrono::duration<double>(pause));
		const auto now = std::chrono::steady_clock::now();
		const double elapsed = std::chrono::duration<double>(now - lastFrame).count();
		lastFrame = now;
		return offscreen ? OFFSCREEN_FRAME_SECONDS : std::min(MAX_FRAME_SECONDS, elapsed);
	}

private:
	const bool offscreen;
	std::chrono::steady_clock::time_point lastFrame = std::chrono::steady_clock::now();
};

// Reads lines from standard input until the script has something to play. Returns false at the end of the input.
bool readNextCommands(Script &script)
{
	while(script.isFinished()) {
		std::string line;
		if(!std::getline(std::cin, line))
			return false;
		try {
			script.addLines(line);
		} catch(const std::runtime_error &error) {
			std::cerr << error.what() << std::endl;
			script.skipRemainingLines();
		}
	}
	return true;
}

// The text of the script file. Empty if the script comes from standard input.
std::string readScript(const Options &options)
{
	if(options.script.empty() || options.script == STANDARD_INPUT)
		return "";
	const auto text = readFile(options.script);
	if(!text)
		throw std::runtime_error("can't read " + options.script);
	return *text;
}

// Returns 0 if only the script takes screenshots.
double getSecondsBetweenScreenshots(const Options &options)
{
	if(options.every > 0)
		return options.every;
	return options.script.empty() ? 1 : 0;
}

void saveScreenshot(Window &window, const std::string &folder, const std::string &name)
{
	if(folder.empty())
		throw std::runtime_error("the script takes screenshots; name a folder for them with --shots");
	const std::string path = folder + "/" + name + ".png";
	if(!window.saveScreenshot(path))
		throw std::runtime_error("can't write " + path);
}

void play(const Options &options)
{
	constexpr double MAX_TYPED_COMMAND_SECONDS = 60; // a typed command that waits longer is reported as an error
	const auto window = std::make_shared<Window>(WindowOptions{
		.title = "影战", .width = options.width, .height = options.height, .offscreen = options.offscreen});
	const bool savesScreenshots = !options.shots.empty();
	const auto save = [&](const std::string &name) { saveScreenshot(*window, options.shots, name); };
	if(savesScreenshots)
		makeDirectories(options.shots);

	const bool isTyped = options.script == STANDARD_INPUT;
	Script script(readScript(options), gameScriptCommands());
	script.onScreenshot = save;
	if(isTyped)
		script.maxCommandSeconds = MAX_TYPED_COMMAND_SECONDS;

	Client client({.package = options.package,
				   .data = options.data,
				   .settings = options.settings,
				   .window = window,
				   .sound = !options.silent && !window->isOffscreen()});

	const bool endsWithScript = options.offscreen && !options.script.empty() && options.seconds <= 0;
	const double secondsBetweenScreenshots = getSecondsBetweenScreenshots(options);
	int screenshots = 0;
	FrameTimer frameTimer(options.offscreen);
	double time = 0;
	while(options.seconds <= 0 || time < options.seconds) {
		if(isTyped && !readNextCommands(script))
			return;
		const double dt = frameTimer.waitForNextFrame(window->minFrameSeconds());
		time += dt;

		try {
			script.tick(dt);
		} catch(const std::exception &error) {
			if(savesScreenshots)
				save("stuck");
			if(!isTyped)
				throw;
			std::cerr << error.what() << std::endl;
			script.skipRemainingLines();
			the<Input>().cancelTouches(); // the command may have been holding a button
		}
		if(endsWithScript && !isTyped && script.isFinished())
			return;

		if(!client.tick(dt)) {
			if(endsWithScript)
				throw std::runtime_error("the game ended before its script");
			return;
		}

		const bool isScreenshotDue = secondsBetweenScreenshots > 0 && time >= screenshots * secondsBetweenScreenshots;
		if(savesScreenshots && isScreenshotDue) {
			save(fillPlaceholders("%04d", {screenshots}));
			screenshots++;
		}
	}
}
}

int main(int argc, char **argv)
{
	const Options options = readOptions(argc, argv);
	if(options.help) {
		std::cout << OPTIONS_HELP;
		return 0;
	}
	if(!options.error.empty()) {
		std::cerr << options.error;
		return 2;
	}

	try {
		if(!pathExists(options.package + "/res/assets"))
			throw std::runtime_error("the game's files are missing in " + options.package +
									 "/res; name the right folder with --package");
		if(!options.table.empty())
			return printTable(options) ? 0 : 1;
		play(options);
	} catch(const std::exception &error) {
		std::cerr << error.what() << "\n";
		return 1;
	}
}
