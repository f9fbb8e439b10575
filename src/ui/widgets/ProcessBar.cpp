/*
 * Draws a gauge and a light spot that share one clip and are moved together. A jump sets both at
 * once; an animation runs one action on each with the same duration, and the bar's action also
 * reports the end. The stored target tells the next animation whether the last one was cut short.
 */
#include "ui/widgets/ProcessBar.h"
#include "engine/Action.h"
#include "engine/Clip.h"

namespace {
constexpr const char *BAR = "jiazai_jindutiao.png";
}

ProcessBar::ProcessBar() : bar(std::make_shared<Gauge>(BAR)), light(std::make_shared<Sprite>("jiazai_guangdian.png"))
{
	auto &background = addNew<Sprite>("jiazai_jindutiaodikuang.png");
	setSize(background.size());
	setAnchor({0.5f, 0.5f});
	background.setPosition(size().width / 2, size().height / 2);

	// Keeps the light inside the shape of the bar.
	auto &clip = addNew<Clip>(std::make_shared<Sprite>(BAR));
	clip.setPosition(background.position());
	clip.add(bar);
	clip.add(light);
	// The position is that of the spot's right edge.
	light->setAnchor({1, 0.5f});
	light->setPosition(lightPosition(0));
}

// The spot moves from slightly inside the left end of the bar to slightly beyond the right end.
Vec2 ProcessBar::lightPosition(float percent) const
{
	const float width = bar->size().width * 0.9f;
	// For a bar 100 wide, `width` is 90: 0 percent gives x = -41, 50 gives 6 and 100 gives 53.
	return {4 - width / 2 + (width + 4) * percent / 100, light->position().y};
}

void ProcessBar::setPercentage(float percent)
{
	stopProgress();
	bar->setPercent(percent);
	light->setPosition(lightPosition(bar->percent()));
}

void ProcessBar::progressToPercentage(double seconds, float percent, std::function<void()> onDone)
{
	if(target)
		setPercentage(*target);
	target = percent;

	auto growBar =
		animateValue(seconds, bar->percent(), percent, [this](float newPercent) { bar->setPercent(newPercent); });
	auto finish = call([this, onDone] {
		// Cleared before the callback, so that a new animation started there doesn't jump to the
		// old target first.
		target.reset();
		if(onDone)
			onDone();
	});
	bar->run(sequence(std::move(growBar), std::move(finish)));
	light->run(moveTo(seconds, lightPosition(percent)));
}

void ProcessBar::stopProgress()
{
	bar->stopActions();
	light->stopActions();
}
