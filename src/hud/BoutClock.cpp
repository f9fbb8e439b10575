#include "hud/BoutClock.h"
#include "core/Format.h"
#include "engine/Sprite.h"
#include "scene/Bout.h"

namespace {
constexpr const char *DIGIT = "common_num_yellow_%d.png", *COLON = "common_num_yellow_00.png";
}

BoutClock::BoutClock()
{
	the<Frames>().addSheet("ui/common_num");
	addNew<Sprite>(COLON);
	constexpr float DIGIT_WIDTH = 21;
	constexpr int PLACES[] = {-2, -1, 1, 2}; // on both sides of the colon
	for(size_t i = 0; i < digits.size(); i++) {
		digits[i] = &addNew<Sprite>(fillPlaceholders(DIGIT, {0}));
		digits[i]->setX(PLACES[i] * DIGIT_WIDTH);
	}
	enableUpdates(true);
	update(0);
}

PlateClock::PlateClock()
{
	add(std::make_shared<Panel>("common_plate_full.png", Size{150, 46}), -1);
}

// Clocks that count up go on to 99 minutes. Those that count down don't show full hours.
void BoutClock::update(double)
{
	const Bout *bout = the<SceneFeatures>().getCurrentBout<Bout>(); // null after the connection is lost
	if(!bout || bout->getDisplayedSeconds() == shownSeconds)
		return;
	shownSeconds = bout->getDisplayedSeconds();

	const int minutesLimit = bout->isCountingUp() ? 100 : 60;
	const int minutes = shownSeconds / 60 % minutesLimit, seconds = shownSeconds % 60;
	const int numbers[] = {minutes / 10, minutes % 10, seconds / 10, seconds % 10};
	for(size_t i = 0; i < digits.size(); i++)
		digits[i]->setFrame(fillPlaceholders(DIGIT, {numbers[i]}));
}
