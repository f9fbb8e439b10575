#include "ui/widgets/ProcessBar.h"
#include "engine/Action.h"
#include "engine/Clip.h"

namespace {
constexpr const char *BAR = "jiazai_jindutiao.png";
}

ProcessBar::ProcessBar() : bar(std::make_shared<Gauge>(BAR)), light(std::make_shared<Sprite>("jiazai_guangdian.png"))
{
	auto &ground = addNew<Sprite>("jiazai_jindutiaodikuang.png");
	setSize(ground.size());
	setAnchor({0.5f, 0.5f});
	ground.setPosition(size().width / 2, size().height / 2);
	auto &inside = addNew<Clip>(std::make_shared<Sprite>(BAR));
	inside.setPosition(ground.position());
	inside.add(bar);
	inside.add(light);
	light->setAnchor({1, 0.5f});
	light->setPosition(lightPosition(0));
}

// The spot moves from slightly inside the left end of the bar to slightly beyond the right end.
Vec2 ProcessBar::lightPosition(float percent) const
{
	const float width = bar->size().width * 0.9f;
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
	bar->run(sequence(animateValue(seconds, bar->percent(), percent, [this](float now) { bar->setPercent(now); }),
					  call([this, onDone] {
						  target.reset();
						  if(onDone)
							  onDone();
					  })));
	light->run(moveTo(seconds, lightPosition(percent)));
}

void ProcessBar::stopProgress()
{
	bar->stopActions();
	light->stopActions();
}
