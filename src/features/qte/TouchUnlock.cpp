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

TouchUnlock::TouchUnlock(double seconds, std::function<void(bool won)> whenEnded) : ended(std::move(whenEnded))
{
	constexpr Drawing::Ink WAY{{154, 144, 200}, 180};
	constexpr float THICK = 5;
	addPlace("images/background/stars.jpg");
	scatter();
	auto &way = addNew<Drawing>();
	for(int i = 1; i < STARS; i++)
		way.addLine(places[i - 1], places[i], THICK, WAY);
	trace = &addNew<Drawing>();
	for(int i = 0; i < STARS; i++) {
		addNew<Sprite>("toy_star.png").setPosition(places[i]);
		lights[i] = &addNew<Sprite>("toy_star_on.png");
		lights[i]->setPosition(places[i]);
		lights[i]->setVisible(false);
		const auto number = getCentredArtNum("common_num_golden_", i + 1);
		number->setPosition(places[i]);
		number->setScale(1.3f);
		add(number);
	}
	addTouchListener({.began =
						  [this](const Touch &touch) {
							  touched(touch.at);
							  return true;
						  },
					  .moved = [this](const Touch &touch) { touched(touch.at); },
					  .ended = [this](const Touch &) { again(); }});
	startTimer(seconds, [this] {
		next = STARS;
		ended(false);
	});
}

void TouchUnlock::scatter()
{
	constexpr float SIDE = 250, EDGE = 150, APART = 2 * RADIUS + 30;
	auto &random = the<GameRandom>();
	for(int i = 0; i < STARS; i++)
		do
			places[i] = {SIDE + random.fromOneTo(size().width - 2 * SIDE),
						 EDGE + random.fromOneTo(size().height - 2 * EDGE)};
		while(std::any_of(places.begin(), places.begin() + i,
						  [&](Vec2 other) { return other.distance(places[i]) < APART; }));
}

void TouchUnlock::touched(Vec2 at)
{
	if(next == STARS)
		return;
	for(int later = next + 1; later < STARS; later++)
		if(at.distance(places[later]) < RADIUS)
			return again();
	if(at.distance(places[next]) < RADIUS) {
		lights[next++]->setVisible(true);
		the<SoundManager>().playEffect("sound/ui/star" + std::to_string(next) + ".wav");
		at = places[next - 1];
	}
	drawTrace(at);
	if(next < STARS)
		return;
	stopTimer();
	ended(true);
}

void TouchUnlock::again()
{
	if(next == STARS)
		return;
	next = 0;
	trace->clear();
	for(Sprite *light : lights)
		light->setVisible(false);
}

void TouchUnlock::drawTrace(Vec2 finger)
{
	constexpr Drawing::Ink GREEN{{108, 200, 160}};
	constexpr float THICK = 5;
	trace->clear();
	for(int i = 1; i <= next && next > 0; i++)
		trace->addLine(places[i - 1], i < next ? places[i] : finger, THICK, GREEN);
}
