/*
 * Gives its derived games a screen-sized node, a background that fills it and a countdown bar. The
 * countdown is an action of the bar's frame, so its callback depends on that frame staying in
 * place.
 */
#include "features/qte/QTEGame.h"
#include "app/GameMgr.h"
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
	auto &background = addNew<Sprite>(picture);
	const Size pictureSize = background.size();
	background.setPosition(size().width / 2, size().height / 2);
	// The larger ratio leaves no gaps: an 800 x 600 picture on a 1200 x 600 screen is scaled by
	// 1.5, and its height of 900 sticks out above and below.
	background.setScale(std::max(size().width / pictureSize.width, size().height / pictureSize.height));
}

void QTEGame::startTimer(double seconds, std::function<void()> onTimeUp)
{
	constexpr Size BAR_SIZE{420, 20}, FRAME_SIZE{440, 30};
	constexpr float DISTANCE_FROM_TOP = 50, START_PERCENT = 99;
	const auto frame = std::make_shared<Panel>("common_bar.png", FRAME_SIZE);
	const float scale = the<GameMgr>().getScaleFactor();
	frame->setPosition(size().width / 2, size().height - DISTANCE_FROM_TOP * scale);
	frame->setScale(scale);
	auto &bar = frame->addNew<Gauge>("common_bar_gold.png");
	bar.stretchTo(BAR_SIZE);
	bar.setPosition(FRAME_SIZE.width / 2, FRAME_SIZE.height / 2);
	add(frame);
	timeBar = frame;
	// The action may hold `bar` by reference because the gauge is a child of the frame that runs
	// the action.
	frame->run(sequence(animateValue(seconds, START_PERCENT, 0, [&bar](float percent) { bar.setPercent(percent); }),
						call(std::move(onTimeUp))));
}

void QTEGame::stopTimer()
{
	if(const auto bar = timeBar.lock())
		bar->remove();
}
