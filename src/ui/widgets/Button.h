#pragma once
#include "engine/Sprite.h"

// Lets any node react to presses. Nodes that are hidden or clipped by their list take no touches. A second handler of
// the same kind replaces the first, except for long presses, where it is ignored.
namespace Button {
using Handler = std::function<void()>;

// A sprite that shows another frame while it is pressed. `addClickHandler` sets its action.
Sprite &init(Sprite &sprite, const std::string &normal, const std::string &selected);
std::shared_ptr<Sprite> create(const std::string &normal, const std::string &selected);

// A tap: the finger lifts less than 10 units from where it came down. If `tapArea` is given, only taps that also hit
// the box of that other node count.
void addClickHandler(Node &node, Handler onTap, const Node *tapArea = nullptr);
// The same for a card in a scroll view: the view can still be dragged, and the finger may move up to 30 units.
void addCardClickHandler(Node &card, Handler onTap);
bool hasTapHandler(Node &node); // whether the node has a click or card handler

// Called when a touch begins on the node, and for each of its moves there. Nodes behind it get the touch, too.
void addTouchHandler(Node &node, Handler onTouch);

struct LongPress {
	// Called with true when the press has lasted `delay` seconds, and with false when it ends.
	std::function<void(bool begins)> onHold;
	Handler onShortPress; // called if the press ends before `delay`
	double delay = 0.5;
};
void registerLongPressHandler(Node &node, LongPress longPress);
// Ends the current press on the node that was last passed to `registerLongPressHandler`.
void cancel_long_press();

void removeEventListener(Node &node); // removes the handlers for taps, touches and long presses
}
