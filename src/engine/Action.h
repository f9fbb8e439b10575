#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <string>
#include <vector>

class Node;

// Something that a node does over time, such as moving to another place. An action begins in the tick after it was
// added to the node. Only then does it read the node's state, for example the position where a movement begins.
class Action {
public:
	virtual ~Action() = default;
	virtual void start(Node & /*node*/) {}
	// Advances by dt seconds. Returns a negative number while the action goes on. Once it has ended, returns how many
	// of the dt seconds it didn't need, so that the next action can use them.
	virtual double step(Node &node, double dt) = 0;

	int tag = 0;
};

using ActionPtr = std::unique_ptr<Action>;

// An action with a fixed duration. Its progress can be changed by an easing curve, see `ease`.
class Span : public Action {
public:
	explicit Span(double seconds) : seconds(seconds) {}
	void start(Node &node) override;
	double step(Node &node, double dt) override;
	virtual void at(Node &node, float share) = 0; // progress from 0 to 1
	virtual void begin(Node & /*node*/) {}

	const double seconds;

private:
	double passed = 0;
};

using SpanPtr = std::unique_ptr<Span>;

ActionPtr wait(double seconds);
ActionPtr waitUntil(std::function<bool()> holds); // takes no time if the condition already holds
ActionPtr call(std::function<void()> what);
ActionPtr show();
ActionPtr hide();
ActionPtr removeSelf();
SpanPtr blink(double seconds, int times);
SpanPtr moveTo(double seconds, Vec2 to);
SpanPtr moveBy(double seconds, Vec2 by);
SpanPtr scaleTo(double seconds, float x, float y);
inline SpanPtr scaleTo(double seconds, float both)
{
	return scaleTo(seconds, both, both);
}
SpanPtr rotateTo(double seconds, float degrees); // turns in the shorter direction
SpanPtr rotateBy(double seconds, float degrees);
SpanPtr fadeTo(double seconds, int opacity);
SpanPtr fadeIn(double seconds);
SpanPtr fadeOut(double seconds);
SpanPtr curveTo(double seconds, Vec2 control1, Vec2 control2, Vec2 end);
SpanPtr curveBy(double seconds, Vec2 control1, Vec2 control2, Vec2 end);
SpanPtr jumpTo(double seconds, Vec2 to, float height, int times);
SpanPtr shake(double seconds, float range); // moves around the node's position and ends there
SpanPtr playFrames(std::vector<std::string> frames, double secondsEach = 0.1); // only for sprites
// Calls a function in every tick with a number that changes steadily. For values that have no action of their own.
SpanPtr change(double seconds, float from, float to, std::function<void(float)> set);

ActionPtr sequenceOf(std::vector<ActionPtr> steps);
ActionPtr togetherOf(std::vector<ActionPtr> parts);
ActionPtr repeat(int times, ActionPtr what);
ActionPtr forever(ActionPtr what);

template <class... Parts> std::vector<ActionPtr> listOf(Parts... parts)
{
	std::vector<ActionPtr> list;
	(list.push_back(std::move(parts)), ...);
	return list;
}
template <class... Parts> ActionPtr sequence(Parts... parts)
{
	return sequenceOf(listOf(std::move(parts)...));
}
template <class... Parts> ActionPtr together(Parts... parts)
{
	return togetherOf(listOf(std::move(parts)...));
}

enum class Ease { linear, in, out, inOut, sineInOut, backIn, backOut, exponentialIn, bounceOut, elasticOut };

float eased(Ease how, float share, float rate = 2);
SpanPtr ease(Ease how, SpanPtr what, float rate = 2); // the exponent only matters for in, out and inOut
