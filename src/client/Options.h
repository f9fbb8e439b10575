#pragma once
#include <string>

// What the command line asks for.
struct Options {
	bool help = false;
	bool offscreen = false;
	double seconds = 0; // then the game ends; 0 for never
	std::string shots;	// a folder for a numbered picture every second
	int width = 1136, height = 640;
	std::string error; // what was not understood
};

Options readOptions(int argc, const char *const *argv);
extern const char *const OPTIONS_HELP;
