/*
 * Contains two independent countdowns. `CountDown` runs a repeating action on its first digit
 * sprite, which takes a fixed step off a shared `Clock` at each tick. The function `countDown`
 * asks `TimeLeft` again at each update instead, so late ticks don't add up, and it gives up when
 * the label shows a text that it didn't write.
 */
#include "ui/widgets/CountDown.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Signal.h"

namespace {
constexpr double SECOND = 1, THIRTIETH = 1.0 / 30;
}

// The screen owns the sprites; a countdown may outlive them.
struct CountDown::Clock {
	std::string prefix;
	std::vector<std::weak_ptr<Node>> digits;
	double secondsLeft = 0;
	Mode mode = SECONDS;
	std::function<void()> onEnded;

	Sprite *digit(size_t index) const
	{
		// Null if the layout has no such digit or the sprite is gone. `showDigit` then skips it,
		// which is how a countdown with two sprites leaves out minutes and hours.
		return index < digits.size() ? static_cast<Sprite *>(digits[index].lock().get()) : nullptr;
	}

	void showDigit(size_t index, int64_t value) const
	{
		if(Sprite *sprite = digit(index))
			sprite->setFrame(prefix + std::to_string(value) + ".png");
	}

	// Shows a number in two sprites, the units in the first one.
	void showTwoDigits(size_t firstIndex, int64_t number) const
	{
		showDigit(firstIndex, number % 10);
		showDigit(firstIndex + 1, number / 10);
	}

	void show(double time, Mode shownMode) const
	{
		constexpr double MAX_SECONDS = 1e9;
		// NaN and infinity show as 0, since they can't be converted to an integer.
		time = std::isfinite(time) ? std::clamp(time, 0.0, MAX_SECONDS) : 0;
		const int64_t seconds = time;

		size_t secondsIndex = 0;
		if(shownMode == HUNDREDTHS) {
			showTwoDigits(0, (time - seconds) * 100);
			secondsIndex = 2;
		}
		// For example, 3725.5 seconds give 5 seconds, 2 minutes and 1 hour, and 50 hundredths in
		// that mode.
		showTwoDigits(secondsIndex, seconds % 60);
		showTwoDigits(secondsIndex + 2, seconds / 60 % 60);
		showTwoDigits(secondsIndex + 4, seconds / 3600);
	}

	void stop() const
	{
		if(Sprite *first = digit(0))
			first->stopActions();
	}

	void tick(double step)
	{
		constexpr double ROUNDING_ERROR = 1e-6; // thirtieths don't add up exactly
		// In steps of a second, 2.5 shows as 2, 1 and 0, and ends at the third tick, because 0.5
		// is left after the second.
		secondsLeft = std::max(0.0, secondsLeft - step);
		// Without this, a tiny remainder would put off the end by one more tick.
		if(secondsLeft < ROUNDING_ERROR)
			secondsLeft = 0;
		show(secondsLeft, mode);
		if(secondsLeft > 0)
			return;
		stop();
		callIfSet(onEnded);
	}
};

CountDown::CountDown(const std::string &framePrefix, const std::vector<Sprite *> &digits)
	: clock(std::make_shared<Clock>())
{
	clock->prefix = framePrefix;
	for(Sprite *sprite : digits)
		clock->digits.push_back(sprite->weak_from_this());
}

void CountDown::start(double seconds, std::function<void()> onEnded, Mode mode)
{
	// Otherwise the old action would go on and both would tick the same clock.
	clock->stop();
	clock->secondsLeft = std::max(0.0, seconds);
	clock->mode = mode;
	clock->onEnded = std::move(onEnded);
	clock->show(clock->secondsLeft, mode);

	const double step = mode == SECONDS ? SECOND : THIRTIETH;
	// The action holds the clock itself, so it can go on after the `CountDown` object is gone.
	// Without a first sprite nothing runs and `onEnded` isn't called. A start with 0 seconds ends
	// after one step.
	if(Sprite *first = clock->digit(0))
		first->run(forever(sequence(wait(step), call([clock = clock, step] { clock->tick(step); }))));
}

void CountDown::stop()
{
	clock->stop();
}

double CountDown::get_remain_time() const
{
	return clock->secondsLeft;
}

void CountDown::set_remain_time(double seconds)
{
	clock->secondsLeft = seconds;
}

void CountDown::update_display(double seconds)
{
	// Leaves `secondsLeft` alone, so a running countdown overwrites this at its next tick.
	clock->show(seconds, SECONDS);
}

void CountDown::update_display2(double seconds)
{
	clock->show(seconds, HUNDREDTHS);
}

void CountDown::hide()
{
	for(auto &digit : clock->digits)
		if(const auto sprite = digit.lock())
			sprite->setVisible(false);
}

void countDown(Label &label, TimeLeft timeLeft, std::function<std::string(double)> formatTime,
			   std::function<void()> onEnded)
{
	constexpr int UPDATE_TAG = 7201; // of the actions that update the label
	// If the label shows another text than this, something else has changed it.
	const auto shownText = std::make_shared<std::string>();

	// Returns false if the label shows 0 seconds.
	const auto updateLabel = [&label, timeLeft, shownText, formatTime = std::move(formatTime)] {
		const double seconds = std::round(timeLeft.seconds()); // a frame is never drawn exactly on the second
		*shownText = formatTime(seconds);
		label.setText(*shownText);
		return seconds > 0;
	};

	const auto finish = [&label, timeLeft, shownText, onEnded = std::move(onEnded)] {
		if(timeLeft.seconds() <= 0)
			return callIfSet(onEnded);
		// The label shows rounded seconds. When it shows 0, up to half a second may be left.
		auto callOnEnded = call([&label, shownText, onEnded] {
			if(label.text() == *shownText)
				callIfSet(onEnded);
		});
		label.run(sequence(wait(timeLeft.seconds()), std::move(callOnEnded)), UPDATE_TAG);
	};

	label.stopActionsWithTag(UPDATE_TAG);
	if(!updateLabel()) {
		// The label shows 0, but up to half a second may be left to wait for. If the time was
		// already over, `onEnded` isn't called.
		if(timeLeft.seconds() > 0)
			finish();
		return;
	}

	const auto tick = [&label, shownText, updateLabel, finish] {
		// Compared before `updateLabel` runs, which would overwrite the text that something else
		// has set.
		const bool isTextUnchanged = label.text() == *shownText;
		if(isTextUnchanged && updateLabel())
			return;
		// Must come before `finish`, whose waiting action has the same tag and would be stopped,
		// too.
		label.stopActionsWithTag(UPDATE_TAG);
		if(isTextUnchanged)
			finish();
	};
	label.run(forever(sequence(wait(SECOND), call(tick))), UPDATE_TAG);
}
