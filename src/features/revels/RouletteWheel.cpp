/*
 * Animates the wheel by two independent clocks: a timer that moves the pointer in steps taken from
 * WheelSpin, and looping actions on the lamps' node. Each step sets the pointer, spreads the trail
 * behind it and, when the pointer has entered another field, lets that field grow and plays a
 * tick. A completed turn takes the lamps from `run` to `cheer`, which falls back to `rest` by
 * itself.
 */
#include "features/revels/RouletteWheel.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "features/revels/Revels.h"
#include "features/revels/WheelSpin.h"

namespace {
using LampPattern = RouletteWheel::LampPattern;

// At step 5 of `run`, lamps 1, 5, 9 and 13 are lit, at step 6 lamps 2, 6, 10 and 14. The lamp
// count is a multiple of the distance, so the gaps stay even all around the wheel.
bool isLampLit(LampPattern pattern, int lamp, int step)
{
	constexpr int DISTANCE = 4; // between the lit lamps while they run around the wheel
	switch(pattern) {
	case LampPattern::rest: return (lamp + step) % 2 == 0;
	case LampPattern::run: return (lamp - step % DISTANCE + DISTANCE) % DISTANCE == 0;
	case LampPattern::cheer: return step % 2 == 0;
	}
	return false;
}

double getLampStepSeconds(LampPattern pattern)
{
	switch(pattern) {
	case LampPattern::rest: return 0.6;
	case LampPattern::run: return 0.05;
	case LampPattern::cheer: return 0.14;
	}
	return 0;
}
}

RouletteWheel::RouletteWheel(const Parts &parts) : parts(parts)
{
	createLamps();
	setLampPattern(LampPattern::rest);
}

void RouletteWheel::createLamps()
{
	constexpr int LAMP_COUNT = 16;
	constexpr float RADIUS = 247, ANGLE_PER_LAMP = 2 * M_PI / LAMP_COUNT;
	for(int i = 0; i < LAMP_COUNT; i++) {
		// The half step puts the first lamps at 11.25 and 33.75 degrees, so none lies at the
		// middle of a field, which is a multiple of 45.
		const float angle = (i + 0.5f) * ANGLE_PER_LAMP;
		auto &lamp = parts.lamps.addNew<Sprite>("revels_light.png");
		lamp.setPosition(RADIUS * std::sin(angle), RADIUS * std::cos(angle));
	}
}

void RouletteWheel::setLampPattern(LampPattern pattern)
{
	constexpr double CHEER_SECONDS = 2;
	Node &lampsNode = parts.lamps;
	// Also drops the delayed return to `rest` of an earlier cheer, which would otherwise end the
	// new pattern.
	lampsNode.stopActions();

	const auto showNextStep = [pattern, &lampsNode, step = 0]() mutable {
		step++;
		const auto lamps = lampsNode.children();
		for(int i = 0; i < std::ssize(lamps); i++)
			lamps[i]->setVisible(isLampLit(pattern, i, step));
	};
	lampsNode.run(forever(sequence(call(showNextStep), wait(getLampStepSeconds(pattern)))));
	if(pattern == LampPattern::cheer)
		lampsNode.run(sequence(wait(CHEER_SECONDS), call([this] { setLampPattern(LampPattern::rest); })));
}

// ---------------------------------------------------------------- the pointer

void RouletteWheel::turnToField(int field, std::function<void()> onStopped)
{
	constexpr double TICK_SECONDS = 0.01;
	setLampPattern(LampPattern::run);

	const WheelSpin newSpin(parts.pointer.rotation(), field);
	turnTimer = the<Timers>().every(TICK_SECONDS, [=, this, spin = newSpin](double seconds) mutable {
		const bool isTurning = spin.tick(seconds);
		setPointerAngle(spin.getDegrees(), isTurning ? spin.getLastStepDegrees() : 0);
		if(isTurning)
			return;

		turnTimer.stop();
		setLampPattern(LampPattern::cheer);
		the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
		onStopped();
	});
}

void RouletteWheel::resetPointer()
{
	cancelTurn();
	setPointerAngle(0, 0);
	setLampPattern(LampPattern::rest);
}

void RouletteWheel::setPointerAngle(float degrees, float lastStepDegrees)
{
	constexpr float MIN_STEP_WITH_TRAIL = 8;
	parts.pointer.setRotation(degrees);
	const auto trail = parts.trail.children();
	for(size_t i = 0; i < trail.size(); i++) {
		trail[i]->setVisible(lastStepDegrees > MIN_STEP_WITH_TRAIL);
		// With three trail nodes and a step of 40 degrees, they lag by 10, 20 and 30 degrees.
		trail[i]->setRotation(degrees - lastStepDegrees * (i + 1) / (trail.size() + 1));
	}

	const int field = WheelSpin::getFieldAt(degrees);
	// A step of 50 degrees is wider than a field, so a fast pointer can skip fields. The initial 0
	// matches no field, so the first call counts as a new one.
	const bool isNewField = field != fieldAtPointer;
	fieldAtPointer = field;
	if(isNewField)
		onFieldPassed(field);
}

// The field grows for a moment.
void RouletteWheel::onFieldPassed(int field)
{
	constexpr float GROWTH = 1.16f;
	constexpr double SHRINK_SECONDS = 0.25;
	Node &fieldNode = parts.fields.requireChild<Node>(field);
	fieldNode.stopActions();
	fieldNode.setScale(GROWTH);
	fieldNode.run(scaleTo(SHRINK_SECONDS, 1));
	// The trail's parent node runs no actions here, so it can measure the pause between clicks.
	playTickSound(parts.trail);
}
