#include "battle/BattleAuthority.h"
#include "client/Client.h"
#include "client/Options.h"
#include "client/PrintTable.h"
#include "client/ScriptWords.h"
#include "core/Format.h"
#include "engine/FileSystem.h"
#include "engine/Script.h"
#include "engine/Window.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include <chrono>
#include <iostream>
#include <thread>

namespace {
constexpr double LONGEST_FRAME = 0.1; // limits the time step after the program was interrupted
constexpr double OFFSCREEN_FRAME = 1 / 30.0; // time step without a window, where the game may run faster than the clock
// Without a window, each frame takes at least FOR_ANSWERS seconds of real time, so that the server can answer. Until
// the hero has entered a scene, the server needs more time: TO_LET_HIM_IN seconds.
constexpr double FOR_ANSWERS = 0.001;
constexpr double TO_LET_HIM_IN = 0.01;
constexpr const char *TYPED = "-"; // script name that stands for standard input
constexpr double FOR_TYPED = 60; // a typed line that still waits after so many seconds is reported as an error

double offscreenPause()
{
	// A server that decides the battle runs in real time, so the game has to do the same.
	if(!the<Scene>().authority->isBattleDecidedHere())
		return OFFSCREEN_FRAME;
	if(the<GameSocket>().get_socket_state() == Connection::not_connected)
		return 0;
	return the<Game>().getSceneID() ? FOR_ANSWERS : TO_LET_HIM_IN;
}

// Waits for the next frame and returns the time step.
class Pace {
public:
	explicit Pace(bool offscreen) : offscreen(offscreen) {}
	double next(double shortest)
	{
		std::this_thread::sleep_until(last + std::chrono::duration<double>(offscreen ? offscreenPause() : shortest));
		const auto now = std::chrono::steady_clock::now();
		const double passed = std::chrono::duration<double>(now - last).count();
		last = now;
		return offscreen ? OFFSCREEN_FRAME : std::min(LONGEST_FRAME, passed);
	}

private:
	const bool offscreen;
	std::chrono::steady_clock::time_point last = std::chrono::steady_clock::now();
};

// Reads lines from standard input until the script has something to play. Returns false at the end of the input.
bool readOn(Script &script)
{
	for(std::string line; script.isFinished();) {
		if(!std::getline(std::cin, line))
			return false;
		try {
			script.addLines(line);
		} catch(const std::runtime_error &wrong) {
			std::cerr << wrong.what() << std::endl;
			script.skipRemainingLines();
		}
	}
	return true;
}

// The text of the script file. Empty if the script comes from standard input.
std::string scriptOf(const Options &options)
{
	if(options.script.empty() || options.script == TYPED)
		return "";
	const auto text = readFile(options.script);
	if(!text)
		throw std::runtime_error("can't read " + options.script);
	return *text;
}

void saveShot(Window &window, const std::string &folder, const std::string &name)
{
	if(folder.empty())
		throw std::runtime_error("the script takes screenshots; name a folder for them with --shots");
	const std::string path = folder + "/" + name + ".png";
	if(!window.saveScreenshot(path))
		throw std::runtime_error("can't write " + path);
}

void play(const Options &options)
{
	const auto window = std::make_shared<Window>(WindowOptions{
		.title = "影战", .width = options.width, .height = options.height, .offscreen = options.offscreen});
	const auto save = [&](const std::string &name) { saveShot(*window, options.shots, name); };
	if(!options.shots.empty())
		makeDirectories(options.shots);
	const bool typed = options.script == TYPED;
	Script script(scriptOf(options), gameScriptCommands());
	script.onScreenshot = save;
	if(typed)
		script.maxCommandSeconds = FOR_TYPED;
	Client client({.package = options.package,
				   .data = options.data,
				   .settings = options.settings,
				   .window = window,
				   .sound = !options.silent && !window->isOffscreen()});
	Pace pace(options.offscreen);
	double time = 0;
	const bool endsWithScript = options.offscreen && !options.script.empty() && options.seconds <= 0;
	const double every = options.every > 0 ? options.every : options.script.empty() ? 1 : 0;
	for(int shots = 0; options.seconds <= 0 || time < options.seconds;) {
		if(typed && !readOn(script))
			return;
		const double dt = pace.next(window->minFrameSeconds());
		time += dt;
		try {
			script.tick(dt);
		} catch(const std::exception &wrong) {
			if(!options.shots.empty())
				save("stuck");
			if(!typed)
				throw;
			std::cerr << wrong.what() << std::endl;
			script.skipRemainingLines();
		}
		if(endsWithScript && !typed && script.isFinished())
			return;
		if(!client.tick(dt)) {
			if(endsWithScript)
				throw std::runtime_error("the game ended before its script");
			return;
		}
		if(!options.shots.empty() && every > 0 && time >= shots * every)
			save(fillPlaceholders("%04d", {shots++}));
	}
}
}

int main(int argc, char **argv)
{
	const Options options = readOptions(argc, argv);
	if(options.help || !options.error.empty()) {
		(options.help ? std::cout : std::cerr) << (options.help ? OPTIONS_HELP : options.error);
		return options.help ? 0 : 2;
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
