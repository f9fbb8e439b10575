#include "features/qte/QTEGame.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"

QTEGame::QTEGame()
{
	the<Frames>().addSheet("ui/common");
	setSize(the<Theatre>().visibleSize());
}

void QTEGame::addBackground(const std::string &picture)
{
	the<Frames>().addSheet("ui/toys");
	auto &place = addNew<Sprite>(picture);
	place.setPosition(size().width / 2, size().height / 2);
	place.setScale(std::max(size().width / place.size().width, size().height / place.size().height));
}

void QTEGame::startTimer(double seconds, std::function<void()> onTimeUp)
{
	constexpr Size BAR{420, 20}, BED{440, 30};
	constexpr float FROM_TOP = 50, FULL = 99;
	const auto bed = std::make_shared<Panel>("common_bar.png", BED);
	bed->setPosition(size().width / 2, size().height - FROM_TOP);
	auto &light = bed->addNew<Gauge>("common_bar_gold.png");
	light.stretchTo(BAR);
	light.setPosition(BED.width / 2, BED.height / 2);
	add(bed);
	timeBar = bed;
	bed->run(sequence(animateValue(seconds, FULL, 0, [&light](float left) { light.setPercent(left); }),
					  call(std::move(onTimeUp))));
}

void QTEGame::stopTimer()
{
	if(const auto shown = timeBar.lock())
		shown->remove();
}
