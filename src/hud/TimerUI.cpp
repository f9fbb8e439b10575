/*
 * Adds up the time passed to updateView() while the timer runs, and reports whole seconds through
 * updateCB and the end through timeoutCB. The type decides in the constructor which labels or
 * sprites exist. Types without any stay hidden, but their callbacks work the same way.
 * updateDisplay() depends on this: it uses mTimerLabel without a check for the types that create
 * it.
 */
#include "hud/TimerUI.h"
#include "core/MultiLang.h"
#include "engine/Signal.h"
#include "ui/widgets/Palette.h"
#include <utility>

namespace {
constexpr const char *LARGE_DIGIT = "common_zhandouli%d.png";

Label &addTimerLabel(Node &parent, const std::string &text, float size)
{
	auto &label = parent.addNew<Label>(text, TextStyle{.size = size, .outline = 2});
	label.setColor(colorOnDarkBackground(Color::WHITE));
	return label;
}
}

TimerUI::TimerUI(double seconds, TimerType::Value type, bool countsUp)
	: mType(type), mTimeOut(seconds), mIsCountUp(countsUp)
{
	setVisible(false);
	if(type == TimerType::eAreaPassTime)
		createAreaTimeLimitDisplay();
	if(type == TimerType::eChangeBody)
		mTimerLabel = &addTimerLabel(*this, "", 20);
	if(type == TimerType::eAssistDuration)
		createAssistDurationDisplay();
	// Shows the initial value, since updateView() only refreshes the display once a second has
	// passed.
	updateDisplay();
}

// The images for "survive" and "seconds" with two digits between them, centred.
void TimerUI::createAreaTimeLimitDisplay()
{
	constexpr float DIGIT_SCALE = 1.5f;
	the<Frames>().addSheet("ui/zhandojiemian");
	the<Frames>().addSheet("ui/common_num");
	tens = &addNew<Sprite>(fillPlaceholders(LARGE_DIGIT, {0}));
	ones = &addNew<Sprite>(fillPlaceholders(LARGE_DIGIT, {0}));
	auto &survive = addNew<Sprite>("zhandojiemian_cunhuo.png");
	auto &seconds = addNew<Sprite>("zhandojiemian_miao.png");

	// The positions are those of the middles. If a scaled digit is 30 wide, the digits are at -15
	// and 15 and cover -30 to 30, and the words begin right outside.
	const float digitWidth = tens->size().width * DIGIT_SCALE;
	tens->setScale(DIGIT_SCALE);
	ones->setScale(DIGIT_SCALE);
	tens->setX(-digitWidth / 2);
	ones->setX(digitWidth / 2);
	survive.setX(-digitWidth - survive.size().width / 2);
	seconds.setX(digitWidth + seconds.size().width / 2);
}

void TimerUI::createAssistDurationDisplay()
{
	// This text ends at the middle and the number starts 6 to the right of it, so the words stay
	// in place when the number gets shorter.
	addTimerLabel(*this, text("battle.assist_duration"), 30).setAnchor({1, 0.5f});
	mTimerLabel = &addTimerLabel(*this, "", 30);
	mTimerLabel->setAnchor({0, 0.5f});
	mTimerLabel->setX(6);
}

void TimerUI::start()
{
	if(mTimeElapsed >= mTimeOut)
		return;
	mStarted = true;
	// A timer without a display still runs, but its node stays hidden.
	const bool hasDisplay = mTimerLabel || tens;
	setVisible(hasDisplay);
}

void TimerUI::pause()
{
	// The elapsed time is kept, so start() continues from here.
	mStarted = false;
	setVisible(false);
}

void TimerUI::updateView(double dt)
{
	if(mStarted) {
		mTimeElapsed += dt;
		const int second = static_cast<int>(mTimeElapsed);
		// A long frame can skip seconds: from 0.9 to 2.4 the second changes from 0 to 2, with a
		// single call of updateCB.
		if(second != mLastSecond) {
			mLastSecond = second;
			updateDisplay();
			callIfSet(updateCB);
		}
	}
	// Also checked while the timer isn't running. A timer of 0 seconds, which start() refuses to
	// start, therefore times out in its first update.
	if(mTimeElapsed < mTimeOut)
		return;
	mStarted = false;
	// Later updates reach this line again, so the callback is taken out first and runs once. It
	// may set a new timeoutCB, which this call doesn't clear.
	const auto onTimeout = std::exchange(timeoutCB, nullptr);
	if(onTimeout)
		onTimeout();
}

void TimerUI::updateDisplay()
{
	constexpr int FIRST_RED_SECOND = 5; // the last five seconds of an assistant are red
	// Rounded up, so 8.98 seconds left are shown as 9, and 0 appears only when the time is over.
	// The last frame can overshoot, hence the lower limit of 0.
	const int secondsLeft = std::max(0, static_cast<int>(std::ceil(getCurTime())));
	const int seconds = mIsCountUp ? mLastSecond : secondsLeft;
	if(tens) {
		// There is room for two digits: 125 is shown as 25.
		tens->setFrame(fillPlaceholders(LARGE_DIGIT, {seconds / 10 % 10}));
		ones->setFrame(fillPlaceholders(LARGE_DIGIT, {seconds % 10}));
	}
	// Hours are dropped: 3725 seconds are shown as 02:05.
	if(mType == TimerType::eChangeBody)
		mTimerLabel->setText(fillPlaceholders("%02d:%02d", {seconds / 60 % 60, seconds % 60}));
	if(mType == TimerType::eAssistDuration) {
		mTimerLabel->setText(fillPlaceholders("%d %s", {seconds, text("common.second")}));
		// The colour is set once and stays for the remaining seconds, as nothing here changes it
		// back.
		if(seconds == FIRST_RED_SECOND)
			mTimerLabel->setColor(colorOnDarkBackground(Color::RED));
	}
}
