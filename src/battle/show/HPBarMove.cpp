#include "battle/show/HPBarMove.h"
#include "engine/Action.h"

namespace {
constexpr int PALE = 150;
constexpr double FLASH = 0.1, DRAIN = 0.5; // seconds of the flash, and of the shrinking afterwards
}

HPBarMove::HPBarMove(const std::string &frame, bool fromRight)
	: progressMove(addNew<Gauge>(frame)), progressShine(addNew<Gauge>(frame)), progressTimer(addNew<Gauge>(frame))
{
	for(Gauge *bar : {&progressMove, &progressShine, &progressTimer})
		bar->setMirrored(fromRight);
	progressMove.setOpacity(PALE);
	progressShine.setAdditive(true);
	setPercentage(100);
	enableUpdates(true);
}

void HPBarMove::setBarAnchor(Vec2 to)
{
	for(Gauge *bar : {&progressMove, &progressShine, &progressTimer})
		bar->setAnchor(to);
}

void HPBarMove::setPercentage(float to, bool animated)
{
	const float before = animated ? getPercentage() : to;
	progressShine.stopActions();
	drainPerSecond = 0;
	progressTimer.setPercent(to);
	progressMove.setPercent(before);
	progressShine.setPercent(before);
	progressShine.setOpacity(PALE);
	if(animated)
		progressShine.run(sequence(wait(FLASH), fadeOut(FLASH), call([this] {
									   drainPerSecond = (progressMove.percent() - getPercentage()) / DRAIN;
								   })));
}

void HPBarMove::update(double dt)
{
	if(drainPerSecond > 0)
		progressMove.setPercent(std::max<float>(progressMove.percent() - drainPerSecond * dt, getPercentage()));
}
