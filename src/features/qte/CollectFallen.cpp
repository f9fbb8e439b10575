#include "features/qte/CollectFallen.h"
#include "core/Format.h"
#include "core/Random.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include <cmath>

CollectFallen::CollectFallen(double seconds, std::function<void(bool won)> onEnded)
{
	constexpr Rgb NIGHT_COLOR{26, 24, 56};
	constexpr int NIGHT_OPACITY = 170;
	addBackground("images/background/market.jpg");
	addNew<Fill>(size(), NIGHT_COLOR, NIGHT_OPACITY);
	addLeaves();
	addCounter();

	addTouchListener({.began =
						  [this](const Touch &touch) {
							  finger = touch.at;
							  return true;
						  },
					  .moved = [this](const Touch &touch) { finger = touch.at; },
					  .ended = [this](const Touch &) { finger.reset(); }});

	everyFrame([this](double dt) { updateLeaves(dt); });
	startTimer(seconds, [this, onEnded = std::move(onEnded)] {
		stopEveryFrameCallback();
		onEnded(caughtLeaves >= WIN_THRESHOLD);
	});
}

void CollectFallen::addLeaves()
{
	constexpr int LEAVES = 40;
	constexpr float MARGIN = 50, ROTATION = 20;
	constexpr double LAST_START = 2, MIN_TURN_INTERVAL = 0.15; // seconds
	auto &random = the<GameRandom>();
	for(int i = 0; i < LEAVES; i++) {
		auto &picture = addNew<Sprite>("toy_leaf.png");
		picture.setPosition(MARGIN + random.fromOneTo(size().width - 2 * MARGIN), size().height);
		picture.setRotation(ROTATION);
		picture.setVisible(false);
		leaves.push_back({.picture = &picture,
						  .fallStart = random.zeroToOne() * LAST_START,
						  .turnInterval = (random.zeroToOne() + 1) * MIN_TURN_INTERVAL,
						  .speed = float(random.zeroToOne() + 1) * size().height / 2});
	}
}

void CollectFallen::addCounter()
{
	constexpr Size PLATE_SIZE{206, 76};
	basket = {size().width - PLATE_SIZE.width, size().height - 56};
	addNew<Panel>("common_plate_full.png", PLATE_SIZE).setPosition(basket.x + PLATE_SIZE.width / 2 - 30, basket.y);
	addNew<Sprite>("toy_leaf.png").setPosition(basket);
	countLabel = &addNew<Label>("x 0", TextStyle{.size = 48, .outline = 3});
	countLabel->setPosition(basket.x + 92, basket.y);
}

void CollectFallen::updateLeaves(double dt)
{
	constexpr float MAX_DISTANCE = 40;
	time += dt;
	for(Leaf &leaf : leaves) {
		moveLeaf(leaf, dt);
		if(leaf.state != Leaf::inAir || !finger)
			continue;
		const Vec2 leafPosition = leaf.picture->position();
		if(std::hypot(leafPosition.x - finger->x, leafPosition.y - finger->y) <= MAX_DISTANCE)
			catchLeaf(leaf);
	}
}

void CollectFallen::moveLeaf(Leaf &leaf, double dt)
{
	Sprite &picture = *leaf.picture;
	if(time - leaf.lastTurn > leaf.turnInterval) {
		leaf.lastTurn = time;
		picture.setRotation(-picture.rotation());
	}
	if(leaf.state == Leaf::waits && time > leaf.fallStart) {
		leaf.state = Leaf::inAir;
		picture.setVisible(true);
	}
	if(leaf.state != Leaf::inAir)
		return;

	picture.setPosition(picture.position().x, picture.position().y - leaf.speed * dt);
	const bool isOnGround = picture.position().y < 0;
	if(isOnGround) {
		leaf.state = Leaf::gone;
		picture.run(sequence(repeat(3, sequence(hide(), wait(0.2), show(), wait(0.2))), hide()));
	}
}

void CollectFallen::catchLeaf(Leaf &leaf)
{
	constexpr double FLIGHT_SECONDS = 0.1;
	leaf.state = Leaf::gone;
	the<SoundManager>().playTabClickEffect();
	leaf.picture->run(sequence(moveTo(FLIGHT_SECONDS, basket), hide()));
	caughtLeaves++;
	countLabel->setText(fillPlaceholders("x %d", {caughtLeaves}));
}
