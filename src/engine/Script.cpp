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

Script::Script(const std::string &text, std::map<std::string, Word> words) : words(std::move(words))
{
	read(text);
}

void Script::read(const std::string &text)
{
	if(over())
		time = 0;
	std::vector<std::string> lines;
	std::istringstream in(text);
	for(std::string line; std::getline(in, line);) {
		line.erase(0, line.find_first_not_of(" \t"));
		line.erase(line.find_last_not_of(" \t\r") + 1);
		if(line.empty() || line[0] == '#')
			continue;
		auto &to = described.empty() ? lines : ways[described];
		if(line.starts_with("to "))
			described = line.substr(3);
		else if(line == "end")
			described.clear();
		else if(const auto known = ways.find(line); known != ways.end())
			to.insert(to.end(), known->second.begin(), known->second.end());
		else
			to.push_back(line);
	}
	for(auto &line : lines)
		readLine(line);
	endPart();
}

void Script::readLine(const std::string &line)
{
	std::istringstream in(line);
	std::string what, rest;
	Vec2 from, to;
	now = ends;
	if(line.find_first_of("0123456789") == 0)
		in >> now;
	in >> what;
	if(what == "tap" && in >> from.x >> from.y)
		return tap(from);
	if(what == "drag" && in >> from.x >> from.y >> to.x >> to.y)
		return drag(from, to);
	std::getline(in >> std::ws, rest);
	if(what == "key" && !rest.empty()) {
		add(now, [=] { the<Input>().keyDown(rest); });
		return add(now + TAP, [=] { the<Input>().keyUp(rest); });
	}
	if(what == "text" && !rest.empty())
		return add(now, [=] { the<Input>().type(rest); });
	if(what == "shot" && !rest.empty())
		return add(now, [=, this] {
			if(shot)
				shot(rest);
		});
	const auto word = words.find(what);
	if(word == words.end())
		throw std::runtime_error("the script has an invalid line: " + line);
	steps.push_back({std::max(now, ends), [say = word->second, rest] { return say(rest); }, line});
	endPart();
}

void Script::add(double at, std::function<void()> act)
{
	steps.push_back({at,
					 [act = std::move(act)] {
						 act();
						 return true;
					 },
					 ""});
	ends = std::max(ends, at);
}

void Script::endPart()
{
	std::stable_sort(steps.begin() + partBegins, steps.end(), [](auto &a, auto &b) { return a.time < b.time; });
	partBegins = steps.size();
	ends = 0;
}

void Script::tap(Vec2 where)
{
	add(now, [=] { the<Input>().touchBegan(FINGER, where); });
	add(now + TAP, [=] { the<Input>().touchEnded(FINGER, where); });
}

void Script::drag(Vec2 from, Vec2 to)
{
	add(now, [=] { the<Input>().touchBegan(FINGER, from); });
	for(int i = 1; i <= DRAG_STEPS; i++) {
		const Vec2 here = from + (to - from) * (float(i) / DRAG_STEPS);
		add(now + DRAG * i / DRAG_STEPS, [=] { the<Input>().touchMoved(FINGER, here); });
	}
	add(now + DRAG + 0.02, [=] { the<Input>().touchEnded(FINGER, to); });
}

void Script::tick(double dt)
{
	time += dt;
	while(!over() && steps[next].time <= time) {
		const Step &step = steps[next];
		if(!step.act()) {
			if(time > step.time + patience)
				throw std::runtime_error("the script has waited too long in this line: " + step.line);
			return;
		}
		if(!step.line.empty())
			time = 0;
		next++;
	}
}
