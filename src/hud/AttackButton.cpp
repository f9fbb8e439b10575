/*
 * Combines finger and gamepad input for one button and posts an event when the result changes.
 * Touch callbacks only set flags; updateGamepadState evaluates them once a frame and
 * postActiveTime sends the change. The tags ICON and SHADE belong to the pair of pictures in use,
 * while a replaced pair of the layout waits under the hidden tags until restoreDefaultIcon.
 */
#include "hud/AttackButton.h"
#include "app/GameMgr.h"
#include "core/GameClock.h"

namespace {
// While another icon is shown, the layout's own icon and shade are hidden and have these tags.
constexpr int HIDDEN_ICON = 10, HIDDEN_SHADE = 11;

const char *findGamepadButton(EventType::Value event)
{
	for(auto &slot : SlotToGamePadButtonIds)
		if(slot.input == event)
			return slot.button;
	return nullptr;
}

void changeTag(Node &button, int oldTag, int newTag, bool visible)
{
	if(Node *child = button.findChild(oldTag)) {
		child->tag = newTag;
		child->setVisible(visible);
	}
}

void removeChild(Node &button, int tag)
{
	if(Node *child = button.findChild(tag))
		child->remove();
}
}

AttackButton::AttackButton(Node &button, JsEventIntf &js, EventType::Value event)
	: node(button.shared_from_this()), event(event), js(js),
	  touches(button.addTouchListener(
		  {.began = [this](const Touch &touch) { return onTouchBegan(touch); },
		   .moved = [this](const Touch &touch) { setTouch(mTouched && isTouchInside(touch)); },
		   .ended = [this](const Touch &) { setTouch(false); },
		   .swallows = false})) // the player can use other buttons and the joystick at the same time
{
	// Scales the position that the node already has, so a second AttackButton for the same node
	// would move it again.
	node->setPosition(node->position() * the<GameMgr>().getTouchScale());
}

AttackButton::~AttackButton()
{
	// The node is shared and can outlive this object, which the listener's callbacks refer to.
	node->removeTouchListener(touches);
}

Sprite *AttackButton::icon() const
{
	return dynamic_cast<Sprite *>(node->findChild(ICON));
}

bool AttackButton::isTouchInside(const Touch &touch) const
{
	// Looked up each time, because setCustomSprite may have exchanged the icon.
	const Node *currentIcon = node->findChild(ICON);
	return mNodeVisible && currentIcon && currentIcon->containsPoint(touch.at);
}

bool AttackButton::onTouchBegan(const Touch &touch)
{
	if(!isTouchInside(touch))
		return false;
	setTouch(true);
	wasJustTouched = true;
	return true;
}

void AttackButton::setTouch(bool on)
{
	if(Node *shade = node->findChild(SHADE))
		shade->setVisible(on);
	mTouched = on;
}

void AttackButton::updateGamepadState(const std::set<std::string> &pressed)
{
	updateCooldown();
	mNodeVisible = node->visibleInTree();

	// A tap within one frame is reported as a press now and as a release in the next call, when
	// both flags are false.
	const bool isTouched = wasJustTouched || mTouched;
	wasJustTouched = false;
	const char *gamepadButton = findGamepadButton(event);
	const bool isGamepadButtonPressed = gamepadButton && pressed.contains(gamepadButton);
	// Hiding the button counts as letting go, even if it is still held.
	const bool isActive = mNodeVisible && (isTouched || isGamepadButtonPressed);
	if(isActive != mIsActive)
		postActiveTime(isActive ? the<GameClock>().timeSinceAppStart() : 0);
}

void AttackButton::postActiveTime(double time)
{
	const bool isPressed = time != 0;
	// A refused press leaves mIsActive false, so a held button tries again each frame until it is
	// allowed. A release is never refused.
	if(isPressed && !canBePressed())
		return;
	mIsActive = isPressed;
	js.post({.type = event, .value = time});
}

void AttackButton::setCustomSprite(const FramePtr &picture)
{
	constexpr Rgb SHADE_COLOR{53, 53, 53};
	if(!picture)
		return;

	// The layout's pictures are hidden only the first time. After that, just the previous custom
	// pair is replaced, so the originals stay available.
	const bool hasCustomIcon = node->findChild(HIDDEN_ICON);
	if(hasCustomIcon) {
		removeChild(*node, ICON);
		removeChild(*node, SHADE);
	} else {
		changeTag(*node, ICON, HIDDEN_ICON, false);
		changeTag(*node, SHADE, HIDDEN_SHADE, false);
	}

	for(int tag : {ICON, SHADE}) {
		const auto sprite = std::make_shared<Sprite>();
		sprite->setFrame(picture);
		sprite->setScale(the<GameMgr>().getTouchScale());
		if(tag == SHADE) {
			sprite->setColor(SHADE_COLOR);
			sprite->setVisible(false);
		}
		node->add(sprite, 0, tag);
	}
}

void AttackButton::restoreDefaultIcon()
{
	if(node->findChild(HIDDEN_ICON)) {
		removeChild(*node, ICON);
		changeTag(*node, HIDDEN_ICON, ICON, true);
	}
	// The shade comes back invisible, since it only shows during a press or cooldown. Icon and
	// shade are checked separately because changeTag skips a missing child.
	if(node->findChild(HIDDEN_SHADE)) {
		removeChild(*node, SHADE);
		changeTag(*node, HIDDEN_SHADE, SHADE, false);
	}
}

void AttackButton::setLabelText(const std::string &text, Rgb color)
{
	constexpr TextStyle STYLE{.size = 26, .outline = 2};
	constexpr Vec2 POSITION{30, -30};
	constexpr double DEPTH = 2;
	// The label is created with the first text that isn't empty. Later, an empty text clears it
	// but keeps the label.
	if(!mLabelText) {
		if(text.empty())
			return;
		const auto label = std::make_shared<Label>("", STYLE);
		label->setPosition(POSITION);
		node->add(label, DEPTH);
		mLabelText = label.get();
	}
	mLabelText->setText(text);
	mLabelText->setColor(color);
}

void AttackButton::setButtonGray(bool on)
{
	if(Sprite *currentIcon = icon())
		currentIcon->setGrey(on);
}
