#include "ui/widgets/Slot.h"
#include "core/Log.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

namespace {
constexpr double MIN_SPEED = 20; // distance per step when the reel starts to roll, and when it begins to settle
constexpr double SPEED_UP = 0.2, SLOW_DOWN = -0.1; // change of the speed per step
constexpr double STEP_SECONDS = 0.01; // minimum time between two steps, however high the frame rate is
constexpr double SETTLE_SECONDS = 1; // the time that the reel takes to reach its result
constexpr float MIN_SETTLE_DISTANCE = 0.8f; // in lengths of the strip

// Only one slot machine rolls at a time.
struct RollingSlot {
	const Slot *slot = nullptr; // null if none is rolling
};
}

std::shared_ptr<SlotStrip> SlotStrip::create(const std::string &image, Size window, double maxSpeed,
											 std::function<void()> onSettled)
{
	if(!image.empty())
		return std::make_shared<SlotStrip>(image, window, maxSpeed, std::move(onSettled));
	cclog("a slot's strip has no picture");
	return nullptr;
}

SlotStrip::SlotStrip(const std::string &image, Size window, double maxSpeed, std::function<void()> onSettled)
	: clippingSize(window), maxSpeed(maxSpeed), callBackFunc(std::move(onSettled))
{
	for(auto &strip : strips) {
		strip = &addNew<Sprite>(image);
		strip->setAnchor({0.5f, 1});
	}
	stripLength = std::max(1.0f, strips[0]->size().height);
	setNumber(0);
}

void SlotStrip::setNumber(int digit)
{
	const float position = stripPositionFor(digit);
	strips[0]->setY(position);

	// The other copy fills the rest of the window: below the last two digits, above all others.
	const bool isNearEnd = digit > 7;
	strips[1]->setY(isNearEnd ? position - stripLength : position + stripLength);
}

void SlotStrip::rollResult(int digit)
{
	mNum = digit;
	speed = MIN_SPEED;
	acceleration = SPEED_UP;
	spinning = the<Timers>().every(STEP_SECONDS, [this](double) { onSpinStep(); });
}

void SlotStrip::stopRoll()
{
	spinning.stop();
	stopEveryFrameCallback();
	setNumber(0);
}

void SlotStrip::onSpinStep()
{
	if(speed > maxSpeed) {
		acceleration = SLOW_DOWN;
	} else if(speed < MIN_SPEED) {
		startSettling();
		return;
	}
	speed += acceleration;
	moveStrips(speed);
}

void SlotStrip::startSettling()
{
	spinning.stop();
	settleSecondsLeft = SETTLE_SECONDS;
	settleDistance = distanceTo(mNum);
	everyFrame([this](double dt) { onSettleStep(dt); });
}

void SlotStrip::onSettleStep(double dt)
{
	const float seconds = std::min<float>(dt, settleSecondsLeft);
	settleSecondsLeft -= seconds;
	moveStrips(settleDistance * seconds / SETTLE_SECONDS);
	if(settleSecondsLeft > 0)
		return;

	stopEveryFrameCallback();
	setNumber(mNum);
	if(callBackFunc)
		callBackFunc();
}

// The strips only move upwards, so this is the distance of a copy that is still below its place for the digit.
float SlotStrip::distanceTo(int digit) const
{
	const float firstDistance = stripPositionFor(digit) - strips[0]->position().y;
	const float secondDistance = stripPositionFor(digit) - strips[1]->position().y;
	const float distance = firstDistance > 0 ? firstDistance : secondDistance;

	const bool isTooShort = distance < MIN_SETTLE_DISTANCE * stripLength;
	return isTooShort ? distance + stripLength : distance;
}

void SlotStrip::moveStrips(float distance)
{
	for(Sprite *strip : strips)
		strip->setY(strip->position().y + distance);

	// A copy that has left the window at the top is moved below the other one.
	const float maxPosition = clippingSize.height / 2 + stripLength;
	for(size_t i = 0; i < strips.size(); i++) {
		const Sprite &otherStrip = *strips[1 - i];
		if(strips[i]->position().y > maxPosition)
			strips[i]->setY(otherStrip.position().y - stripLength);
	}
}

Slot::Slot()
{
	constexpr const char *STRIP = "ui/jingcaihuodong_shuzi.png", *WINDOW = "jingcaihuodong_dingban.png";
	constexpr double MAX_SPEEDS[] = {35, 30, 25}; // from left to right; a faster reel stops later
	constexpr Vec2 REWARD_POSITION{-4, -75}, REMAINING_ROLLS_POSITION{158, -75};

	the<Frames>().addSheet("ui/jingcaihuodong");
	addNew<Sprite>("jingcaihuodong_diban.png");

	const auto stencil = std::make_shared<Sprite>(WINDOW);
	const Size window = stencil->size();
	auto &clip = addNew<Clip>(stencil);
	for(size_t i = 0; i < strips.size(); i++) {
		std::function<void()> onSettled;
		if(i == 0) // the reel that stops last
			onSettled = [this] { onRollEnded(); };
		strips[i] = SlotStrip::create(STRIP, window, MAX_SPEEDS[i], onSettled);
		strips[i]->setX((int(i) - 1) * window.width / 3);
		clip.add(strips[i]);
	}

	addNew<Sprite>("jingcaihuodong_kuang.png");
	const auto addNumber = [this](Vec2 position) {
		auto &label = addNew<Label>("0", TextStyle{.size = 24});
		label.setAnchor({1, 0.5f});
		label.setPosition(position);
		return &label;
	};
	rewardNum = addNumber(REWARD_POSITION);
	remainNum = addNumber(REMAINING_ROLLS_POSITION);
}

Slot::~Slot()
{
	if(the<RollingSlot>().slot == this)
		the<RollingSlot>().slot = nullptr;
}

bool Slot::isRolling()
{
	return the<RollingSlot>().slot;
}

void Slot::setNumber(int number)
{
	const auto digits = splitIntoThreeDigits(number);
	for(size_t i = 0; i < strips.size(); i++)
		strips[i]->setNumber(digits[i]);
}

void Slot::rollResult(int hundreds, int tens, int units)
{
	if(isRolling())
		return;
	the<RollingSlot>().slot = this;
	strips[2]->rollResult(units);
	strips[1]->rollResult(tens);
	strips[0]->rollResult(hundreds);
}

void Slot::stopRoll()
{
	for(auto &strip : strips)
		strip->stopRoll();
	the<RollingSlot>().slot = nullptr;
}

void Slot::onRollEnded()
{
	if(!callBackFunc)
		return; // then it counts as rolling until `stopRoll` is called
	callBackFunc();
	the<RollingSlot>().slot = nullptr;
}

std::array<int, 3> splitIntoThreeDigits(int number)
{
	const std::string text = fillPlaceholders("%03d", {std::max(0, number)});
	return {text[0] - '0', text[1] - '0', text[2] - '0'};
}
