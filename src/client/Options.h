#pragma once
#include <map>
#include <string>

// What the command line asks for.
struct Options {
	bool help = false;
	bool offscreen = false;
	bool silent = false;
	double seconds = 0; // then the game ends; 0 for never
	std::string shots; // a folder for numbered pictures
	double every = 0; // seconds between them; 0 for one, and for none while a script plays
	std::string script; // a file with the player's input, "-" for what is typed meanwhile
	int width = 0, height = 0; // of the window; 0 for the usual size
	std::string package = "."; // the folder that holds res/
	std::string data = "data"; // what the game writes
	std::map<std::string, std::string> settings; // in place of those of game.ini and platform.ini
	std::string table; // a design table to print from, "SkillCfg 1001"
	std::string error; // what was not understood
};

Options readOptions(int argc, const char *const *argv);
extern const char *const OPTIONS_HELP;
