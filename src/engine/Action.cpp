#include "engine/Action.h"
#include "engine/Sprite.h"
#include <utility>

namespace {
constexpr double CLOSE = 1e-6; // seconds; tolerance for rounding errors

struct Wait : Action {
	explicit Wait(double seconds) : seconds(seconds) {}
	void start(Node &) override { passed = 0; }
	double step(Node &, double dt) override
	{
		passed += dt;
		return passed >= seconds - CLOSE ? std::max(0.0, passed - seconds) : -1;
	}
	const double seconds;
	double passed = 0;
};

struct WaitUntil : Action {
	explicit WaitUntil(std::function<bool()> holds) : holds(std::move(holds)) {}
	double step(Node &, double dt) override { return holds() ? dt : -1; }
	const std::function<bool()> holds;
};

struct Call : Action {
	explicit Call(std::function<void(Node &)> what) : what(std::move(what)) {}
	double step(Node &node, double dt) override
	{
		what(node);
		return dt;
	}
	const std::function<void(Node &)> what;
};

// Changes a number or a position steadily from its current value to another.
template <class Value> struct Change : TimedAction {
	using Get = std::function<Value(Node &)>;
	using Set = std::function<void(Node &, Value)>;
	Change(double seconds, Get from, Get way, Set set)
		: TimedAction(seconds), from(std::move(from)), way(std::move(way)), set(std::move(set))
	{
	}
	void readStartState(Node &node) override
	{
		first = from(node);
		change = way(node);
	}
	void applyProgress(Node &node, float share) override { set(node, first + change * share); }
	const Get from, way;
	const Set set;
	Value first{}, change{};
};

struct Curve : TimedAction {
	Curve(double seconds, Vec2 c1, Vec2 c2, Vec2 end, bool relative)
		: TimedAction(seconds), points{c1, c2, end}, relative(relative)
	{
	}
	void readStartState(Node &node) override { first = node.position(); }
	void applyProgress(Node &node, float t) override
	{
		const Vec2 origin = relative ? first : Vec2{};
		const float u = 1 - t;
		node.setPosition(first * (u * u * u) + (origin + points[0]) * (3 * u * u * t) +
						 (origin + points[1]) * (3 * u * t * t) + (origin + points[2]) * (t * t * t));
	}
	const Vec2 points[3];
	const bool relative;
	Vec2 first;
};

struct Jump : TimedAction {
	Jump(double seconds, Vec2 to, float height, int times) : TimedAction(seconds), to(to), height(height), times(times)
	{
	}
	void readStartState(Node &node) override { first = node.position(); }
	void applyProgress(Node &node, float share) override
	{
		const float hop = std::fmod(share * times, 1.0f);
		node.setPosition(first + (to - first) * share + Vec2{0, height * 4 * hop * (1 - hop)});
	}
	const Vec2 to;
	const float height;
	const int times;
	Vec2 first;
};

struct Blink : TimedAction {
	Blink(double seconds, int times) : TimedAction(seconds), times(times) {}
	void readStartState(Node &node) override { before = node.visible(); }
	void applyProgress(Node &node, float share) override
	{
		node.setVisible(share >= 1 ? before : std::fmod(share * times, 1.0f) > 0.5f);
	}
	const int times;
	bool before = true;
};

struct Shake : TimedAction {
	Shake(double seconds, float range) : TimedAction(seconds), range(range) {}
	void readStartState(Node &node) override { rest = node.position(); }
	void applyProgress(Node &node, float share) override
	{
		// The node shakes nine times a second. x and y have different rates, so the path varies.
		const float turn = 9 * share * seconds * 6.28f;
		node.setPosition(share >= 1 ? rest : rest + Vec2{std::cos(turn * 1.6f), std::cos(turn)} * range);
	}
	const float range;
	Vec2 rest;
};

struct PlayFrames : TimedAction {
	PlayFrames(std::vector<std::string> frames, double each)
		: TimedAction(frames.size() * each), frames(std::move(frames))
	{
	}
	void readStartState(Node &) override { shown = frames.size(); }
	void applyProgress(Node &node, float share) override
	{
		const size_t now = std::min<size_t>(share * frames.size(), frames.size() - 1);
		auto *sprite = dynamic_cast<Sprite *>(&node);
		if(now != std::exchange(shown, now) && sprite && !frames.empty())
			sprite->setFrame(frames[now]);
	}
	const std::vector<std::string> frames;
	size_t shown = 0;
};

struct Eased : TimedAction {
	Eased(Ease how, TimedActionPtr what, float rate)
		: TimedAction(what->seconds), how(how), what(std::move(what)), rate(rate)
	{
	}
	void readStartState(Node &node) override { what->readStartState(node); }
	void applyProgress(Node &node, float share) override { what->applyProgress(node, easedProgress(how, share, rate)); }
	const Ease how;
	const TimedActionPtr what;
	const float rate;
};

struct Sequence : Action {
	explicit Sequence(std::vector<ActionPtr> steps) : steps(std::move(steps)) {}
	void start(Node &) override { now = 0, entered = false; }
	double step(Node &node, double dt) override
	{
		while(now < steps.size()) {
			if(!entered) {
				entered = true;
				steps[now]->start(node);
			}
			dt = steps[now]->step(node, dt);
			if(dt < 0 || node.isCurrentActionStopped())
				return dt;
			now++;
			entered = false;
		}
		return dt;
	}
	std::vector<ActionPtr> steps;
	size_t now = 0;
	bool entered = false;
};

struct Together : Action {
	explicit Together(std::vector<ActionPtr> parts) : parts(std::move(parts)) {}
	void start(Node &node) override
	{
		over.assign(parts.size(), false);
		for(auto &part : parts)
			part->start(node);
	}
	double step(Node &node, double dt) override
	{
		double left = dt;
		bool runs = false;
		for(size_t i = 0; i < parts.size(); i++) {
			if(over[i] || node.isCurrentActionStopped())
				continue;
			const double rest = parts[i]->step(node, dt);
			over[i] = rest >= 0;
			runs = runs || rest < 0;
			left = std::min(left, rest);
		}
		return runs ? -1 : left;
	}
	std::vector<ActionPtr> parts;
	std::vector<bool> over;
};

struct Repeat : Action {
	Repeat(int times, ActionPtr what) : times(times), what(std::move(what)) {}
	void start(Node &node) override
	{
		passes = 0;
		fresh = true;
		if(times == 0)
			return;
		what->start(node);
		fresh = false;
	}
	// Each repetition takes at least one tick, even if the action is shorter. If a repetition ends before the tick is
	// over, the next one gets the remaining time.
	double step(Node &node, double dt) override
	{
		if(times == 0)
			return dt;
		if(fresh)
			what->start(node);
		fresh = false;
		const double left = what->step(node, dt + over);
		over = 0;
		if(left < 0)
			return -1;
		fresh = true;
		if(times > 0 && ++passes >= times)
			return left;
		over = std::min(left, dt);
		return -1;
	}
	const int times; // negative: forever
	const ActionPtr what;
	int passes = 0;
	double over = 0;
	bool fresh = true;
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
	const bool over = passedSeconds >= seconds - CLOSE;
	applyProgress(node, over ? 1 : passedSeconds / seconds);
	return over ? std::max(0.0, passedSeconds - seconds) : -1;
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
		[](Node &node, Vec2 at) { node.setPosition(at); });
}

