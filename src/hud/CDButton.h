#pragma once
#include "engine/Gauge.h"
#include "hud/AttackButton.h"

// The button of a skill. It says nothing while the skill cools down, and then reports a finger that still holds it. The
// hero starts the cool-down by its feedback event. The child with tag 1 is the shade of a cool-down, one with tag 5 is
// hidden meanwhile.
class CDButton : public AttackButton {
public:
	CDButton(Node &node, JsEventIntf &js, EventType::Value event);

	void startCD(double seconds, std::function<void()> over = {}); // 0 ends the one that runs
	void endCD();

protected:
	void setTouch(bool on) override { mTouched = on; }
	bool mayPress() const override { return !mInCD; }
	void passTime() override;

private:
	void showTimer(const Sprite &face);
	void hear(const JsEvent &told);

	Subscription feedback;
	bool mInCD = false;
	double began = 0, length = 0; // on the game clock: a pause stops the cool-down too
	std::shared_ptr<Gauge> mTimer;
	Label *secondsLeft = nullptr; // on the timer
	std::function<void()> mCB;
};
