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

// An action with a fixed duration. `ease` can make it speed up or slow down.
class TimedAction : public Action {
public:
	explicit TimedAction(double seconds) : seconds(seconds) {}
	void start(Node &node) override;
	double step(Node &node, double dt) override;
	virtual void applyProgress(Node &node, float progress) = 0; // progress from 0 to 1
	virtual void readStartState(Node & /*node*/) {}

	const double seconds;

private:
	double passedSeconds = 0;
};

using TimedActionPtr = std::unique_ptr<TimedAction>;

ActionPtr wait(double seconds);
ActionPtr waitUntil(std::function<bool()> condition); // takes no time if the condition already holds
ActionPtr call(std::function<void()> callback);
ActionPtr show();
ActionPtr hide();
ActionPtr removeSelf();
TimedActionPtr blink(double seconds, int times);
TimedActionPtr moveTo(double seconds, Vec2 to);
TimedActionPtr moveBy(double seconds, Vec2 by);
TimedActionPtr scaleTo(double seconds, float x, float y);
inline TimedActionPtr scaleTo(double seconds, float factor)
{
	return scaleTo(seconds, factor, factor);
}
TimedActionPtr rotateTo(double seconds, float degrees); // turns in the shorter direction
TimedActionPtr rotateBy(double seconds, float degrees);
TimedActionPtr fadeTo(double seconds, int opacity);
TimedActionPtr fadeIn(double seconds);
TimedActionPtr fadeOut(double seconds);
TimedActionPtr curveTo(double seconds, Vec2 control1, Vec2 control2, Vec2 end);
TimedActionPtr curveBy(double seconds, Vec2 control1, Vec2 control2, Vec2 end);
TimedActionPtr jumpTo(double seconds, Vec2 to, float height, int times);
TimedActionPtr shake(double seconds, float range); // moves around the node's position and ends there
TimedActionPtr playFrames(std::vector<std::string> frames, double secondsEach = 0.1); // only for sprites
// Calls a function in every tick with a number that changes steadily. For values that have no action of their own.
TimedActionPtr animateValue(double seconds, float from, float to, std::function<void(float)> setValue);

ActionPtr sequenceOf(std::vector<ActionPtr> steps);
ActionPtr parallelOf(std::vector<ActionPtr> actions);
ActionPtr repeat(int times, ActionPtr action);
ActionPtr forever(ActionPtr action);

template <class... Parts> std::vector<ActionPtr> actionList(Parts... actions)
{
	std::vector<ActionPtr> list;
	(list.push_back(std::move(actions)), ...);
	return list;
}
template <class... Parts> ActionPtr sequence(Parts... actions)
{
	return sequenceOf(actionList(std::move(actions)...));
}
template <class... Parts> ActionPtr parallel(Parts... actions)
{
	return parallelOf(actionList(std::move(actions)...));
}

enum class Ease { linear, in, out, inOut, sineInOut, backIn, backOut, exponentialIn, bounceOut, elasticOut };

float easedProgress(Ease curve, float progress, float exponent = 2);
// The exponent only matters for the curves in, out and inOut.
TimedActionPtr ease(Ease curve, TimedActionPtr action, float exponent = 2);
