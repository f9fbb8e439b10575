#include "ui/widgets/CountDown.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Signal.h"
#include <utility>

namespace {
constexpr double SECOND = 1, THIRTIETH = 1.0 / 30;
}

// The screen owns the sprites; a countdown may outlive them.
struct CountDown::Clock {
	std::string prefix;
	std::vector<std::weak_ptr<Node>> digits;
	double secondsLeft = 0;
	Mode mode = SECONDS;
	std::function<void()> ended;

	Sprite *digit(size_t place) const
	{
		return place < digits.size() ? static_cast<Sprite *>(digits[place].lock().get()) : nullptr;
	}

	void showPair(size_t place, int64_t number) const
	{
		for(const int64_t figure : {number % 10, number / 10})
			if(Sprite *sprite = digit(place++))
				sprite->setFrame(prefix + std::to_string(figure) + ".png");
	}

	void show(double time, Mode with) const
	{
		time = std::isfinite(time) ? std::clamp(time, 0.0, 1e9) : 0;
		const int64_t seconds = time;
		size_t place = 0;
		if(with == HUNDREDTHS)
			showPair(std::exchange(place, 2), (time - seconds) * 100);
		showPair(place, seconds % 60);
		showPair(place + 2, seconds / 60 % 60);
		showPair(place + 4, seconds / 3600);
	}

	void stop() const
	{
		if(Sprite *first = digit(0))
			first->stopActions();
	}

	void tick(double step)
	{
		secondsLeft = std::max(0.0, secondsLeft - step);
		if(secondsLeft < 1e-6) // thirtieths don't add up exactly
			secondsLeft = 0;
		show(secondsLeft, mode);
		if(secondsLeft > 0)
			return;
		stop();
		callIfSet(ended);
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
	clock->stop();
	clock->secondsLeft = std::max(0.0, seconds);
	clock->mode = mode;
	clock->ended = std::move(onEnded);
	clock->show(clock->secondsLeft, mode);
	const double step = mode == SECONDS ? SECOND : THIRTIETH;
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
	constexpr int TELLING = 7201; // tag of the action that updates the label
	const auto told = std::make_shared<std::string>();
	const auto tell = [&label, timeLeft, told, formatTime = std::move(formatTime)] {
		const double seconds = std::round(timeLeft.seconds()); // a frame is never drawn exactly on the second
		label.setText(*told = formatTime(seconds));
		return seconds > 0;
	};
	const auto end = [&label, timeLeft, told, onEnded = std::move(onEnded)] {
		if(timeLeft.seconds() <= 0)
			return callIfSet(onEnded);
		// The label shows rounded seconds. When it shows 0, up to half a second may be left.
		label.run(sequence(wait(timeLeft.seconds()), call([&label, told, onEnded] {
							   if(label.text() == *told)
								   callIfSet(onEnded);
						   })),
				  TELLING);
	};
	label.stopActionsWithTag(TELLING);
	if(!tell())
		return timeLeft.seconds() > 0 ? end() : void();
	const auto tick = [&label, told, tell, end] {
		const bool mine = label.text() == *told;
		if(mine && tell())
			return;
		label.stopActionsWithTag(TELLING);
		if(mine)
			end();
	};
	label.run(forever(sequence(wait(SECOND), call(tick))), TELLING);
}
