#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// Commands that come as text from outside, for whoever tries things out. Only the skill preview takes any.
class TestController {
public:
	using Words = std::vector<std::string>;
	using Command = std::function<std::optional<double>(const Words &)>; // its result, if it has one

	TestController();
	void registerCommand(const std::string &name, Command run); // in place of one of the same name

	// One line: the command and its words, between commas or white space. 0 for a command that doesn't exist.
	std::optional<double> handleTestCmd(const std::string &line);

private:
	std::map<std::string, Command> testFuncTab;
};
