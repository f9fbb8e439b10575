#include "ui/widgets/ProcessBar.h"
#include "engine/Action.h"
#include "engine/Clip.h"

namespace {
constexpr const char *BAR = "jiazai_jindutiao.png";
}

ProcessBar::ProcessBar() : bar(std::make_shared<Gauge>(BAR)), spot(std::make_shared<Sprite>("jiazai_guangdian.png"))
{
	auto &ground = addNew<Sprite>("jiazai_jindutiaodikuang.png");
	setSize(ground.size());
	setAnchor({0.5f, 0.5f});
	ground.setPosition(size().width / 2, size().height / 2);
	auto &inside = addNew<Clip>(std::make_shared<Sprite>(BAR));
	inside.setPosition(ground.position());
	inside.add(bar);
	inside.add(spot);
	spot->setAnchor({1, 0.5f});
	spot->setPosition(spotAt(0));
}

// The spot moves from slightly inside the left end of the bar to slightly beyond the right end.
Vec2 ProcessBar::spotAt(float percent) const
{
	const float width = bar->size().width * 0.9f;
	return {4 - width / 2 + (width + 4) * percent / 100, spot->position().y};
}

void ProcessBar::setPercentage(float to)
{
	stopProgress();
	bar->setPercent(to);
	spot->setPosition(spotAt(bar->percent()));
}

void ProcessBar::progressToPercentage(double seconds, float to, std::function<void()> done)
{
	if(target)
		setPercentage(*target);
	target = to;
	bar->run(sequence(animateValue(seconds, bar->percent(), to, [this](float now) { bar->setPercent(now); }),
					  call([this, done] {
						  target.reset();
						  if(done)
							  done();
					  })));
	spot->run(moveTo(seconds, spotAt(to)));
}

void ProcessBar::stopProgress()
{
	bar->stopActions();
	spot->stopActions();
}
