#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// Runs developer commands that are given as text. Only the skill preview uses it.
class TestController {
public:
	using Words = std::vector<std::string>;
	using Command = std::function<std::optional<double>(const Words &)>; // returns a result or nothing

	TestController();
	void registerCommand(const std::string &name, Command run); // replaces a command of the same name

	// Runs one line: a command and its arguments, separated by commas or white space. Returns 0 for an unknown command.
	std::optional<double> handleTestCmd(const std::string &line);

private:
	std::map<std::string, Command> testFuncTab;
};
