#pragma once
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "hud/JsEventIntf.h"
#include <set>

// Turns a node of a layout into a battle button that reports when it is pressed and released, by finger or gamepad.
class AttackButton {
public:
	// Tags of the node's children. The shade covers the icon while the button is pressed. On a skill button, it does so
	// during the cooldown.
	static constexpr int ICON = 0, SHADE = 1;

	AttackButton(Node &node, JsEventIntf &js, EventType::Value event);
	virtual ~AttackButton();
	AttackButton(const AttackButton &) = delete;
	AttackButton &operator=(const AttackButton &) = delete;

	const std::shared_ptr<Node> node;
	const EventType::Value event;
	void updateGamepadState(const std::set<std::string> &pressed); // called each frame
	void reportHeldInputAgain() { mIsActive = false; } // reports a held button again, for a new listener

	void setCustomSprite(const FramePtr &icon); // replaces the button's icon; ignores null
	void restoreDefaultIcon();
	void setLabelText(const std::string &text, Rgb color = {});
	void setButtonGray(bool on);

protected:
	virtual void setTouch(bool on);
	virtual bool canBePressed() const { return true; }
	virtual void updateCooldown() {} // called each frame before the press is checked
	Sprite *icon() const;
	JsEventIntf &js;
	bool mTouched = false;

private:
	bool isTouchInside(const Touch &touch) const;
	bool onTouchBegan(const Touch &touch);
	void postActiveTime(double time); // reports a press at this time, or the release if it is 0

	TouchListener &touches;
	bool wasJustTouched = false; // set by each touch, so that one that begins and ends within a frame also counts
	bool mIsActive = false; // the last reported state
	bool mNodeVisible = true;
	Label *mLabelText = nullptr;
};
