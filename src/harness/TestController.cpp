/*
 * Maps the first word of a text line to a command and runs it with the remaining words. Two
 * commands are built in, and others can be added at run time by registerCommand(). A command
 * returns a number or nothing, which lets the caller decide whether to print a result.
 */
#include "harness/TestController.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/Texts.h"

namespace {
using Words = TestController::Words;

// Returns an empty text if there is no such word.
std::string getWord(const Words &words, size_t index)
{
	return index < words.size() ? words[index] : "";
}

void print(const std::string &line)
{
	the<Log>().printToConsole(line);
}

std::optional<double> test(const Words &words)
{
	const std::string first = getWord(words, 0), second = getWord(words, 1);
	cclog("func test called, p1:%s, p2:%s", first, second);
	// Missing words and text count as 0: "test 2 3" gives 5, and "test 2" gives 2.
	return std::atof(first.c_str()) + std::atof(second.c_str());
}

void startMonitor(const std::string &name, const std::string &method)
{
	auto &monitor = the<FunctionMonitor>();
	// Only one function can be monitored at a time, so "funcMon stop" has to come before another
	// start.
	if(monitor.isTracking())
		return print("function monitor in progress");
	if(name.empty())
		return print("please specify module name or global function name");

	using MatchKind = FunctionMonitor::MatchKind;
	const auto match = FunctionMonitor::findFunction(name, method);
	const bool isModule = match.what == MatchKind::module;
	// A module's name alone doesn't say which of its functions to measure, whereas a global
	// function needs no second word.
	if(isModule && method.empty())
		return print("please specifiy method name for module " + name);
	if(match.what != MatchKind::nothing)
		print("tracking function " + name + (isModule ? ":" + method : ""));
	if(match.function)
		monitor.start(*match.function);
}

std::optional<double> funcMon(const Words &words)
{
	if(getWord(words, 0) == "start")
		startMonitor(getWord(words, 1), getWord(words, 2));
	if(getWord(words, 0) == "stop") {
		const auto times = the<FunctionMonitor>().stop();
		print("totalMonTime:" + std::to_string(times.total) +
			  " , totalFuncRunTime:" + std::to_string(times.inFunction));
	}
	return {};
}
}

TestController::TestController() : testFuncTab{{"test", test}, {"funcMon", funcMon}} {}

void TestController::registerCommand(const std::string &name, Command run)
{
	// A command of the same name is replaced, including a built-in one.
	testFuncTab[name] = std::move(run);
}

std::optional<double> TestController::handleTestCmd(const std::string &line)
{
	const Monitored here("handleTestCmd");
	// Commas separate words just as spaces do, so "draw_rect 1,0" gives three words.
	Words words = split(line, ", \t\r\n\v\f");
	const auto command = words.empty() ? testFuncTab.end() : testFuncTab.find(words[0]);
	// An empty line or an unknown command gives the number 0, not an empty result.
	if(command == testFuncTab.end())
		return 0;
	const Command run = command->second; // a copy, since the command may replace itself
	words.erase(words.begin());
	return run(words);
}
