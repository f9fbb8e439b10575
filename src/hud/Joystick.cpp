#include "hud/Joystick.h"
#include "app/GameMgr.h"

namespace {
constexpr float RADIUS = 90, REACH = 60, DEAD_ZONE = 5;
constexpr float RING = 0.8f, RING_AT_REST = 0.7f;
constexpr int RING_OPACITY = 100;
constexpr const char *KEYS[] = {"up", "down", "left", "right"};
}

Joystick::Joystick()
	: mRadius(RADIUS * the<GameMgr>().getTouchScale()), normalScale(RING * the<GameMgr>().getTouchScale())
{
	the<Frames>().addSheet("ui/MainUI");
	mJsBg = &addNew<Sprite>("mainUI_qukongyuanquan.png");
	mJsBg->setScale(normalScale * RING_AT_REST);
	mJsBg->setOpacity(RING_OPACITY);
	mJsBar = &addNew<Sprite>("mainUI_qukonganniu.png");
	mJsBar->setScale(the<GameMgr>().getTouchScale());
	addTouchListener({.began = [this](const Touch &touch) { return onTouchBegan(touch); },
					  .moved = [this](const Touch &touch) { onTouchMoved(touch); },
					  .ended = [this](const Touch &) { onTouchEnded(); }});
}

bool Joystick::checkArea(Vec2 point) const
{
	const float reach = mRadius + REACH;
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
	mCurrentPoint = length > mRadius ? point * (mRadius / length) : point;
}

void Joystick::onTouchEnded()
{
	mTouchState = ending;
	mJsBg->setScale(normalScale * RING_AT_REST);
	mCurrentPoint = {};
}

void Joystick::updateGamepadState(const std::set<std::string> &pressed)
{
	bool changed = false;
	if(mTouchState != untouched)
		mJsBar->setPosition((mJsBar->position() + mCurrentPoint) * 0.5f);
	if(mTouchState == touching)
		changed = mCurrentPoint.length() > DEAD_ZONE;
	if(mTouchState == ending) {
		mJsBar->setPosition({});
		mTouchState = untouched;
		changed = true;
	}
	for(const char *key : KEYS)
		changed = changed || pressed.contains(key) != mLastGamepadState.contains(key);
	if(!changed)
		return;
	mLastGamepadState = pressed;
	post(getDirection());
}

JsEvent Joystick::getDirection() const
{
	const auto key = [&](const char *name) { return float(mLastGamepadState.contains(name)); };
	return {.type = EventType::eJoystick,
			.stick = -mCurrentPoint,
			.keys = {key("left") - key("right"), key("down") - key("up")}};
}
