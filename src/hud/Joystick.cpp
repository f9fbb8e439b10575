/*
 * Turns touches and held direction keys into direction events. The touch callbacks only store a
 * state and the finger's point; updateGamepadState then moves the knob and posts an event if there
 * is something to report. Stick and keys travel in the same event, in separate fields.
 */
#include "hud/Joystick.h"
#include "app/GameMgr.h"

namespace {
constexpr float RADIUS = 90;
constexpr float RING_SCALE = 0.8f, SHRINKING_AT_REST = 0.7f;
}

Joystick::Joystick()
	: mRadius(RADIUS * the<GameMgr>().getTouchScale()), normalScale(RING_SCALE * the<GameMgr>().getTouchScale())
{
	constexpr int RING_OPACITY = 100;
	the<Frames>().addSheet("ui/MainUI");
	mJsBg = &addNew<Sprite>("mainUI_qukongyuanquan.png");
	mJsBg->setScale(normalScale * SHRINKING_AT_REST);
	mJsBg->setOpacity(RING_OPACITY);
	mJsBar = &addNew<Sprite>("mainUI_qukonganniu.png");
	mJsBar->setScale(the<GameMgr>().getTouchScale());

	addTouchListener({.began = [this](const Touch &touch) { return onTouchBegan(touch); },
					  .moved = [this](const Touch &touch) { onTouchMoved(touch); },
					  .ended = [this](const Touch &) { onTouchEnded(); }});
}

bool Joystick::checkArea(Vec2 point) const
{
	constexpr float MARGIN = 60; // a touch may also begin beside the joystick
	const float reach = mRadius + MARGIN;
	return visibleInTree() && std::abs(point.x) <= reach && std::abs(point.y) <= reach;
}

bool Joystick::onTouchBegan(const Touch &touch)
{
	if(!checkArea(worldToLocal(touch.at)))
		return false;
	mTouchState = touching;
	mJsBg->setScale(normalScale);
	onTouchMoved(touch);
	return true;
}

void Joystick::onTouchMoved(const Touch &touch)
{
	const Vec2 point = worldToLocal(touch.at);
	const float length = point.length();
	// Beyond the radius the point keeps its direction but is pulled back to the edge: with a
	// radius of 90, (120, 160) has length 200 and becomes (54, 72).
	mCurrentPoint = length > mRadius ? point * (mRadius / length) : point;
}

void Joystick::onTouchEnded()
{
	mTouchState = ending;
	mJsBg->setScale(normalScale * SHRINKING_AT_REST);
	mCurrentPoint = {};
}

void Joystick::updateGamepadState(const std::set<std::string> &pressed)
{
	constexpr float DEAD_ZONE = 5;
	bool mustReport = false;
	// Halves the remaining distance on each call, so the knob glides: towards 80 it passes 40, 60
	// and 70.
	if(mTouchState != untouched)
		mJsBar->setPosition((mJsBar->position() + mCurrentPoint) * 0.5f);
	if(mTouchState == touching)
		mustReport = mCurrentPoint.length() > DEAD_ZONE;
	// A release is reported once, with mCurrentPoint already zero, so the listener learns that the
	// stick is back in the middle.
	if(mTouchState == ending) {
		mJsBar->setPosition({});
		mTouchState = untouched;
		mustReport = true;
	}

	for(const char *key : {"up", "down", "left", "right"})
		if(pressed.contains(key) != mLastGamepadState.contains(key))
			mustReport = true;
	if(!mustReport)
		return;
	// Has to be stored before getDirection, which reads the keys from here.
	mLastGamepadState = pressed;
	post(getDirection());
}

JsEvent Joystick::getDirection() const
{
	const auto isPressed = [&](const char *key) -> float { return mLastGamepadState.contains(key) ? 1 : 0; };
	return {.type = EventType::eJoystick,
			.stick = -mCurrentPoint,
			.keys = {isPressed("left") - isPressed("right"), isPressed("down") - isPressed("up")}};
}
