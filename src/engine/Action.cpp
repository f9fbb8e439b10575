/*
 * Builds the actions that nodes run and advances them tick by tick. The factory functions wrap
 * small action types: start prepares one, then step gets the seconds of a tick until it returns a
 * number that isn't negative. That number is the time left over, which a sequence hands to its
 * next step, so a chain loses no time at the borders. Timed actions turn passed seconds into
 * progress and leave the effect to applyProgress, which lets `ease` bend that progress. Repeat
 * starts the same action again, so running state has to be set back in start.
 */
#include "engine/Action.h"
#include "engine/Sprite.h"
#include <optional>
#include <utility>

namespace {
// Added ticks can fall just short of a duration: ten times 0.1 gives slightly less than 1, and a
// wait of 1 second would need an eleventh tick without this.
constexpr double ROUNDING_TOLERANCE = 1e-6; // seconds

struct Wait : Action {
	explicit Wait(double seconds) : seconds(seconds) {}
	void start(Node &) override { passedSeconds = 0; }
	double step(Node &, double dt) override
	{
		passedSeconds += dt;
		if(passedSeconds < seconds - ROUNDING_TOLERANCE)
			return -1;
		// If the tolerance ended the wait, the difference can be just below 0. The max is needed
		// because a negative result would mean that the wait goes on.
		return std::max(0.0, passedSeconds - seconds);
	}

	const double seconds;
	double passedSeconds = 0;
};

struct WaitUntil : Action {
	explicit WaitUntil(std::function<bool()> condition) : condition(std::move(condition)) {}
	// Checks the condition once per step. As soon as it holds, the whole dt goes to the next
	// action.
	double step(Node &, double dt) override { return condition() ? dt : -1; }
	const std::function<bool()> condition;
};

struct Call : Action {
	explicit Call(std::function<void(Node &)> callback) : callback(std::move(callback)) {}
	double step(Node &node, double dt) override
	{
		// Runs before the result is returned, so a callback that stops the action has done so by
		// the time Sequence or Parallel checks for it.
		callback(node);
		return dt;
	}

	const std::function<void(Node &)> callback;
};

// Changes a number or a position steadily from its current value to another.
template <class Value> struct Change : TimedAction {
	using Getter = std::function<Value(Node &)>;
	using Setter = std::function<void(Node &, Value)>;
	Change(double seconds, Getter getStartValue, Getter getDifference, Setter setValue)
		: TimedAction(seconds), getStartValue(std::move(getStartValue)), getDifference(std::move(getDifference)),
		  setValue(std::move(setValue))
	{
	}

	// Both values are read before the first change to the node. moveTo relies on this, since its
	// difference is counted from the same position as the start value.
	void readStartState(Node &node) override
	{
		startValue = getStartValue(node);
		difference = getDifference(node);
	}

	// Sets the value from the start state instead of adding a bit per tick, so rounding errors
	// don't pile up. Changes made to the same property meanwhile are overwritten: two moveBy
	// actions at once don't add up, the one that steps last wins.
	void applyProgress(Node &node, float progress) override { setValue(node, startValue + difference * progress); }
	const Getter getStartValue, getDifference;
	const Setter setValue;
	Value startValue{}, difference{};
};

// Moves a node along a cubic Bézier curve. If `isRelative` is true, the three points count from the node's position.
struct Curve : TimedAction {
	Curve(double seconds, Vec2 control1, Vec2 control2, Vec2 end, bool isRelative)
		: TimedAction(seconds), control1(control1), control2(control2), end(end), isRelative(isRelative)
	{
	}

	void readStartState(Node &node) override { start = node.position(); }
	void applyProgress(Node &node, float t) override
	{
		// `start` is absolute in both cases, so the origin is added to the other three points
		// alone. The four weights add up to 1: at t = 0.5 they are 0.125, 0.375, 0.375 and 0.125.
		const Vec2 origin = isRelative ? start : Vec2{};
		const float u = 1 - t;
		node.setPosition(start * (u * u * u) + (origin + control1) * (3 * u * u * t) +
						 (origin + control2) * (3 * u * t * t) + (origin + end) * (t * t * t));
	}

