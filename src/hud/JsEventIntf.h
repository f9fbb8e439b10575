#pragma once
#include "core/Enums.h"
#include "core/Event.h"

class Obj;

// What stick and buttons tell the hero, and what he tells them.
struct JsEvent {
	EventType::Value type;
	double value = 0; // when a button was pressed, 0 when it was let go; the seconds of a cool-down
	Vec2 stick, keys; // of eJoystick: the way back from where it is pushed
	Obj *obj = nullptr; // of eRoleForceUpdate: who
	std::function<void()> over; // called when the cool-down ends
};

// Where controls and the one whom they steer meet. Neither knows the other.
class JsEventIntf {
public:
	using Listener = std::function<void(const JsEvent &)>;
	[[nodiscard]] Subscription addListener(Listener call) { return mPoster.connect(std::move(call)); }
	void post(const JsEvent &event) { mPoster(event); }

private:
	Poster<const JsEvent &> mPoster;
};
