#include "features/qte/TouchUnlock.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "engine/Runtime.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "ui/ArtNum.h"
#include <cmath>

namespace {
constexpr float RADIUS = 50;
}

TouchUnlock::TouchUnlock(double seconds, std::function<void(bool won)> whenEnded) : endCallback(std::move(whenEnded))
{
	constexpr Drawing::Ink WAY{{154, 144, 200}, 180};
	constexpr float THICK = 5;
	addBackground("images/background/stars.jpg");
	placeStars();
	auto &way = addNew<Drawing>();
	for(int i = 1; i < STARS; i++)
		way.addLine(starPositions[i - 1], starPositions[i], THICK, WAY);
	trace = &addNew<Drawing>();
	for(int i = 0; i < STARS; i++) {
		addNew<Sprite>("toy_star.png").setPosition(starPositions[i]);
		litStars[i] = &addNew<Sprite>("toy_star_on.png");
		litStars[i]->setPosition(starPositions[i]);
		litStars[i]->setVisible(false);
		const auto number = createCentredDigitImages("common_num_golden_", i + 1);
		number->setPosition(starPositions[i]);
		number->setScale(1.3f);
		add(number);
	}
	addTouchListener({.began =
						  [this](const Touch &touch) {
							  onTouchMoved(touch.at);
							  return true;
						  },
					  .moved = [this](const Touch &touch) { onTouchMoved(touch.at); },
					  .ended = [this](const Touch &) { resetReachedStars(); }});
	startTimer(seconds, [this] {
		nextStar = STARS;
		endCallback(false);
	});
}

void TouchUnlock::placeStars()
{
	constexpr float SIDE = 250, EDGE = 150, APART = 2 * RADIUS + 30;
	auto &random = the<GameRandom>();
	for(int i = 0; i < STARS; i++)
		do
			starPositions[i] = {SIDE + random.fromOneTo(size().width - 2 * SIDE),
								EDGE + random.fromOneTo(size().height - 2 * EDGE)};
		while(std::any_of(starPositions.begin(), starPositions.begin() + i,
						  [&](Vec2 other) { return other.distance(starPositions[i]) < APART; }));
}

void TouchUnlock::onTouchMoved(Vec2 position)
{
	if(nextStar == STARS)
		return;
	for(int later = nextStar + 1; later < STARS; later++)
		if(position.distance(starPositions[later]) < RADIUS)
			return resetReachedStars();
	if(position.distance(starPositions[nextStar]) < RADIUS) {
		litStars[nextStar++]->setVisible(true);
		the<SoundManager>().playEffect("sound/ui/star" + std::to_string(nextStar) + ".wav");
		position = starPositions[nextStar - 1];
	}
	drawTrace(position);
	if(nextStar < STARS)
		return;
	stopTimer();
	endCallback(true);
}

void TouchUnlock::resetReachedStars()
{
	if(nextStar == STARS)
		return;
	nextStar = 0;
	trace->clear();
	for(Sprite *light : litStars)
		light->setVisible(false);
}

void TouchUnlock::drawTrace(Vec2 fingerPosition)
{
	constexpr Drawing::Ink GREEN{{108, 200, 160}};
	constexpr float THICK = 5;
	trace->clear();
	for(int i = 1; i <= nextStar && nextStar > 0; i++)
		trace->addLine(starPositions[i - 1], i < nextStar ? starPositions[i] : fingerPosition, THICK, GREEN);
}
