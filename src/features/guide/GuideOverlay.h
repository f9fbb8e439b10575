#pragma once
#include "engine/Geometry.h"
#include <functional>
#include <memory>
#include <string>

class Node;
struct GuideStep;
struct GuideWords;

constexpr int GUIDE_FINGER = 200; // a figure

// What the player sees of a step: the control in the light, a finger that taps it, and a few words.
class GuideOverlay {
public:
	~GuideOverlay();

	// The hole is in the world. Of a forced guide the rest is dark and can't be touched. `tapped` is called when a
	// finger has used what lies in the hole, which hears it too.
	void show(const Rect &hole, const GuideStep &step, bool forced, std::function<void()> tapped);
	void hide();
	Rect hole() const; // empty while nothing shows
	bool speaks() const { return !keeper.expired(); }

private:
	void listen(const Rect &hole, bool forced, std::function<void()> tapped);
	void darken(const Rect &hole);
	void point(const Rect &hole, bool slides);
	void say(const Rect &hole, const GuideWords &words, bool isHint);
	void letKeeperSpeak(const Rect &hole, const std::string &key);

	std::shared_ptr<Node> root; // on the stage, which may go before
	std::weak_ptr<Node> keeper, hint; // whose words go with the next touch elsewhere: they may cover what he wants
	Rect at;
	int outside = 0; // touches in a row, of all steps
	int voice = 0;
};
