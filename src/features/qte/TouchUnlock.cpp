/*
 * A small game in which one stroke has to pass three randomly placed stars in order before the
 * time runs out. Each touch position goes through onTouchMoved, which advances `nextStar`, or
 * resets the attempt if a later star is touched too early. Lifting the finger also resets it.
 * `isOver` is set on winning and on timeout, and from then on touches change nothing, so
 * `endCallback` runs once at most.
 */
#include "features/qte/TouchUnlock.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "engine/Runtime.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "ui/ArtNum.h"

namespace {
constexpr float STAR_RADIUS = 50, LINE_WIDTH = 5;
}

TouchUnlock::TouchUnlock(double seconds, std::function<void(bool won)> onEnded) : endCallback(std::move(onEnded))
{
	constexpr Drawing::Ink PALE_VIOLET{{154, 144, 200}, 180};
	addBackground("images/background/stars.jpg");
	placeStars();
	auto &path = addNew<Drawing>();
	for(int i = 1; i < STARS; i++)
		path.addLine(starPositions[i - 1], starPositions[i], LINE_WIDTH, PALE_VIOLET);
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
							  // The first contact is handled like a movement, so a stroke may
							  // begin right on the first star.
							  onTouchMoved(touch.at);
							  return true;
						  },
					  .moved = [this](const Touch &touch) { onTouchMoved(touch.at); },
					  .ended = [this](const Touch &) { resetReachedStars(); }});
	startTimer(seconds, [this] {
		isOver = true;
		endCallback(false);
	});
}

// Draws each position again until it is far enough from the earlier ones. The area inside the
// margins must have room for all stars, or the loop can't end.
void TouchUnlock::placeStars()
{
	constexpr float MARGIN_X = 250, MARGIN_Y = 150;
	auto &random = the<GameRandom>();
	for(int i = 0; i < STARS; i++)
		do
			starPositions[i] = {MARGIN_X + random.fromOneTo(size().width - 2 * MARGIN_X),
								MARGIN_Y + random.fromOneTo(size().height - 2 * MARGIN_Y)};
		while(isTooNearToEarlierStar(i));
}

bool TouchUnlock::isTooNearToEarlierStar(int star) const
{
	// 130 between centres leaves a gap of 30 between the touch circles, so one position can't hit
	// two stars.
	constexpr float MIN_DISTANCE = 2 * STAR_RADIUS + 30;
	for(int earlierStar = 0; earlierStar < star; earlierStar++)
		if(starPositions[earlierStar].distance(starPositions[star]) < MIN_DISTANCE)
			return true;
	return false;
}

void TouchUnlock::onTouchMoved(Vec2 position)
{
	if(isOver)
		return;

	// Stars already reached aren't checked, so the stroke may cross them again.
	for(int laterStar = nextStar + 1; laterStar < STARS; laterStar++)
		if(position.distance(starPositions[laterStar]) < STAR_RADIUS)
			return resetReachedStars();

	if(position.distance(starPositions[nextStar]) < STAR_RADIUS) {
		// Snaps the end of the trace to the centre of the star.
		position = starPositions[nextStar];
		litStars[nextStar]->setVisible(true);
		nextStar++;
		the<SoundManager>().playEffect("sound/ui/star" + std::to_string(nextStar) + ".wav");
	}
	drawTrace(position);

	if(nextStar == STARS) {
		// Must be set once all stars are reached, because `nextStar` is then no longer a valid
		// index for the next touch.
		isOver = true;
		stopTimer();
		endCallback(true);
	}
}

void TouchUnlock::resetReachedStars()
{
	// Keeps the stars lit when the finger is lifted after a win.
	if(isOver)
		return;
	nextStar = 0;
	trace->clear();
	for(Sprite *light : litStars)
		light->setVisible(false);
}

void TouchUnlock::drawTrace(Vec2 fingerPosition)
{
	constexpr Drawing::Ink GREEN{{108, 200, 160}};
	trace->clear();
	for(int star = 0; star < nextStar; star++) {
		// The last reached star is joined to the finger, and earlier ones to their successors.
		// With two stars reached, the lines run from star 0 to star 1 and from star 1 to the
		// finger. With none reached, nothing is drawn.
		const bool isLastReached = star == nextStar - 1;
		trace->addLine(starPositions[star], isLastReached ? fingerPosition : starPositions[star + 1], LINE_WIDTH,
					   GREEN);
	}
}
