#include "hud/TimerUI.h"
#include "core/MultiLang.h"
#include "engine/Signal.h"
#include "ui/widgets/Palette.h"
#include <utility>

namespace {
constexpr float DIGIT_SCALE = 1.5f;
constexpr int LAST_SECONDS = 5; // shown in red
constexpr const char *LARGE_DIGIT = "common_zhandouli%d.png";

Label &write(Node &on, const std::string &words, float size)
{
	auto &label = on.addNew<Label>(words, TextStyle{.size = size, .outline = 2});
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
		mTimerLabel = &write(*this, "", 20);
	if(type == TimerType::eAssistDuration)
		createAssistDurationDisplay();
	updateDisplay();
}

// The images for "survive" and "seconds" with two digits between them, centred.
void TimerUI::createAreaTimeLimitDisplay()
{
	the<Frames>().addSheet("ui/zhandojiemian");
	the<Frames>().addSheet("ui/common_num");
	tens = &addNew<Sprite>(fillPlaceholders(LARGE_DIGIT, {0}));
	ones = &addNew<Sprite>(fillPlaceholders(LARGE_DIGIT, {0}));
	auto &word = addNew<Sprite>("zhandojiemian_cunhuo.png"), &unit = addNew<Sprite>("zhandojiemian_miao.png");
	const float digit = tens->size().width * DIGIT_SCALE;
	tens->setScale(DIGIT_SCALE);
	ones->setScale(DIGIT_SCALE);
	tens->setX(-digit / 2);
	ones->setX(digit / 2);
	word.setX(-digit - word.size().width / 2);
	unit.setX(digit + unit.size().width / 2);
}

void TimerUI::createAssistDurationDisplay()
{
	write(*this, text("battle.assist_duration"), 30).setAnchor({1, 0.5f});
	mTimerLabel = &write(*this, "", 30);
	mTimerLabel->setAnchor({0, 0.5f});
	mTimerLabel->setX(6);
}

void TimerUI::start()
{
	if(mTimeElapsed >= mTimeOut)
		return;
	mStarted = true;
	setVisible(mTimerLabel || tens);
}

void TimerUI::pause()
{
	mStarted = false;
	setVisible(false);
}

void TimerUI::updateView(double dt)
{
	if(mStarted) {
		mTimeElapsed += dt;
		const int second = static_cast<int>(mTimeElapsed);
		if(second != mLastSecond) {
			mLastSecond = second;
			updateDisplay();
			callIfSet(updateCB);
		}
	}
	if(mTimeElapsed < mTimeOut)
		return;
	mStarted = false;
	if(const auto call = std::exchange(timeoutCB, nullptr))
		call();
}

void TimerUI::updateDisplay()
{
	const int left = mIsCountUp ? mLastSecond : std::max(0, static_cast<int>(std::ceil(getCurTime())));
	if(tens) {
		tens->setFrame(fillPlaceholders(LARGE_DIGIT, {left / 10 % 10}));
		ones->setFrame(fillPlaceholders(LARGE_DIGIT, {left % 10}));
	}
	if(mType == TimerType::eChangeBody)
		mTimerLabel->setText(fillPlaceholders("%02d:%02d", {left / 60 % 60, left % 60}));
	if(mType == TimerType::eAssistDuration) {
		mTimerLabel->setText(fillPlaceholders("%d %s", {left, text("common.second")}));
		if(left == LAST_SECONDS)
			mTimerLabel->setColor(colorOnDarkBackground(Color::RED));
	}
}
