#pragma once
#include "engine/Sprite.h"

// Turns any node of a layout into something to press. What is hidden, or clipped away by the list that it lies in,
// takes no touches. A second handler of the same kind replaces the first, but for long presses.
namespace Button {
using Handler = std::function<void()>;

// A sprite that shows another frame while it is held; `addClickHandler` says what it does.
Sprite &init(Sprite &sprite, const std::string &normal, const std::string &selected);
std::shared_ptr<Sprite> create(const std::string &normal, const std::string &selected);

// A tap: the finger lifts less than 10 units from where it came down. With `within`, only the part of the node that
// lies in the box of that node can be tapped.
void addClickHandler(Node &node, Handler call, const Node *within = nullptr);
// The same for a card on a view that is dragged: the view moves along, and the finger may stray up to 30 units.
void addCardHandler(Node &card, Handler call);
bool takesTaps(Node &node); // whether it was given one of these

// As a touch comes down on the node, and at each of its moves there. What lies behind is touched too.
void addTouchHandler(Node &node, Handler call);

struct LongPress {
	std::function<void(bool begins)> hold; // when the press has lasted long enough, and when it ends
	Handler click; // when it was short
	double delay = 0.5;
};
void registerLongPressHandler(Node &node, LongPress what);
void cancel_long_press(); // ends the press of the node registered last, as if the finger were gone

void removeEventListener(Node &node); // everything that was given to it here
}
