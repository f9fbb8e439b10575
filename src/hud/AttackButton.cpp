#include "hud/AttackButton.h"
#include "app/GameMgr.h"
#include "core/GameClock.h"
#include <utility>

namespace {
constexpr int ICON = 0, HIGHLIGHT = 1, OWN_ICON = 10, OWN_HIGHLIGHT = 11;
constexpr Rgb PRESSED{53, 53, 53};
constexpr TextStyle LABEL{.size = 26, .outline = 2};
constexpr Vec2 LABEL_PLACE{30, -30};
constexpr double LABEL_DEPTH = 2;

const char *padButton(EventType::Value event)
{
	for(auto &it : SlotToGamePadButtonIds)
		if(it.input == event)
			return it.button;
	return nullptr;
}

void retag(Node &button, int from, int to, bool visible)
{
	if(Node *child = button.findChild(from)) {
		child->tag = to;
		child->setVisible(visible);
	}
}

void drop(Node &button, int tag)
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
	node->setPosition(node->position() * the<GameMgr>().getTouchScale());
}

AttackButton::~AttackButton()
{
	node->removeTouchListener(touches);
}

Sprite *AttackButton::icon() const
{
	return dynamic_cast<Sprite *>(node->findChild(ICON));
}

bool AttackButton::isTouchInside(const Touch &touch) const
{
	const Node *face = node->findChild(ICON);
	return mNodeVisible && face && face->containsPoint(touch.at);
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
	if(Node *highlight = node->findChild(HIGHLIGHT))
		highlight->setVisible(on);
	mTouched = on;
}

void AttackButton::updateGamepadState(const std::set<std::string> &pressed)
{
	updateCooldown();
	mNodeVisible = node->visibleInTree();
	const char *pad = padButton(event);
	const bool touched = std::exchange(wasJustTouched, false) || mTouched;
	const bool wanted = mNodeVisible && (touched || (pad && pressed.contains(pad)));
	if(wanted != mIsActive)
		postActiveTime(wanted ? the<GameClock>().timeSinceAppStart() : 0);
}

void AttackButton::postActiveTime(double time)
{
	if(time && !canBePressed())
		return;
	mIsActive = time;
	js.post({.type = event, .value = time});
}

void AttackButton::setCustomSprite(const FramePtr &picture)
{
	if(!picture)
		return;
	if(node->findChild(OWN_ICON)) {
		drop(*node, ICON);
		drop(*node, HIGHLIGHT);
	} else {
		retag(*node, ICON, OWN_ICON, false);
		retag(*node, HIGHLIGHT, OWN_HIGHLIGHT, false);
	}
	for(int tag : {ICON, HIGHLIGHT}) {
		const auto sprite = std::make_shared<Sprite>();
		sprite->setFrame(picture);
		sprite->setScale(the<GameMgr>().getTouchScale());
		if(tag == HIGHLIGHT) {
			sprite->setColor(PRESSED);
			sprite->setVisible(false);
		}
		node->add(sprite, 0, tag);
	}
}

void AttackButton::restoreDefaultIcon()
{
	for(auto [own, now] : {std::pair(OWN_ICON, ICON), std::pair(OWN_HIGHLIGHT, HIGHLIGHT)})
		if(node->findChild(own)) {
			drop(*node, now);
			retag(*node, own, now, now == ICON);
		}
}

void AttackButton::setLabelText(const std::string &text, Rgb color)
{
	if(!mLabelText) {
		if(text.empty())
			return;
		const auto label = std::make_shared<Label>("", LABEL);
		label->setPosition(LABEL_PLACE);
		node->add(label, LABEL_DEPTH);
		mLabelText = label.get();
	}
	mLabelText->setText(text);
	mLabelText->setColor(color);
}

void AttackButton::setButtonGray(bool on)
{
	if(Sprite *face = icon())
		face->setGrey(on);
}
