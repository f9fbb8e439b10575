#pragma once
#include "engine/Theatre.h"
#include <memory>

class Node;

// A tap is unwanted if the screen has just changed, and the player hasn't seen that yet. It would hit something else:
// the next mail, a more expensive offer, or a button that reverses the first tap. There are two kinds:
// - a double tap: its first tap changes the screen, and the second one follows at once
// - an impatient tap: repeats the last one because nothing has happened yet, for instance on a slow connection; the
//   reply changes the screen just before

// Blocks all touches for everything behind the node, for as long as the node exists.
void blockTouchesBehind(Node &node);

// The next two functions ignore taps on the node for a moment, but only near the player's last tap.
void ignoreDoubleTap(Node &node); // call it when a tap has opened or closed something
void ignoreImpatientTap(Node &node); // call it when a reply has arrived, or something has finished loading

// Whether the last tap was an impatient one: in the same place as the one before, and soon after it.
bool isLastTapImpatient();

// For buttons that the second tap of a double tap must not press again.
//
//	onButton("onBuy", [this, taps = DoubleTapFilter()] {
//		if(taps.acceptTap())
//			buy();
//	});
class DoubleTapFilter {
public:
	static constexpr double SECONDS = 0.4; // a second tap within this time belongs to a double tap

	// Call this once for each tap. Returns false for the second tap of a double tap.
	bool acceptTap() const
	{
		const double now = the<Theatre>().engineTime();
		if(now - *acceptedTapTime < SECONDS)
			return false;
		*acceptedTapTime = now;
		return true;
	}

private:
	// Shared between copies of this object, since a handler is copied before it is called. The initial value is so
	// early that the first tap is accepted.
	std::shared_ptr<double> acceptedTapTime = std::make_shared<double>(-1);
};
