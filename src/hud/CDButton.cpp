/*
 * Runs a skill button's cooldown and grays the button when the hero lacks force. Events from the
 * joystick interface start the cooldown, updateCooldown advances the gauge by the game clock, and
 * endCD restores the button and runs the callback. Presses are blocked by mInCD alone, so the
 * cooldown also works without an icon or gauge.
 */
#include "hud/CDButton.h"
#include "config/tables/SkillCfg.h"
#include "core/GameClock.h"
#include "scene/Game.h"
#include "scene/actors/Role.h"
#include <utility>

namespace {
void setChildVisible(Node &button, int tag, bool visible)
{
	if(Node *child = button.findChild(tag))
		child->setVisible(visible);
}

// Whether the hero has enough force for the first move of the skill in this slot. Empty if the slot has no skill.
std::optional<bool> hasEnoughForce(const Role &hero, int slot)
{
	const auto skill = hero.getSkillInfoFromSlot(slot);
	if(!skill)
		return {};
	const auto *firstMove = the<SkillCfg>().getSkillMoveLevel(skill->id, skill->level, 1);
	// A skill without data for its first move counts as unaffordable.
	return firstMove && hero.attr.force >= firstMove->consumeMP;
}
}

CDButton::CDButton(Node &node, JsEventIntf &js, EventType::Value event) : AttackButton(node, js, event)
{
	feedback = js.addListener([this](const JsEvent &event) { onJsEvent(event); });
}

void CDButton::onJsEvent(const JsEvent &jsEvent)
{
	// The feedback type is a base plus the button's own event, so each button reacts only to its
	// own feedback.
	if(jsEvent.type == EventType::eAtkFeedbackBase + event)
		return startCD(jsEvent.value, jsEvent.onOver);

	const auto *hero = dynamic_cast<const Role *>(jsEvent.obj);
	if(jsEvent.type != EventType::eRoleForceUpdate || !hero || hero->getType() != ObjType::eMainRole)
		return;
	// The button's event is also its slot number. An empty slot gives no answer, and the button
	// keeps its look.
	if(const auto isUsable = hasEnoughForce(*hero, event))
		setButtonGray(!*isUsable);
}

void CDButton::startCD(double seconds, std::function<void()> onOver)
{
	// A cooldown that is running can't be restarted or extended, but a duration of 0 gets through
	// and ends it.
	if(seconds > 0 && mInCD)
		return;
	mInCD = true;
	mCB = std::move(onOver);
	if(seconds <= 0)
		return endCD();

	cooldownSeconds = seconds;
	startTime = the<GameClock>().timeSinceAppStart();
	setChildVisible(*node, READY_GLOW, false);
	setChildVisible(*node, SHADE, true);
	if(const Sprite *currentIcon = icon())
		createCooldownGauge(*currentIcon);
}

// Reveals the icon clockwise during the cooldown.
void CDButton::createCooldownGauge(const Sprite &shownIcon)
{
	constexpr double DEPTH = 1;
	constexpr TextStyle STYLE{.size = 30, .outline = 3};
	constexpr Rgb TEXT_COLOR{0xFF, 0xF3, 0xD2};
	mTimer = std::make_shared<Gauge>("", Gauge::FillDirection::clockwise);
	mTimer->setFrame(shownIcon.frame());
	mTimer->setScale(shownIcon.scaleX());
	node->add(mTimer, DEPTH);

	secondsLeft = &mTimer->addNew<Label>("", STYLE);
	secondsLeft->setPosition(mTimer->bounds().middle());
	secondsLeft->setColor(TEXT_COLOR);
}

void CDButton::updateCooldown()
{
	if(!mInCD)
		return;
	const double elapsed = the<GameClock>().timeSinceAppStart() - startTime;
	if(mTimer) {
		// Show the shade again in each frame: if the icon is replaced during the cooldown, the new icon's shade is
		// hidden at first.
		setChildVisible(*node, SHADE, true);
		mTimer->setPercent(100 * elapsed / cooldownSeconds);
		// Rounded up, so the last part of a second still shows 1. After 2.5 of 8 seconds, the
		// gauge is at 31.25 percent and the label shows 6.
		secondsLeft->setText(std::to_string(int(std::ceil(cooldownSeconds - elapsed))));
	}
	if(elapsed >= cooldownSeconds)
		endCD();
}

void CDButton::endCD()
{
	if(mInCD) {
		if(mTimer) {
			mTimer->remove();
			mTimer = nullptr;
		}
		setChildVisible(*node, SHADE, false);
	}
	// The callback is taken out of the member and called last, when mInCD is already false. So it
	// can start a new cooldown, whose callback isn't lost.
	const auto onOver = std::exchange(mCB, nullptr);
	setChildVisible(*node, READY_GLOW, true);
	mInCD = false;
	if(onOver)
		onOver();
}
