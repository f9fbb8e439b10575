#include "engine/Script.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace {
constexpr int FINGER = 100;
constexpr double TAP = 0.06, DRAG = 0.3; // seconds
constexpr int DRAG_STEPS = 12;
}

Script::Script(const std::string &text, std::map<std::string, Command> gameCommands) : commands(std::move(gameCommands))
{
	addLines(text);
}

void Script::addLines(const std::string &text)
{
	if(isFinished())
		time = 0;
	std::vector<std::string> lines;
	std::istringstream in(text);
	for(std::string line; std::getline(in, line);) {
		line.erase(0, line.find_first_not_of(" \t"));
		line.erase(line.find_last_not_of(" \t\r") + 1);
		if(line.empty() || line[0] == '#')
			continue;
		auto &to = currentMacro.empty() ? lines : macros[currentMacro];
		if(line.starts_with("to "))
			currentMacro = line.substr(3);
		else if(line == "end")
			currentMacro.clear();
		else if(const auto known = macros.find(line); known != macros.end())
			to.insert(to.end(), known->second.begin(), known->second.end());
		else
			to.push_back(line);
	}
	for(auto &line : lines)
		parseLine(line);
	sortNewStepsByTime();
}

void Script::parseLine(const std::string &line)
{
	std::istringstream in(line);
	std::string what, rest;
	Vec2 from, to;
	lineTime = latestTime;
	if(line.find_first_of("0123456789") == 0)
		in >> lineTime;
	in >> what;
	if(what == "tap" && in >> from.x >> from.y)
		return addTap(from);
	if(what == "drag" && in >> from.x >> from.y >> to.x >> to.y)
		return addDrag(from, to);
	std::getline(in >> std::ws, rest);
	if(what == "key" && !rest.empty()) {
		addStep(lineTime, [=] { the<Input>().keyDown(rest); });
		return addStep(lineTime + TAP, [=] { the<Input>().keyUp(rest); });
	}
	if(what == "text" && !rest.empty())
		return addStep(lineTime, [=] { the<Input>().typeText(rest); });
	if(what == "shot" && !rest.empty())
		return addStep(lineTime, [=, this] {
			if(onScreenshot)
				onScreenshot(rest);
		});
	const auto word = commands.find(what);
	if(word == commands.end())
		throw std::runtime_error("the script has an invalid line: " + line);
	steps.push_back({std::max(lineTime, latestTime), [say = word->second, rest] { return say(rest); }, line});
	sortNewStepsByTime();
}

void Script::addStep(double at, std::function<void()> act)
{
	steps.push_back({at,
					 [act = std::move(act)] {
						 act();
						 return true;
					 },
					 ""});
	latestTime = std::max(latestTime, at);
}

void Script::sortNewStepsByTime()
{
	std::stable_sort(steps.begin() + partBegins, steps.end(), [](auto &a, auto &b) { return a.time < b.time; });
	partBegins = steps.size();
	latestTime = 0;
}

void Script::addTap(Vec2 where)
{
	addStep(lineTime, [=] { the<Input>().touchBegan(FINGER, where); });
	addStep(lineTime + TAP, [=] { the<Input>().touchEnded(FINGER, where); });
}

void Script::addDrag(Vec2 from, Vec2 to)
{
	addStep(lineTime, [=] { the<Input>().touchBegan(FINGER, from); });
	for(int i = 1; i <= DRAG_STEPS; i++) {
		const Vec2 here = from + (to - from) * (float(i) / DRAG_STEPS);
		addStep(lineTime + DRAG * i / DRAG_STEPS, [=] { the<Input>().touchMoved(FINGER, here); });
	}
	addStep(lineTime + DRAG + 0.02, [=] { the<Input>().touchEnded(FINGER, to); });
}

void Script::tick(double dt)
{
	time += dt;
	while(!isFinished() && steps[next].time <= time) {
		const Step &step = steps[next];
		if(!step.act()) {
			if(time > step.time + maxCommandSeconds)
				throw std::runtime_error("the script has waited too long in this line: " + step.line);
			return;
		}
		if(!step.line.empty())
			time = 0;
		next++;
	}
}
