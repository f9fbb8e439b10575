#include "engine/Input.h"
#include "engine/Errors.h"
#include "engine/Theatre.h"
#include <utility>

namespace {
const std::map<std::string, std::string> PAD_BUTTONS = {{"up", "up"},
														{"w", "up"},
														{"down", "down"},
														{"s", "down"},
														{"left", "left"},
														{"a", "left"},
														{"right", "right"},
														{"d", "right"},
														{"j", "buttonB"},
														{"k", "buttonA"},
														{"l", "buttonY"},
														{"u", "buttonX"},
														{"i", "rightTrigger"},
														{"o", "rightShoulder"},
														{"return", "buttonStart"},
														{"escape", "buttonBack"}};
}

Input::Input() = default;
Input::~Input() = default;

void Input::beginTyping(Typist next)
{
	if(const auto leave = std::exchange(typist.leave, nullptr))
		leave();
	typist = std::move(next);
}

void Input::deliver()
{
	const auto happened = std::move(queue);
	queue.clear();
	before = std::exchange(seen, std::exchange(again, {}));
	for(auto &it : happened)
		trapped([&] { handle(it); });
	std::ranges::set_difference(held, again, std::inserter(seen, seen.end()));
}

void Input::press(const std::string &button)
{
	const bool isNew = held.insert(button).second;
	(isNew && before.contains(button) ? again : seen).insert(button);
}

void Input::push(Happening it)
{
	queue.push_back(std::move(it));
}

void Input::handle(const Happening &it)
{
	auto &touches = the<TouchDispatcher>();
	const auto pad = PAD_BUTTONS.find(it.text);
	switch(it.kind) {
	case Kind::began:
		touchedBefore = std::exchange(touched, {it.at, the<Theatre>().time()});
		onTouch(it.at);
		return touches.begin(it.finger, it.at);
	case Kind::moved: return touches.move(it.finger, it.at);
	case Kind::ended: return touches.end(it.finger, it.at);
	case Kind::lost: return touches.endAll();
	case Kind::keyDown:
		if(pad != PAD_BUTTONS.end() && !typing())
			press(pad->second);
		if(accelerometer && it.text == "space")
			onAcceleration(3 * (shakeSide = -shakeSide), 0, 0);
		return onKeyPressed(it.text);
	case Kind::keyUp:
		if(pad != PAD_BUTTONS.end())
			held.erase(pad->second);
		return onKeyReleased(it.text);
	case Kind::padDown: return press(it.text);
	case Kind::padUp: held.erase(it.text); return;
	case Kind::text: return onText(it.text);
	case Kind::composing: return onComposing(it.text);
	case Kind::shaken:
		if(accelerometer)
			onAcceleration(it.at.x, it.at.y, it.z);
		return;
	}
}
