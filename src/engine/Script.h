#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <map>
#include <string>
#include <vector>

// Simulates the player's input from a text with one action per line. A number at the start of a line is its time in
// seconds since the start, or since the last line that waited for something. Without a number, an action follows the
// previous one.
//
//	2.5 tap 480 300          positions in design units from the lower left corner
//	3 drag 480 500 480 200
//	key return
//	text 影战
//	shot mailbox             takes a screenshot with this name
//	wait MailUI              a command of the game, which is called every frame until it returns true
//
// The lines between "to win" and "end" define a macro. The line "win" then plays them.
class Script {
public:
	using Command = std::function<bool(const std::string &rest)>;
	// Throws std::runtime_error if a line is invalid.
	explicit Script(const std::string &text, std::map<std::string, Command> gameCommands = {});
	void addLines(const std::string &text);
	void skipRemainingLines() { next = steps.size(); }

	std::function<void(const std::string &name)> onScreenshot;
	double maxCommandSeconds = 900; // the limit for one command, which may be a fight with several attempts

	// Call this before the engine's tick. Throws std::runtime_error if a command takes longer than `maxCommandSeconds`.
	void tick(double dt);
	bool isFinished() const { return next == steps.size(); }

private:
	struct Step {
		double time;
		std::function<bool()> act; // returns true once it is done
		std::string line; // line of a command; empty for other actions. After a command, the time restarts at 0.
	};
	// Stores the macros that the text defines. Returns all other lines, with a macro's lines in place of its name.
	std::vector<std::string> expandMacros(const std::string &text);
	void parseLine(const std::string &line);
	void addCommand(const std::string &line, const std::string &name, const std::string &argument);
	void addStep(double time, std::function<void()> act);
	void addTap(Vec2 position);
	void addDrag(Vec2 from, Vec2 to);
	// Sorts the steps since the last command by time. The times of the following steps count from 0 again.
	void finishPart();

	std::map<std::string, Command> commands;
	std::map<std::string, std::vector<std::string>> macros; // the lines of each macro, by name
	std::string currentMacro; // name of the macro that is being read
	std::vector<Step> steps;
	size_t partBegins = 0; // index of the first step that isn't sorted by time yet
	double lineTime = 0, latestTime = 0; // time of the line that is being read, and of the latest action before it
	size_t next = 0;
	double time = 0;
};
