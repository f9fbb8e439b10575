/*
 * Turns the command line into an Options value. An option belongs to one of three maps: switches
 * stand alone, texts are copied unchanged, and readers check and convert their value. An invalid
 * option doesn't end the loop in readOptions. It leaves a message in options.error, where a later
 * one replaces it, so the caller has to look at error before using the other fields.
 */
#include "client/Options.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include <cstdio>
#include <cstdlib>

const char *const OPTIONS_HELP = R"(--host NAME[:PORT]  address of the game server
--package FOLDER    the folder that contains res/, the game's own files (default: .)
--data FOLDER       the folder for settings and downloads (default: data)
--set KEY=VALUE     replace a setting of game.ini or platform.ini
--settings FILE     replace several settings; the file has a section [root] with a line KEY=VALUE for each
--size WxH          size of the window in pixels (default: 1136x640, or less on a small display)
--offscreen         draw without a window, and run the game as fast as possible
--silent            no sound
--seconds N         end after N seconds
--shots FOLDER      save screenshots in this folder: one each second or, with --script, those that the script requests
--every N           save a screenshot every N seconds, also while a script plays
--script FILE       play input from a file with one command per line: "tap X Y", "drag X Y X Y", "key NAME", "text ...",
                    "shot NAME", "wait SCREEN", "press BUTTON", "fight". X and Y are measured from the lower left
                    corner. A number before a command is its time in seconds since the start or since the last wait,
                    press or fight. With --offscreen, the game ends after the script.
                    "--script -" reads commands from standard input. The game pauses until the next one arrives
--print "TABLE ID"  print the rows of a design table that have this id; without an id, list the ids of all rows
)";

namespace {
bool readHost(Options &options, const std::string &value)
{
	// The last colon separates the port: "game:80" gives the host "game" and the port "80".
	// Without a colon, substr gets npos and takes the whole text, and the port setting stays as it
	// was.
	const size_t colon = value.rfind(':');
	options.settings["host"] = value.substr(0, colon);
	if(colon != value.npos)
		options.settings["port"] = value.substr(colon + 1);
	return !value.empty();
}

bool readSetting(Options &options, const std::string &value)
{
	// Only the first equals sign separates, so "a=b=c" sets "a" to "b=c". An empty key is invalid,
	// but an empty value is accepted.
	const size_t equalsSign = value.find('=');
	if(equalsSign == value.npos || equalsSign == 0)
		return false;
	options.settings[value.substr(0, equalsSign)] = value.substr(equalsSign + 1);
	return true;
}

bool readSettings(Options &options, const std::string &path)
{
	const auto text = readFile(path);
	if(!text)
		return false;
	// The result of readSetting is ignored on purpose here: the line [root] and empty lines have
	// no equals sign and are passed over. If a key occurs twice, the last line wins.
	for(const std::string &line : split(*text, "\n"))
		readSetting(options, line);
	return true;
}

bool readSize(Options &options, const std::string &value)
{
	// sscanf returns how many numbers it could read. "800x600" gives 2, "800" gives 1 and is
	// invalid.
	const int numbers = std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height);
	return numbers == 2 && options.width > 0 && options.height > 0;
}

bool readPositiveNumber(double &number, const std::string &value)
{
	// atof returns 0 for text that doesn't start with a number, so the comparison rejects this as
	// well as zero and negative values.
	number = std::atof(value.c_str());
	return number > 0;
}

bool readScreenshotInterval(Options &options, const std::string &value)
{
	return readPositiveNumber(options.every, value);
}

bool readSeconds(Options &options, const std::string &value)
{
	return readPositiveNumber(options.seconds, value);
}
}

Options readOptions(int argc, const char *const *argv)
{
	Options options;
	// The maps point into the local options, so they have to be built anew in each call.
	const std::map<std::string, bool *> switches = {
		{"--help", &options.help}, {"--offscreen", &options.offscreen}, {"--silent", &options.silent}};
	const std::map<std::string, std::string *> texts = {{"--shots", &options.shots},
														{"--script", &options.script},
														{"--package", &options.package},
														{"--data", &options.data},
														{"--print", &options.table}};
	// These functions return false if the value is invalid.
	const std::map<std::string, bool (*)(Options &, const std::string &)> readers = {
		{"--host", readHost},
		{"--set", readSetting},
		{"--settings", readSettings},
		{"--size", readSize},
		{"--every", readScreenshotInterval},
		{"--seconds", readSeconds}};

	for(int i = 1; i < argc; i++) {
		const std::string name = argv[i];
		const auto flag = switches.find(name);
		if(flag != switches.end()) {
			*flag->second = true;
			continue;
		}

		const char *value = nullptr;
		if(i + 1 < argc) {
			// Takes the next argument as the value whatever it looks like, which lets "--script -"
			// work. An unknown option consumes its next argument too, and both appear in the
			// message.
			i++;
			value = argv[i];
		}
		const auto text = texts.find(name);
		const auto reader = readers.find(name);
		if(value && text != texts.end()) {
			*text->second = value;
			continue;
		}
		// The order matters: the reader may be called only if there is a value and the name was
		// found.
		const bool isValid = value && reader != readers.end() && reader->second(options, value);
		if(!isValid)
			options.error =
				"invalid option or value: " + name + (value ? std::string(" ") + value : "") + "\n" + OPTIONS_HELP;
	}
	return options;
}
