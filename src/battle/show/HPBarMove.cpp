/*
 * Lays three gauges with the same picture over each other. `progressTimer` holds the real value,
 * while the other two stay at the old one after an animated change. When the flash has faded, a
 * callback sets the drain rate, and `update` lowers the paler bar until it meets the real value.
 */
#include "battle/show/HPBarMove.h"
#include "engine/Action.h"

namespace {
constexpr int PALE_OPACITY = 150;
}

HPBarMove::HPBarMove(const std::string &frame, bool fromRight)
	: progressMove(addNew<Gauge>(frame)), progressShine(addNew<Gauge>(frame)), progressTimer(addNew<Gauge>(frame))
{
	for(Gauge *bar : {&progressMove, &progressShine, &progressTimer})
		bar->setMirrored(fromRight);
	progressMove.setOpacity(PALE_OPACITY);
	progressShine.setAdditive(true);
	setPercentage(100);
	enableUpdates(true);
}

void HPBarMove::setBarAnchor(Vec2 to)
{
	for(Gauge *bar : {&progressMove, &progressShine, &progressTimer})
		bar->setAnchor(to);
}

void HPBarMove::setPercentage(float newPercentage, bool animated)
{
	// Has to be read before `progressTimer` changes below, since `getPercentage` returns the value
	// of that gauge.
	const float oldPercentage = animated ? getPercentage() : newPercentage;
	progressShine.stopActions();
	drainPerSecond = 0;
	progressTimer.setPercent(newPercentage);
	progressMove.setPercent(oldPercentage);
	progressShine.setPercent(oldPercentage);
	progressShine.setOpacity(PALE_OPACITY);
	if(!animated)
		return;

	// The lost part flashes, then it shrinks.
	constexpr double FLASH_SECONDS = 0.1, SHRINK_SECONDS = 0.5;
	const auto startShrinking = [this] {
		// From 80 down to 50, the rate is 30 / 0.5 = 60 percent a second. If life has risen, the
		// rate is negative and `update` leaves the bar alone.
		drainPerSecond = (progressMove.percent() - getPercentage()) / SHRINK_SECONDS;
	};
	progressShine.run(sequence(wait(FLASH_SECONDS), fadeOut(FLASH_SECONDS), call(startShrinking)));
}

void HPBarMove::update(double dt)
{
	// The lower limit keeps a long frame from pulling the bar below the real value.
	if(drainPerSecond > 0)
		progressMove.setPercent(std::max<float>(progressMove.percent() - drainPerSecond * dt, getPercentage()));
}
