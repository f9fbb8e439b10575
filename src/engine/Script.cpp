/*
 * Turns a text into timed steps and plays them as touches, keys and commands. `addLines` expands
 * macros, parses the lines into steps and sorts them; `tick` then runs the steps that are due,
 * with `next` as the first one left. A command closes a part of the steps: after it, both the
 * parser and the clock in `tick` count from 0.
 */
#include "engine/Script.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace {
constexpr int FINGER = 100; // id of the simulated finger
constexpr double TAP_SECONDS = 0.06, DRAG_SECONDS = 0.3;
constexpr int DRAG_STEPS = 12;
}

Script::Script(const std::string &text, std::map<std::string, Command> gameCommands) : commands(std::move(gameCommands))
{
	addLines(text);
}

void Script::addLines(const std::string &text)
{
	// The clock runs on after the last step. Without this reset, the new steps could be due at
	// once.
	if(isFinished())
		time = 0;
	for(auto &line : expandMacros(text))
		parseLine(line);
	finishPart();
}

std::vector<std::string> Script::expandMacros(const std::string &text)
{
	std::vector<std::string> lines;
	std::istringstream in(text);
	for(std::string line; std::getline(in, line);) {
		line.erase(0, line.find_first_not_of(" \t"));
		line.erase(line.find_last_not_of(" \t\r") + 1);
		if(line.empty() || line[0] == '#')
			continue;

		// The name of a known macro is replaced right here, even inside another macro, so a macro
		// has to be defined above its first use.
		auto &destination = currentMacro.empty() ? lines : macros[currentMacro];
		const auto macro = macros.find(line);
		if(line.starts_with("to "))
			currentMacro = line.substr(3);
		else if(line == "end")
			currentMacro.clear();
		else if(macro != macros.end())
			destination.insert(destination.end(), macro->second.begin(), macro->second.end());
		else
			destination.push_back(line);
	}
	return lines;
}

void Script::parseLine(const std::string &line)
{
	std::istringstream in(line);
	// Without a number, the line starts when the latest action ends: after "2.5 tap", that is at
	// 2.56.
	lineTime = latestTime;
	const bool startsWithTime = line.find_first_of("0123456789") == 0;
	if(startsWithTime)
		in >> lineTime;

	std::string action;
	Vec2 from, to;
	in >> action;
	// If a coordinate is missing, the stream fails and `argument` stays empty. The line then
	// reaches addCommand, which throws unless a command has this name.
	if(action == "tap" && in >> from.x >> from.y) {
		addTap(from);
		return;
	}
	if(action == "drag" && in >> from.x >> from.y >> to.x >> to.y) {
		addDrag(from, to);
		return;
	}

	std::string argument; // the rest of the line
	std::getline(in >> std::ws, argument);
	if(action == "key" && !argument.empty()) {
		addStep(lineTime, [=] { the<Input>().keyDown(argument); });
		addStep(lineTime + TAP_SECONDS, [=] { the<Input>().keyUp(argument); });
	} else if(action == "text" && !argument.empty()) {
		addStep(lineTime, [=] { the<Input>().typeText(argument); });
	} else if(action == "shot" && !argument.empty()) {
		addStep(lineTime, [=, this] {
			if(onScreenshot)
				onScreenshot(argument);
		});
	} else {
		addCommand(line, action, argument);
	}
}

void Script::addCommand(const std::string &line, const std::string &name, const std::string &argument)
{
	const auto command = commands.find(name);
	if(command == commands.end())
		throw std::runtime_error("the script has an invalid line: " + line);

	const auto callCommand = [command = command->second, argument] { return command(argument); };
	// A command is never earlier than the actions before it, so it stays last in its part after
	// sorting.
	steps.push_back({std::max(lineTime, latestTime), callCommand, line});
	finishPart();
}

void Script::addStep(double at, std::function<void()> act)
{
	const auto actOnce = [act = std::move(act)] {
		act();
		return true;
	};
	steps.push_back({at, actOnce, ""});
	latestTime = std::max(latestTime, at);
}

void Script::finishPart()
{
	const auto isEarlier = [](const Step &a, const Step &b) { return a.time < b.time; };
	// Actions can overlap: a drag at 1 lasts until 1.32, so a key at 1.1 belongs between its
	// steps. `tick` looks only at the next step and needs them in order.
	std::stable_sort(steps.begin() + partBegins, steps.end(), isEarlier);
	partBegins = steps.size();
	latestTime = 0;
}

void Script::addTap(Vec2 position)
{
	addStep(lineTime, [=] { the<Input>().touchBegan(FINGER, position); });
	addStep(lineTime + TAP_SECONDS, [=] { the<Input>().touchEnded(FINGER, position); });
}

void Script::addDrag(Vec2 from, Vec2 to)
{
	constexpr double PAUSE_AT_END = 0.02; // seconds until the finger is lifted

	addStep(lineTime, [=] { the<Input>().touchBegan(FINGER, from); });
	for(int i = 1; i <= DRAG_STEPS; i++) {
		// The finger moves every 0.025 seconds; a drag over 120 units advances 10 at a time.
		const Vec2 position = from + (to - from) * (float(i) / DRAG_STEPS);
		addStep(lineTime + DRAG_SECONDS * i / DRAG_STEPS, [=] { the<Input>().touchMoved(FINGER, position); });
	}
	addStep(lineTime + DRAG_SECONDS + PAUSE_AT_END, [=] { the<Input>().touchEnded(FINGER, to); });
}

void Script::tick(double dt)
{
	time += dt;
	while(!isFinished() && steps[next].time <= time) {
		const Step &step = steps[next];
		const bool isDone = step.act();
		// An unfinished command holds back the steps after it and is called again in the next
		// tick. Its time limit counts from when it was due.
		if(!isDone) {
			if(time > step.time + maxCommandSeconds)
				throw std::runtime_error("the script has waited too long in this line: " + step.line);
			return;
		}

		// Steps at time 0 after a finished command still run in this tick.
		const bool isCommand = !step.line.empty();
		if(isCommand)
			time = 0;
		next++;
	}
}
