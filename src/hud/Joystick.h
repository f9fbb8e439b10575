#pragma once
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "hud/JsEventIntf.h"
#include <set>

// The joystick on the screen, which also handles the direction keys. It only posts the direction; its listener moves
// the hero.
class Joystick : public Node, public JsEventIntf {
public:
	Joystick();

	void updateGamepadState(const std::set<std::string> &pressed); // called each frame
	void reportHeldInputAgain() { mLastGamepadState.clear(); } // reports the held keys again, for a new listener

private:
	bool checkArea(Vec2 point) const;
	bool onTouchBegan(const Touch &touch);
	void onTouchMoved(const Touch &touch);
	void onTouchEnded();
	JsEvent getDirection() const;

	enum { untouched, touching, ending } mTouchState = untouched;
	const float mRadius;
	Vec2 mCurrentPoint; // the finger's position relative to the middle
	std::set<std::string> mLastGamepadState;
	Sprite *mJsBg = nullptr, *mJsBar = nullptr;
	float normalScale = 1;
};
