#pragma once
#include "core/Enums.h"
#include "core/Event.h"

class Obj;

// An event from the joystick or a button to the hero, or from the hero to a button.
struct JsEvent {
	EventType::Value type;
	double value = 0; // for buttons the time of the press, 0 when released; for cooldowns the seconds
	Vec2 stick, keys; // for eJoystick: the opposite of the direction in which the stick or the keys point
	Obj *obj = nullptr; // for eRoleForceUpdate: the fighter whose force has changed
	std::function<void()> onOver; // called when the cooldown ends
};

// Connects the controls with the hero, so that neither depends on the other.
class JsEventIntf {
public:
	using Listener = std::function<void(const JsEvent &)>;
	[[nodiscard]] Subscription addListener(Listener callback) { return mPoster.connect(std::move(callback)); }
	void post(const JsEvent &event) { mPoster(event); }

private:
	Poster<const JsEvent &> mPoster;
};
