#pragma once
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "hud/JsEventIntf.h"
#include <set>

// The stick under the left thumb, or the direction keys. It stands where its parent is and tells where it is pushed;
// whoever listens does the walking.
class Joystick : public Node, public JsEventIntf {
public:
	Joystick();

	void updateGamepadState(const std::set<std::string> &pressed); // once a frame
	void tellAnew() { mLastGamepadState.clear(); } // which keys are held, to whoever begins to listen

private:
	bool checkArea(Vec2 point) const;
	bool onTouchBegan(const Touch &touch);
	void onTouchMoved(const Touch &touch);
	void onTouchEnded();
	JsEvent getDirection() const;

	enum { untouched, touching, ending } mTouchState = untouched;
	const float mRadius;
	Vec2 mCurrentPoint; // where the finger is, from the middle
	std::set<std::string> mLastGamepadState;
	Sprite *mJsBg = nullptr, *mJsBar = nullptr;
	float normalScale = 1;
};
