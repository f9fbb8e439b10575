#pragma once
#include "core/TimeLeft.h"
#include "engine/Sprite.h"

class Label;

// Keeps a label telling how much of a time is left, in whole seconds, until that is over or something else is written
// there. `ended` is called when it is over, unless nothing was left from the start.
//
//	countDown(node<Label>("ttfTime"), controller.refreshTime(), format_time);
void countDown(Label &label, TimeLeft left, std::function<std::string(double seconds)> words,
			   std::function<void()> ended = {});

// A countdown shown with digit sprites of a layout, the least significant first: two show seconds, four also minutes,
// six also hours. It counts ticks, so slow frames slow it. The count goes on as long as the first sprite is there.
class CountDown {
public:
	enum Mode { SECONDS = 1, HUNDREDTHS = 2 }; // hundredths: two more digits in front of the seconds

	// The prefix is "common_num_yellow_", say.
	explicit CountDown(const std::string &framePrefix = {}, const std::vector<Sprite *> &digits = {});

	void start(double seconds, std::function<void()> ended = {}, Mode mode = SECONDS);
	void stop(); // and any other action of the first sprite; the digits stay
	double get_remain_time() const;
	void set_remain_time(double seconds); // shown at the next tick

	void update_display(double seconds);
	void update_display2(double seconds); // with hundredths
	void hide();

private:
	struct Clock;
	std::shared_ptr<Clock> clock;
};
