#include "client/Options.h"
#include "engine/FileSystem.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "engine/Window.h"
#include <chrono>
#include <fmt/format.h>
#include <iostream>
#include <thread>

namespace {
using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;
constexpr double LONGEST_FRAME = 0.1; // after a standstill time goes on, it doesn't jump

std::shared_ptr<Stage> firstStage()
{
	auto stage = std::make_shared<Stage>();
	auto &title = stage->make<Label>("影战", 72);
	title.setPosition(stage->size().width / 2, stage->size().height / 2);
	return stage;
}

// One run of the game, from its start to its end or restart.
void play(const std::shared_ptr<Window> &window, const Options &options)
{
	Runtime run;
	run.keep(window);
	the<Theatre>().setFrameSize(window->frameSize());
	the<Theatre>().show(firstStage());
	const auto start = Clock::now();
	auto last = start;
	int shots = 0;
	while(!window->closed()) {
		const auto now = Clock::now();
		const double passed = Seconds(now - start).count();
		if(options.seconds > 0 && passed >= options.seconds)
			return;
		window->listen();
		the<Theatre>().tick(std::min(LONGEST_FRAME, Seconds(now - last).count()));
		last = now;
		window->draw(the<Theatre>());
		if(!options.shots.empty() && passed >= shots)
			window->saveScreenshot(fmt::format("{}/{:04}.png", options.shots, shots++));
		std::this_thread::sleep_until(now + Seconds(window->shortestFrame()));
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
		if(!options.shots.empty())
			makeDirectories(options.shots);
		const auto window = std::make_shared<Window>(WindowOptions{
			.title = "影战", .width = options.width, .height = options.height, .offscreen = options.offscreen});
		play(window, options);
	} catch(const std::exception &error) {
		std::cerr << error.what() << "\n";
		return 1;
	}
}