	const Vec2 control1, control2, end;
	const bool isRelative;
	Vec2 start;
};

struct Jump : TimedAction {
	Jump(double seconds, Vec2 end, float height, int times)
		: TimedAction(seconds), end(end), height(height), times(times)
	{
	}

	void readStartState(Node &node) override { startPosition = node.position(); }
	void applyProgress(Node &node, float progress) override
	{
		const Vec2 groundPosition = startPosition + (end - startPosition) * progress;
		// Progress within the current jump. With two jumps, progress 0.25 gives 0.5, the top,
		// where the next line yields 4 * 0.5 * 0.5 = 1 times the height. At progress 1 it is 0, so
		// the node lands on the ground.
		const float jumpProgress = std::fmod(progress * times, 1.0f);
		const float currentHeight = height * 4 * jumpProgress * (1 - jumpProgress); // a parabola
		node.setPosition(groundPosition + Vec2{0, currentHeight});
	}

	const Vec2 end;
	const float height;
	const int times;
	Vec2 startPosition;
};

struct Blink : TimedAction {
	Blink(double seconds, int times) : TimedAction(seconds), times(times) {}
	void readStartState(Node &node) override { wasVisible = node.visible(); }
	void applyProgress(Node &node, float progress) override
	{
		const bool isSecondHalfOfBlink = std::fmod(progress * times, 1.0f) > 0.5f;
		// A blink hides the node first and shows it in its second half. At the end fmod gives 0,
		// which would leave the node hidden, so the visibility from the start is restored instead.
		node.setVisible(progress >= 1 ? wasVisible : isSecondHalfOfBlink);
	}

	const int times;
	bool wasVisible = true;
};

struct Shake : TimedAction {
	Shake(double seconds, float range) : TimedAction(seconds), range(range) {}
	void readStartState(Node &node) override { restingPosition = node.position(); }
	void applyProgress(Node &node, float progress) override
	{
		// The cosines below don't end at 0, so without this step the node would stay beside its
		// resting position.
		if(progress >= 1) {
			node.setPosition(restingPosition);
			return;
		}
		// The node shakes nine times a second. x and y have different rates, so the path varies.
		const float angle = 9 * progress * seconds * 6.28f;
		node.setPosition(restingPosition + Vec2{std::cos(angle * 1.6f), std::cos(angle)} * range);
	}

	const float range;
	Vec2 restingPosition;
};

struct PlayFrames : TimedAction {
	// The base class is initialised before the members, so the size is read before the frames are
	// moved away.
	PlayFrames(std::vector<std::string> frames, double secondsEach)
		: TimedAction(frames.size() * secondsEach), frames(std::move(frames))
	{
	}

	void readStartState(Node &) override { shownIndex.reset(); }
	void applyProgress(Node &node, float progress) override
	{
		// With four frames, progress 0.5 gives index 2, and progress 1 would give 4, so it is
		// capped at 3. Without frames, size() - 1 wraps around to a huge number and the index is
		// 0, which is why the access below checks for an empty list.
		const size_t newIndex = std::min<size_t>(progress * frames.size(), frames.size() - 1);
		// An empty optional differs from any index, so the first frame is set even though its
		// index is 0.
		const bool isNewFrame = newIndex != shownIndex;
		shownIndex = newIndex;

		auto *sprite = dynamic_cast<Sprite *>(&node);
		if(isNewFrame && sprite && !frames.empty())
			sprite->setFrame(frames[newIndex]);
	}

	const std::vector<std::string> frames;
	std::optional<size_t> shownIndex; // empty until the first frame is shown
};

// Keeps the time itself and uses the inner action just for its start state and its effect. The
// inner action's own start and step aren't called.
struct Eased : TimedAction {
	Eased(Ease curve, TimedActionPtr action, float exponent)
		: TimedAction(action->seconds), curve(curve), action(std::move(action)), exponent(exponent)
	{
	}

	void readStartState(Node &node) override { action->readStartState(node); }
	void applyProgress(Node &node, float progress) override
	{
		// The back and elastic curves can pass on progress below 0 or above 1. A movement with
		// backOut therefore goes past its target before it settles.
		action->applyProgress(node, easedProgress(curve, progress, exponent));
	}

