#include "harness/TestController.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "core/Texts.h"

namespace {
using Words = TestController::Words;

std::string word(const Words &words, size_t place)
{
	return place < words.size() ? words[place] : "";
}

void print(const std::string &line)
{
	the<Log>().printToConsole(line);
}

std::optional<double> test(const Words &words)
{
	const std::string a = word(words, 0), b = word(words, 1);
	cclog("func test called, p1:%s, p2:%s", a, b);
	return std::atof(a.c_str()) + std::atof(b.c_str());
}

void startMonitor(const std::string &name, const std::string &method)
{
	auto &monitor = the<FunctionMonitor>();
	if(monitor.isTracking())
		return print("function monitor in progress");
	if(name.empty())
		return print("please specify module name or global function name");
	const auto found = FunctionMonitor::findFunction(name, method);
	if(found.what == FunctionMonitor::MatchKind::module && method.empty())
		return print("please specifiy method name for module " + name);
	if(found.what != FunctionMonitor::MatchKind::nothing)
		print("tracking function " + name + (found.what == FunctionMonitor::MatchKind::module ? ":" + method : ""));
	if(found.function)
		monitor.start(*found.function);
}

std::optional<double> funcMon(const Words &words)
{
	if(word(words, 0) == "start")
		startMonitor(word(words, 1), word(words, 2));
	if(word(words, 0) == "stop") {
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
	testFuncTab[name] = std::move(run);
}

std::optional<double> TestController::handleTestCmd(const std::string &line)
{
	const Monitored here("handleTestCmd");
	Words words = split(line, ", \t\r\n\v\f");
	const auto command = words.empty() ? testFuncTab.end() : testFuncTab.find(words[0]);
	if(command == testFuncTab.end())
		return 0;
	const Command run = command->second; // a copy, since the command may replace itself
	words.erase(words.begin());
	return run(words);
}
