#pragma once
#include <map>
#include <string>

// The options from the command line.
struct Options {
	bool help = false;
	bool offscreen = false;
	bool silent = false;
	double seconds = 0; // ends the game after this time; 0 for never
	std::string shots; // folder for screenshots
	double every = 0; // seconds between screenshots. By default (0) one each second, or none while a script plays
	std::string script; // file with the player's input; "-" for standard input
	int width = 0, height = 0; // size of the window; 0 for the default
	std::string package = "."; // the folder that holds res/
	std::string data = "data"; // the folder for files that the game writes
	std::map<std::string, std::string> settings; // these replace settings of game.ini and platform.ini
	std::string table; // design table and id to print, such as "SkillCfg 1001"
	std::string error; // message about an invalid option; empty if all are valid
};

Options readOptions(int argc, const char *const *argv);
extern const char *const OPTIONS_HELP;
