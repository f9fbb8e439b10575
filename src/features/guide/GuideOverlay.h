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
	void showStep(const Rect &hole, const GuideStep &step, bool forced, std::function<void()> onTapped);
	void hide();
	Rect getHighlightedArea() const; // empty while no step is shown
	bool isLampKeeperSpeaking() const { return !keeper.expired(); }

private:
	void blockTouchesOutside(const Rect &hole);
	void listenToTouches(const Rect &hole, bool forced, std::function<void()> onTapped);
	void hideTexts();
	void darkenAround(const Rect &hole);
	void showFinger(const Rect &hole, bool isSliding);
	void showText(const Rect &hole, const GuideWords &words, bool isHint);
	void showLampKeeper(const Rect &hole, const std::string &textKey);
	void playVoice(const std::string &textKey);

	std::shared_ptr<Node> root; // added to the stage, which may be destroyed before this object
	// Texts that disappear with the next touch outside the hole, because they may cover what the player wants to tap.
	std::weak_ptr<Node> keeper, hint;
	Rect highlightedArea;
	int touchesOutside = 0; // consecutive touches outside the hole, not reset between steps
	int voiceSound = 0;
};