	const Ease curve;
	const TimedActionPtr action;
	const float exponent;
};

// The place of a ball that falls from 0 to the ground at 1. It then bounces three times, each time less high.
float bounceProgress(float t)
{
	constexpr float DURATION = 2.75f; // the times below count from 0 to this value
	const auto parabola = [t](float middle, float minimum) {
		// This is 2.75 squared, so the pieces meet at height 1, the ground. At t = 1 / 2.75 the
		// first parabola gives 1, and the second gives 0.5 * 0.5 + 0.75 = 1. A minimum of 0.75
		// means that the ball rises by a quarter of the height.
		constexpr float STEEPNESS = 7.5625f;
		const float distance = t - middle / DURATION;
		return STEEPNESS * distance * distance + minimum;
	};
	if(t < 1 / DURATION)
		return parabola(0, 0);
	if(t < 2 / DURATION)
		return parabola(1.5f, 0.75f);
	if(t < 2.5f / DURATION)
		return parabola(2.25f, 0.9375f);
	return parabola(2.625f, 0.984375f);
}

// Runs its steps one after another. Several can end within one tick, and an empty sequence takes
// no time.
struct Sequence : Action {
	explicit Sequence(std::vector<ActionPtr> steps) : steps(std::move(steps)) {}
	void start(Node &) override
	{
		currentIndex = 0;
		isCurrentStarted = false;
	}

	double step(Node &node, double dt) override
	{
		while(currentIndex < steps.size()) {
			if(!isCurrentStarted) {
				isCurrentStarted = true;
				// A step is started when its turn comes, not with the sequence. A moveTo therefore
				// begins at the place where the steps before it have left the node.
				steps[currentIndex]->start(node);
			}
			// What a step leaves over is the time of the next one: if dt is 0.1 and a wait still
			// needs 0.04, the next step gets 0.06.
			dt = steps[currentIndex]->step(node, dt);
			// A step may have stopped this action, for example through a callback. The steps after
			// it must not run then.
			if(dt < 0 || node.isCurrentActionStopped())
				return dt;
			currentIndex++;
			isCurrentStarted = false;
		}
		return dt;
	}

	std::vector<ActionPtr> steps;
	size_t currentIndex = 0;
	bool isCurrentStarted = false;
};

struct Parallel : Action {
	explicit Parallel(std::vector<ActionPtr> actions) : actions(std::move(actions)) {}
	void start(Node &node) override
	{
		hasEnded.assign(actions.size(), false);
		// Starts all actions before the first step, so they read the node's state before one of
		// them changes it.
		for(auto &action : actions)
			action->start(node);
	}

	double step(Node &node, double dt) override
	{
		double unusedSeconds = dt;
		bool isAnyRunning = false;
		for(size_t i = 0; i < actions.size(); i++) {
			// An action that has ended must not be stepped again, otherwise a call would repeat
			// its callback in each tick until the longest action is over.
			if(hasEnded[i] || node.isCurrentActionStopped())
				continue;
			const double result = actions[i]->step(node, dt);
			hasEnded[i] = result >= 0;
			isAnyRunning = isAnyRunning || result < 0;
			// The action that ends last decides: with 0.06 and 0.02 seconds left over, the result
			// is 0.02. A negative value from a running action doesn't get out, since -1 is
			// returned in that case.
			unusedSeconds = std::min(unusedSeconds, result);
		}
		return isAnyRunning ? -1 : unusedSeconds;
	}

	std::vector<ActionPtr> actions;
	std::vector<bool> hasEnded;
};

struct Repeat : Action {
	Repeat(int times, ActionPtr action) : times(times), action(std::move(action)) {}
	void start(Node &node) override
	{
		completedTimes = 0;
		mustStart = true;
		// With 0 repetitions the action isn't even started, and step passes the whole dt on.
		if(times == 0)
			return;
		action->start(node);
		mustStart = false;
	}

