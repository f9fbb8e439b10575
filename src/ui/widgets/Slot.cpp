#include "ui/widgets/Slot.h"
#include "core/Log.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

namespace {
constexpr double SLOWEST = 20; // distance per step when the reel starts to roll, and when it begins to settle
constexpr double FASTER = 0.2, SLOWER = -0.1;
constexpr double EACH = 0.01; // minimum time between two steps in seconds, however high the frame rate is
constexpr double SETTLES = 1; // seconds in which the reel slows down to its result
constexpr float LEAST_WAY = 0.8f; // minimum distance while the reel settles, in lengths of the strip

struct RollingSlot {
	const Slot *slot = nullptr;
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
	const float top = stripPositionFor(digit);
	strips[0]->setY(top);
	strips[1]->setY(top + (digit > 7 ? -stripLength : stripLength)); // the other copy fills the rest of the window
}

void SlotStrip::rollResult(int digit)
{
	mNum = digit;
	speed = SLOWEST;
	acceleration = FASTER;
	spinning = the<Timers>().every(EACH, [this](double) { onSpinStep(); });
}

void SlotStrip::stopRoll()
{
	spinning.stop();
	stopEveryFrameCallback();
	setNumber(0);
}

void SlotStrip::onSpinStep()
{
	if(speed > maxSpeed)
		acceleration = SLOWER;
	else if(speed < SLOWEST) {
		spinning.stop();
		settleSecondsLeft = SETTLES;
		settleDistance = distanceTo(mNum);
		return everyFrame([this](double dt) { onSettleStep(dt); });
	}
	speed += acceleration;
	moveStrips(speed);
}

void SlotStrip::onSettleStep(double dt)
{
	const float step = std::min<float>(dt, settleSecondsLeft);
	settleSecondsLeft -= step;
	moveStrips(settleDistance * step / SETTLES);
	if(settleSecondsLeft > 0)
		return;
	stopEveryFrameCallback();
	setNumber(mNum);
	if(callBackFunc)
		callBackFunc();
}

float SlotStrip::distanceTo(int digit) const
{
	const float first = stripPositionFor(digit) - strips[0]->position().y,
				second = stripPositionFor(digit) - strips[1]->position().y;
	const float found = first > 0 ? first : second;
	return found < LEAST_WAY * stripLength ? found + stripLength : found;
}

// A copy that has left the window at the top is moved below the other one.
void SlotStrip::moveStrips(float distance)
{
	for(Sprite *strip : strips)
		strip->setY(strip->position().y + distance);
	for(size_t i = 0; i < strips.size(); i++)
		if(strips[i]->position().y > clippingSize.height / 2 + stripLength)
			strips[i]->setY(strips[1 - i]->position().y - stripLength);
}

Slot::Slot()
{
	constexpr const char *STRIP = "ui/jingcaihuodong_shuzi.png", *WINDOW = "jingcaihuodong_dingban.png";
	constexpr double SPEEDS[] = {35, 30, 25}; // from left to right; a faster reel stops later
	constexpr Vec2 WON{-4, -75}, REMAINS{158, -75};
	the<Frames>().addSheet("ui/jingcaihuodong");
	addNew<Sprite>("jingcaihuodong_diban.png");
	const auto stencil = std::make_shared<Sprite>(WINDOW);
	const Size window = stencil->size();
	auto &clip = addNew<Clip>(stencil);
	for(size_t i = 0; i < strips.size(); i++) {
		strips[i] = SlotStrip::create(
			STRIP, window, SPEEDS[i], i ? std::function<void()>() : [this] { onRollEnded(); });
		strips[i]->setX((int(i) - 1) * window.width / 3);
		clip.add(strips[i]);
	}
	addNew<Sprite>("jingcaihuodong_kuang.png");
	const auto count = [this](Vec2 at) {
		auto &label = addNew<Label>("0", TextStyle{.size = 24});
		label.setAnchor({1, 0.5f});
		label.setPosition(at);
		return &label;
	};
	rewardNum = count(WON);
	remainNum = count(REMAINS);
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
		return;
	callBackFunc();
	the<RollingSlot>().slot = nullptr;
}

std::array<int, 3> splitIntoThreeDigits(int number)
{
	const std::string text = fillPlaceholders("%03d", {std::max(0, number)});
	return {text[0] - '0', text[1] - '0', text[2] - '0'};
}
