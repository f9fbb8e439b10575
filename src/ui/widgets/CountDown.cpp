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
	double left = 0;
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
		left = std::max(0.0, left - step);
		if(left < 1e-6) // thirtieths don't add up exactly
			left = 0;
		show(left, mode);
		if(left > 0)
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

void CountDown::start(double seconds, std::function<void()> ended, Mode mode)
{
	clock->stop();
	clock->left = std::max(0.0, seconds);
	clock->mode = mode;
	clock->ended = std::move(ended);
	clock->show(clock->left, mode);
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
	return clock->left;
}

void CountDown::set_remain_time(double seconds)
{
	clock->left = seconds;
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

void countDown(Label &label, TimeLeft left, std::function<std::string(double)> words, std::function<void()> ended)
{
	constexpr int TELLING = 7201; // tag of the action
	const auto told = std::make_shared<std::string>();
	const auto tell = [&label, left, told, words = std::move(words)] {
		const double seconds = std::round(left.seconds()); // a frame is never drawn exactly on the second
		label.setText(*told = words(seconds));
		return seconds > 0;
	};
	const auto end = [&label, left, told, ended = std::move(ended)] {
		if(left.seconds() <= 0)
			return callIfSet(ended);
		// The label shows rounded seconds, so a fraction may be left.
		label.run(sequence(wait(left.seconds()), call([&label, told, ended] {
							   if(label.text() == *told)
								   callIfSet(ended);
						   })),
				  TELLING);
	};
	label.stopActionsWithTag(TELLING);
	if(!tell())
		return left.seconds() > 0 ? end() : void();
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
