#pragma once
#include "engine/Node.h"
#include "engine/Timers.h"
#include <array>
#include <string>

class Label;
class Sprite;

// One reel of a slot machine: the digits 0 to 9 in one column without an end, as two copies of a picture that take
// turns. The digit in its middle is the one that counts.
class SlotStrip : public Node {
public:
	static std::shared_ptr<SlotStrip> create(const std::string &image, Size window, double maxSpeed = 25,
											 std::function<void()> settled = {}); // null without a picture
	SlotStrip(const std::string &image, Size window, double maxSpeed, std::function<void()> settled);

	void setNumber(int digit); // at once
	void rollResult(int digit); // spins up, slows down and settles there
	void stopRoll(); // on 0, and tells nobody

private:
	float digitHeight() const { return stripLength / 10; }
	float topOf(int digit) const { return (digit + 0.5f) * digitHeight(); } // of the copy that shows it in the middle
	void spin();
	void settle(double dt);
	float wayTo(int digit) const;
	void move(float up);

	const Size clippingSize;
	const double maxSpeed;
	const std::function<void()> callBackFunc;
	std::array<Sprite *, 2> strips;
	float stripLength;
	int mNum = 0;
	Timer spinning;
	double speed = 0, faster = 0; // how far it goes in one move, and what it gains in one
	float left = 0, way = 0; // of the last second
};

// A slot machine of three digits, for an amount that was won.
//
//	slot.registerCallBackFunc([this] { showWon(); });
//	slot.rollResult(0, 4, 2);
class Slot : public Node {
public:
	Slot();
	~Slot() override;

	void setNumber(int number); // at once; of a longer one the first three digits
	void rollResult(int hundreds, int tens, int units); // nothing while any slot machine rolls
	void stopRoll(); // all on 0; the callback isn't called
	void registerCallBackFunc(std::function<void()> call) { callBackFunc = std::move(call); } // when a roll has ended
	static bool isRolling(); // one does; without a callback until it is stopped

	Label *rewardNum = nullptr, *remainNum = nullptr; // for who owns it: what was won, and how often one may still play

private:
	void rolled();

	std::function<void()> callBackFunc;
	std::array<std::shared_ptr<SlotStrip>, 3> strips; // the hundreds first
};
std::array<int, 3> slotDigits(int number);
