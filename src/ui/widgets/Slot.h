#pragma once
#include "engine/Node.h"
#include "engine/Timers.h"
#include <array>
#include <string>

class Label;
class Sprite;

// One reel of a slot machine, with the digits 0 to 9. It looks endless because two copies of the same picture follow
// each other. The digit in the middle is the result.
class SlotStrip : public Node {
public:
	static std::shared_ptr<SlotStrip> create(const std::string &image, Size window, double maxSpeed = 25,
											 std::function<void()> onSettled = {}); // null if `image` is empty
	SlotStrip(const std::string &image, Size window, double maxSpeed, std::function<void()> onSettled);

	void setNumber(int digit); // without an animation
	void rollResult(int digit); // spins up, slows down and stops at this digit
	void stopRoll(); // shows 0 at once, without calling `onSettled`

private:
	float digitHeight() const { return stripLength / 10; }
	// Where a copy must be to show the digit in the middle.
	float stripPositionFor(int digit) const { return (digit + 0.5f) * digitHeight(); }
	void onSpinStep();
	void startSettling();
	void onSettleStep(double dt);
	float distanceTo(int digit) const;
	void moveStrips(float distance);

	const Size clippingSize;
	const double maxSpeed;
	const std::function<void()> callBackFunc;
	std::array<Sprite *, 2> strips;
	float stripLength;
	int mNum = 0;
	Timer spinning;
	double speed = 0, acceleration = 0; // distance per step, and its change per step
	float settleSecondsLeft = 0, settleDistance = 0; // while it settles: the remaining seconds, and the whole distance
};

// A slot machine of three digits, for an amount that was won.
//
//	slot.registerCallBackFunc([this] { showWon(); });
//	slot.rollResult(0, 4, 2);
class Slot : public Node {
public:
	Slot();
	~Slot() override;

	void setNumber(int number); // without an animation; shows only the first three digits of longer numbers
	void rollResult(int hundreds, int tens, int units); // ignored while any slot machine is rolling
	void stopRoll(); // sets all digits to 0, without calling the callback
	// The callback is called after each roll.
	void registerCallBackFunc(std::function<void()> callback) { callBackFunc = std::move(callback); }
	// Whether any slot machine is rolling. A machine without a callback counts as rolling until `stopRoll` is called.
	static bool isRolling();

	Label *rewardNum = nullptr, *remainNum = nullptr; // set by the owner: the amount won, and the remaining rolls

private:
	void onRollEnded();

	std::function<void()> callBackFunc;
	std::array<std::shared_ptr<SlotStrip>, 3> strips; // the hundreds first
};
std::array<int, 3> splitIntoThreeDigits(int number);
