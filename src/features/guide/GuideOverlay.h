#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <string>

class Node;
struct GuideStep;
struct GuideWords;

constexpr int GUIDE_FINGER = 200; // id of an effect

// Draws a step: the highlighted control, a finger that taps it, and a short text.
class GuideOverlay {
public:
	~GuideOverlay();

	// `hole` is the area of the control, in world coordinates. In a forced guide everything else is dark and can't be
	// touched. The callback is called after a tap inside the hole; the control receives that tap, too.
	void show(const Rect &hole, const GuideStep &step, bool forced, std::function<void()> tapped);
	void hide();
	Rect hole() const; // empty while no step is shown
	bool speaks() const { return !keeper.expired(); }

private:
	void listen(const Rect &hole, bool forced, std::function<void()> tapped);
	void darken(const Rect &hole);
	void point(const Rect &hole, bool slides);
	void say(const Rect &hole, const GuideWords &words, bool isHint);
	void letKeeperSpeak(const Rect &hole, const std::string &key);

	std::shared_ptr<Node> root; // added to the stage, which may be destroyed before this object
	// Texts that disappear with the next touch outside the hole, because they may cover what the player wants to tap.
	std::weak_ptr<Node> keeper, hint;
	Rect at;
	int outside = 0; // consecutive touches outside the hole, not reset between steps
	int voice = 0;
};
