#pragma once
#include "core/TimeLeft.h"
#include "engine/Sprite.h"

class Label;

// Shows the remaining time in a label and updates it each second, until the time is over or something else changes the
// text. `onEnded` is called at the end, but not if the time was already over at the start.
//
//	countDown(node<Label>("ttfTime"), controller.refreshTime(), format_time);
void countDown(Label &label, TimeLeft timeLeft, std::function<std::string(double seconds)> formatTime,
			   std::function<void()> onEnded = {});

// A countdown made of digit sprites in a layout, the least significant digit first: two sprites for seconds, four with
// minutes, six with hours. It counts ticks, so a low frame rate slows it down. It runs as long as the first sprite
// exists.
class CountDown {
public:
	enum Mode { SECONDS = 1, HUNDREDTHS = 2 }; // HUNDREDTHS takes two more sprites, listed before those for the seconds

	// The prefix of the digit frames, such as "common_num_yellow_".
	explicit CountDown(const std::string &framePrefix = {}, const std::vector<Sprite *> &digits = {});

	void start(double seconds, std::function<void()> onEnded = {}, Mode mode = SECONDS);
	void stop(); // also stops all other actions of the first sprite; the digits stay visible
	double get_remain_time() const;
	void set_remain_time(double seconds); // shown at the next tick

	void update_display(double seconds);
	void update_display2(double seconds); // also shows hundredths of a second
	void hide();

private:
	struct Clock;
	std::shared_ptr<Clock> clock;
};
