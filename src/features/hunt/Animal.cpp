/*
 * Moves an animal across the screen and takes it through its states, from running to removable.
 * The constructor places it by its lane, and step then advances it until it has left the screen
 * or, once killed, faded out. Hits are counted in beAttacked, which makes a survivor flee and
 * stops a killed animal. Speed and look follow from the shared state and the channel, and whoever
 * owns the animal has to remove it afterwards.
 */
#include "features/hunt/Animal.h"
#include "config/tables/HuntCfg.h"
#include "config/tables/ResCfg.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"

namespace {
constexpr float MARGIN = 100; // how far beyond the edge of the screen an animal disappears
constexpr float ICE_WIDTH = 1.6f, ICE_HEIGHT = 1.15f; // relative to the animal
constexpr double FROZEN_SPEED = 5;
constexpr int HIT_EFFECT = 79;

// Indexed by channel - 1, so it needs an entry for each channel. Farther animals are smaller,
// slower and higher on the screen.
constexpr struct {
	float scale, speed, height; // height: relative to that of the screen
} CHANNEL_LOOKS[] = {{0.7f, 1, 0.2f}, {0.55f, 0.95f, 0.35f}, {0.4f, 0.9f, 0.42f}, {0.3f, 0.85f, 0.5f}};
}

// Lane 6 gives channel (6 - 1) % 4 + 1 = 2, and as it is above 4, the animal starts at the right
// edge.
Animal::Animal(const HuntAnimalRow &row, int lane, AnimalState state)
	: Graph(row.res_id), row(row), channel((lane - 1) % CHANNELS + 1)
{
	passOpacityToChildren(true);
	addNew<Sprite>("hs.png").setDepth(-1);

	const Size body(mRes.mBoundingBoxX, mRes.resHeight);
	ice = &addNew<Sprite>("hunt_ice.png");
	ice->setDepth(1);
	ice->stretchTo({ICE_WIDTH * body.width, ICE_HEIGHT * body.height});
	ice->setPosition(0, body.height / 2);

	const Size screen = the<Theatre>().visibleSize();
	const auto &look = CHANNEL_LOOKS[channel - 1];
	const bool startsAtLeftEdge = lane <= CHANNELS;
	setScale(look.scale, look.scale);
	setPosition(startsAtLeftEdge ? 0 : screen.width, screen.height * look.height);
	if(startsAtLeftEdge)
		turnRight();
	else
		turnLeft();
	runAnimation("run");
	// Called even for the initial state, so that ice and animation speed match it. The ice must
	// exist by then.
	changeState(state);
}

void Animal::changeState(AnimalState newState)
{
	// A dead animal can't come back to life, for instance when a freeze ends during its fade.
	if(!isAlive())
		return;
	state = newState;
	ice->setVisible(state == AnimalState::FROZEN);
	setBoneAnimationSpeedScale(state == AnimalState::FROZEN ? 0.1f : 1);
}

void Animal::step(double dt)
{
	if(state == AnimalState::KILLED) {
		fadeSeconds -= dt;
		// The fade takes one second: with 0.4 seconds left the opacity is 102. The animal doesn't
		// move meanwhile.
		setOpacity(255 * std::max(0.0, fadeSeconds));
		if(fadeSeconds <= 0)
			state = AnimalState::KILLED_REMOVED;
	}
	if(!isAlive())
		return;

	const float distance = getSpeed() * CHANNEL_LOOKS[channel - 1].speed * dt;
	setX(position().x + (isFaceLeft() ? -distance : distance));

	const float x = position().x, screenWidth = the<Theatre>().visibleSize().width;
	// Only the edge ahead counts.
	const bool isOutside = isFaceLeft() ? x <= -MARGIN : x >= screenWidth + MARGIN;
	if(isOutside)
		state = AnimalState::OUT_OF_SCENE;
}

double Animal::getSpeed() const
{
	switch(state) {
	case AnimalState::FROZEN: return FROZEN_SPEED;
	case AnimalState::ESCAPE: return row.escape_speed;
	default: return row.move_speed;
	}
}

Rect Animal::getHitBox() const
{
	// The absolute value keeps the box positive even if the animal is mirrored by a negative
	// scale.
	const float width = mRes.mBoundingBoxX * std::abs(scaleX()), height = mRes.resHeight * std::abs(scaleY());
	return {position().x - width / 2, position().y, width, height};
}

bool Animal::beAttacked()
{
	if(!isAlive())
		return false;

	playHitEffect();
	hits++;
	// With a kill_count of 3, the first two hits make the animal flee and the third kills it.
	if(hits < row.kill_count) {
		startFleeing();
		return false;
	}
	// Set directly, because changeState would hide the ice: an animal killed while frozen fades
	// out inside it.
	state = AnimalState::KILLED;
	pauseAnimation();
	return true;
}

void Animal::playHitEffect()
{
	// The effect is created at the first hit and reused. A further hit starts its animation again.
	if(!hitEffect) {
		hitEffect = &addNew<Graph>(HIT_EFFECT);
		hitEffect->setScale(2, 2);
		hitEffect->setPosition(0, mRes.resHeight / 2);
		hitEffect->setDepth(2);
		hitEffect->onAnimationEnd = [this](const std::string &) { hitEffect->setVisible(false); };
		hitEffect->loadNow(); // at once, so that it shows in this frame
		return;
	}
	hitEffect->setVisible(true);
	hitEffect->runDefaultAnimation();
}

// The animal flees to the farther edge, and turns round if it has to.
void Animal::startFleeing()
{
	// A frozen animal stays frozen, but may still turn round below.
	if(state == AnimalState::NORMAL)
		changeState(AnimalState::ESCAPE);
	const float middle = the<Theatre>().visibleSize().width / 2, x = position().x;
	const bool runsToNearerEdge = isFaceLeft() ? x < middle : x > middle;
	if(runsToNearerEdge)
		reverseOrient();
}