	// Each repetition takes at least one tick, even if the action is shorter. If a repetition ends before the tick is
	// over, the next one gets the remaining time.
	double step(Node &node, double dt) override
	{
		if(times == 0)
			return dt;

		if(mustStart)
			action->start(node);
		mustStart = false;
		// Includes what the last repetition left over. With a wait of 0.25 and ticks of 0.1, the
		// third tick leaves 0.05, so the next repetition begins with 0.15.
		const double unusedSeconds = action->step(node, dt + secondsFromLastTick);
		secondsFromLastTick = 0;
		if(unusedSeconds < 0)
			return -1;

		mustStart = true;
		if(times > 0) {
			completedTimes++;
			if(completedTimes >= times)
				return unusedSeconds;
		}
		// Limited to one tick. A repeated call uses no time and returns all it was given, so
		// without the limit the carried time would grow by dt in every tick.
		secondsFromLastTick = std::min(unusedSeconds, dt);
		return -1;
	}

	const int times; // negative: forever
	const ActionPtr action;
	int completedTimes = 0;
	double secondsFromLastTick = 0;
	bool mustStart = true;
};
}

void TimedAction::start(Node &node)
{
	passedSeconds = 0;
	readStartState(node);
}

double TimedAction::step(Node &node, double dt)
{
	passedSeconds += dt;
	const bool hasEnded = passedSeconds >= seconds - ROUNDING_TOLERANCE;
	// Passes exactly 1 at the end, so the effect doesn't stop short through rounding. A duration
	// of 0 ends in the first step and doesn't reach the division.
	applyProgress(node, hasEnded ? 1 : passedSeconds / seconds);
	return hasEnded ? std::max(0.0, passedSeconds - seconds) : -1;
}

ActionPtr wait(double seconds)
{
	return std::make_unique<Wait>(seconds);
}

ActionPtr waitUntil(std::function<bool()> condition)
{
	return std::make_unique<WaitUntil>(std::move(condition));
}

ActionPtr call(std::function<void()> callback)
{
	return std::make_unique<Call>([callback = std::move(callback)](Node &) { callback(); });
}

ActionPtr show()
{
	return std::make_unique<Call>([](Node &node) { node.setVisible(true); });
}

ActionPtr hide()
{
	return std::make_unique<Call>([](Node &node) { node.setVisible(false); });
}

ActionPtr removeSelf()
{
	return std::make_unique<Call>([](Node &node) { node.remove(); });
}

TimedActionPtr blink(double seconds, int times)
{
	return std::make_unique<Blink>(seconds, times);
}

TimedActionPtr moveTo(double seconds, Vec2 to)
{
	return std::make_unique<Change<Vec2>>(
		seconds, [](Node &node) { return node.position(); }, [to](Node &node) { return to - node.position(); },
		[](Node &node, Vec2 position) { node.setPosition(position); });
}

TimedActionPtr moveBy(double seconds, Vec2 by)
{
	return std::make_unique<Change<Vec2>>(
		seconds, [](Node &node) { return node.position(); }, [by](Node &) { return by; },
		[](Node &node, Vec2 position) { node.setPosition(position); });
}

TimedActionPtr scaleTo(double seconds, float x, float y)
{
	return std::make_unique<Change<Vec2>>(
		seconds,
		[](Node &node) {
			return Vec2{node.scaleX(), node.scaleY()};
		},
		[x, y](Node &node) {
			return Vec2{x - node.scaleX(), y - node.scaleY()};
		},
		[](Node &node, Vec2 scale) { node.setScale(scale.x, scale.y); });
}

TimedActionPtr rotateTo(double seconds, float degrees)
{
	return std::make_unique<Change<float>>(
		seconds, [](Node &node) { return node.rotation(); },
		[degrees](Node &node) { return std::remainder(degrees - node.rotation(), 360.0f); },
		[](Node &node, float rotation) { node.setRotation(rotation); });
}

TimedActionPtr rotateBy(double seconds, float degrees)
{
	// The angle isn't reduced, so 720 degrees make two full turns.
	return std::make_unique<Change<float>>(
		seconds, [](Node &node) { return node.rotation(); }, [degrees](Node &) { return degrees; },
		[](Node &node, float rotation) { node.setRotation(rotation); });
}

TimedActionPtr fadeTo(double seconds, int opacity)
{
	// Calculates in float and rounds when the opacity is set: halfway from 0 to 255 is 127.5,
	// which is set as 128.
	return std::make_unique<Change<float>>(
		seconds, [](Node &node) { return float(node.opacity()); },
		[opacity](Node &node) { return float(opacity - node.opacity()); },
		[](Node &node, float newOpacity) { node.setOpacity(std::lround(newOpacity)); });
}