TimedActionPtr moveBy(double seconds, Vec2 by)
{
	return std::make_unique<Change<Vec2>>(
		seconds, [](Node &node) { return node.position(); }, [by](Node &) { return by; },
		[](Node &node, Vec2 at) { node.setPosition(at); });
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
		[](Node &node, Vec2 at) { node.setScale(at.x, at.y); });
}

TimedActionPtr rotateTo(double seconds, float degrees)
{
	return std::make_unique<Change<float>>(
		seconds, [](Node &node) { return node.rotation(); },
		[degrees](Node &node) { return std::remainder(degrees - node.rotation(), 360.0f); },
		[](Node &node, float at) { node.setRotation(at); });
}

TimedActionPtr rotateBy(double seconds, float degrees)
{
	return std::make_unique<Change<float>>(
		seconds, [](Node &node) { return node.rotation(); }, [degrees](Node &) { return degrees; },
		[](Node &node, float at) { node.setRotation(at); });
}

TimedActionPtr fadeTo(double seconds, int opacity)
{
	return std::make_unique<Change<float>>(
		seconds, [](Node &node) { return float(node.opacity()); },
		[opacity](Node &node) { return float(opacity - node.opacity()); },
		[](Node &node, float at) { node.setOpacity(std::lround(at)); });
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
	return std::make_unique<Change<float>>(
		seconds, [from](Node &) { return from; }, [=](Node &) { return to - from; },
		[setValue = std::move(setValue)](Node &, float at) { setValue(at); });
}

ActionPtr sequenceOf(std::vector<ActionPtr> steps)
{
	return std::make_unique<Sequence>(std::move(steps));
}
ActionPtr parallelOf(std::vector<ActionPtr> actions)
{
	return std::make_unique<Together>(std::move(actions));
}
ActionPtr repeat(int times, ActionPtr action)
{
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
	constexpr float PI = 3.14159265f, PULL = 1.70158f; // PULL makes `backIn` and `backOut` overshoot by a tenth
	if(t <= 0 || t >= 1)
		return std::clamp(t, 0.0f, 1.0f);
	const float u = t - 1;
	switch(curve) {
	case Ease::linear: return t;
	case Ease::in: return std::pow(t, exponent);
	case Ease::out: return std::pow(t, 1 / exponent);
	case Ease::inOut: return t < 0.5f ? 0.5f * std::pow(2 * t, exponent) : 1 - 0.5f * std::pow(2 * (1 - t), exponent);
	case Ease::sineInOut: return (1 - std::cos(PI * t)) / 2;
	case Ease::backIn: return t * t * ((PULL + 1) * t - PULL);
	case Ease::backOut: return u * u * ((PULL + 1) * u + PULL) + 1;
	case Ease::exponentialIn: return std::pow(2.0f, 10 * u);
	case Ease::bounceOut: {
		constexpr float K = 7.5625f, D = 2.75f;
		const float starts[] = {0, 1.5f, 2.25f, 2.625f}, floors[] = {0, 0.75f, 0.9375f, 0.984375f};
		const int hop = t < 1 / D ? 0 : t < 2 / D ? 1 : t < 2.5f / D ? 2 : 3;
		const float s = t - starts[hop] / D;
		return K * s * s + floors[hop];
	}
	case Ease::elasticOut: {
		constexpr float PERIOD = 0.6f;
		return std::pow(2.0f, -10 * t) * std::sin((t - PERIOD / 4) * 2 * PI / PERIOD) + 1;
	}
	}
	return t;
}
