#pragma once
#include "engine/Gauge.h"
#include "hud/AttackButton.h"

// A skill button. During the cooldown it reports no press; a finger that still holds it afterwards counts as a press.
// The hero starts the cooldown by posting the button's feedback event.
class CDButton : public AttackButton {
public:
	static constexpr int READY_GLOW = 5; // tag of an optional child that is hidden during the cooldown

	CDButton(Node &node, JsEventIntf &js, EventType::Value event);

	void startCD(double seconds, std::function<void()> onOver = {}); // 0 ends the current cooldown
	void endCD();

protected:
	void setTouch(bool on) override { mTouched = on; }
	bool canBePressed() const override { return !mInCD; }
	void updateCooldown() override;

private:
	void createCooldownGauge(const Sprite &shownIcon);
	void onJsEvent(const JsEvent &jsEvent);

	Subscription feedback;
	bool mInCD = false;
	double startTime = 0, cooldownSeconds = 0; // in game time, so that a pause also stops the cooldown
	std::shared_ptr<Gauge> mTimer;
	Label *secondsLeft = nullptr; // shown on the timer
	std::function<void()> mCB;
};
