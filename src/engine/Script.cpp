#include "engine/Script.h"
#include "engine/Input.h"
#include "engine/Runtime.h"
#include <sstream>
#include <stdexcept>

namespace {
constexpr int FINGER = 100;
constexpr double TAP = 0.06, DRAG = 0.3; // seconds
constexpr int DRAG_STEPS = 12;
}

Script::Script(const std::string &text)
{
	std::istringstream lines(text);
	for(std::string line; std::getline(lines, line);)
		if(line.find_first_not_of(" \t\r") != line.npos && line[0] != '#')
			readLine(line);
	std::stable_sort(steps.begin(), steps.end(), [](auto &a, auto &b) { return a.time < b.time; });
}

void Script::readLine(const std::string &line)
{
	std::istringstream in(line);
	double at = 0;
	std::string what, rest;
	Vec2 from, to;
	in >> at >> what;
	if(what == "tap" && in >> from.x >> from.y)
		return tap(at, from);
	if(what == "drag" && in >> from.x >> from.y >> to.x >> to.y)
		return drag(at, from, to);
	std::getline(in >> std::ws, rest);
	if(what == "key" && !rest.empty()) {
		steps.push_back({at, [=](Script &) { the<Input>().keyDown(rest); }});
		return steps.push_back({at + TAP, [=](Script &) { the<Input>().keyUp(rest); }});
	}
	if(what == "text" && !rest.empty())
		return steps.push_back({at, [=](Script &) { the<Input>().type(rest); }});
	if(what == "shot" && !rest.empty())
		return steps.push_back({at, [=](Script &script) {
									if(script.shot)
										script.shot(rest);
								}});
	throw std::runtime_error("the script has a line that does not read: " + line);
}

void Script::tap(double at, Vec2 where)
{
	steps.push_back({at, [=](Script &) { the<Input>().touchBegan(FINGER, where); }});
	steps.push_back({at + TAP, [=](Script &) { the<Input>().touchEnded(FINGER, where); }});
}

void Script::drag(double at, Vec2 from, Vec2 to)
{
	steps.push_back({at, [=](Script &) { the<Input>().touchBegan(FINGER, from); }});
	for(int i = 1; i <= DRAG_STEPS; i++) {
		const Vec2 here = from + (to - from) * (float(i) / DRAG_STEPS);
		steps.push_back({at + DRAG * i / DRAG_STEPS, [=](Script &) { the<Input>().touchMoved(FINGER, here); }});
	}
	steps.push_back({at + DRAG + 0.02, [=](Script &) { the<Input>().touchEnded(FINGER, to); }});
}

void Script::tick(double dt)
{
	time += dt;
	while(!over() && steps[next].time <= time)
		steps[next++].act(*this);
}
