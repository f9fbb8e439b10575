#pragma once
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "hud/JsEventIntf.h"
#include <set>

// Makes a node of a layout a button of the battle: it tells when it is pressed and let go, by finger or gamepad. Its
// children are, by tag: 0 the icon, 1 what lies over it while it is pressed.
class AttackButton {
public:
	AttackButton(Node &node, JsEventIntf &js, EventType::Value event);
	virtual ~AttackButton();
	AttackButton(const AttackButton &) = delete;
	AttackButton &operator=(const AttackButton &) = delete;

	const std::shared_ptr<Node> node;
	const EventType::Value event;
	void updateGamepadState(const std::set<std::string> &pressed); // once a frame
	void tellAnew() { mIsActive = false; } // that it is held, to whoever begins to listen

	void setCustomSprite(const FramePtr &icon); // in place of its own; none changes nothing
	void restoreDefaultIcon();
	void setLabelText(const std::string &text, Rgb color = {});
	void setButtonGray(bool on);

protected:
	virtual void setTouch(bool on);
	virtual bool mayPress() const { return true; }
	virtual void passTime() {} // once a frame, before it is asked whether it is pressed
	Sprite *icon() const;
	JsEventIntf &js;
	bool mTouched = false;

private:
	bool isTouchInside(const Touch &touch) const;
	bool onTouchBegan(const Touch &touch);
	void postActiveTime(double time);

	TouchListener &touches;
	bool justTouched = false; // a touch counts also when it is over within a frame
	bool mIsActive = false; // as it was told last
	bool mNodeVisible = true;
	Label *mLabelText = nullptr;
};