TimedActionPtr fadeIn(double seconds)
{
	return fadeTo(seconds, 255);
}

TimedActionPtr fadeOut(double seconds)
{
	return fadeTo(seconds, 0);
}

TimedActionPtr curveTo(double seconds, Vec2 control1, Vec2 control2, Vec2 end)
{
	return std::make_unique<Curve>(seconds, control1, control2, end, false);
}

TimedActionPtr curveBy(double seconds, Vec2 control1, Vec2 control2, Vec2 end)
{
	return std::make_unique<Curve>(seconds, control1, control2, end, true);
}

TimedActionPtr jumpTo(double seconds, Vec2 to, float height, int times)
{
	return std::make_unique<Jump>(seconds, to, height, times);
}

TimedActionPtr shake(double seconds, float range)
{
	return std::make_unique<Shake>(seconds, range);
}

TimedActionPtr playFrames(std::vector<std::string> frames, double secondsEach)
{
	return std::make_unique<PlayFrames>(std::move(frames), secondsEach);
}

TimedActionPtr animateValue(double seconds, float from, float to, std::function<void(float)> setValue)
{
	// Neither reads nor changes the node, which just supplies the ticks.
	return std::make_unique<Change<float>>(
		seconds, [from](Node &) { return from; }, [=](Node &) { return to - from; },
		[setValue = std::move(setValue)](Node &, float value) { setValue(value); });
}

ActionPtr sequenceOf(std::vector<ActionPtr> steps)
{
	return std::make_unique<Sequence>(std::move(steps));
}

ActionPtr parallelOf(std::vector<ActionPtr> actions)
{
	return std::make_unique<Parallel>(std::move(actions));
}

ActionPtr repeat(int times, ActionPtr action)
{
	// Repeat takes a negative number as forever, so a negative count is turned into no repetition
	// here.
	return std::make_unique<Repeat>(std::max(0, times), std::move(action));
}

ActionPtr forever(ActionPtr action)
{
	return std::make_unique<Repeat>(-1, std::move(action));
}

TimedActionPtr ease(Ease curve, TimedActionPtr action, float exponent)
{
	return std::make_unique<Eased>(curve, std::move(action), exponent);
}

float easedProgress(Ease curve, float t, float exponent)
{
	constexpr float PI = 3.14159265f;
	constexpr float OVERSHOOT = 1.70158f; // makes `backIn` and `backOut` overshoot by a tenth
	// Not all formulas meet 0 and 1 exactly at the ends: exponentialIn would give about 0.001 at t
	// = 0. Values outside the range are clamped too.
	if(t <= 0 || t >= 1)
		return std::clamp(t, 0.0f, 1.0f);

	const float u = t - 1;
	switch(curve) {
	case Ease::linear: return t;
	case Ease::in: return std::pow(t, exponent);
	case Ease::out: return std::pow(t, 1 / exponent);
	// Two mirrored halves that meet at 0.5. With exponent 2, t = 0.25 gives 0.125 and t = 0.75
	// gives 0.875.
	case Ease::inOut: return t < 0.5f ? 0.5f * std::pow(2 * t, exponent) : 1 - 0.5f * std::pow(2 * (1 - t), exponent);
	case Ease::sineInOut: return (1 - std::cos(PI * t)) / 2;
	case Ease::backIn: return t * t * ((OVERSHOOT + 1) * t - OVERSHOOT);
	case Ease::backOut: return u * u * ((OVERSHOOT + 1) * u + OVERSHOOT) + 1;
	case Ease::exponentialIn: return std::pow(2.0f, 10 * u);
	case Ease::bounceOut: return bounceProgress(t);
	case Ease::elasticOut: {
		constexpr float PERIOD = 0.6f;
		// A sine around 1 whose swing shrinks as t grows. It reaches 1 first at t = 0.15, a
		// quarter of the period, and is at 1.125 at t = 0.3.
		return std::pow(2.0f, -10 * t) * std::sin((t - PERIOD / 4) * 2 * PI / PERIOD) + 1;
	}
	}
	return t;
}
