#pragma once
#include "engine/Label.h"
#include "engine/Sprite.h"

class Layout;
class ScrollView;

// Whether a point of the parent's space lies on a node that can be seen. The node counts as centred on its place.
bool containTouchPoint(const Node &node, Vec2 point);

void swallowTouches(Node &node); // every one that nothing in front of the node takes
void ignoreSecondTap(Node &node); // what has just come under the finger: the tap was meant for what stood there
// The same when an answer has changed what stood there already: on a slow line he taps again before he sees that.
void ignoreLateTap(Node &node);
bool tapsAgain(); // the last touch came down where the one before did, soon after it

Rect getNodeWorldSpaceRect(const Node &node); // its box in the world; it must have a parent

void scaleBlocks(Node &root); // those of a layout, tagged 1000, 2000 ..., to the screen's scale

// The view scrolls when the text, which lies on it, is longer than it shows.
void writeFromTop(ScrollView &view, Label &label, const std::string &text);

// What a button does in a layout that is none of the screen's own, such as a row or an alert: with the click sound.
//
//	onClick(form, "onRide", [id] { the<MountController>().change_mount(id); });
//	cell.load("ui/friend/friendItem", {{"onPrivate", clicking([=] { talkTo(card); })}});
void onClick(Layout &form, const std::string &handler, std::function<void()> call);
void onClick(Layout &form, const std::string &handler, std::function<void(int tag)> call);
std::function<void(int tag, Node &button)> clicking(std::function<void()> call);

void fitPlaque(Panel &plaque, const Label &title); // widens it when the title is long

void enableOutline(Label &label);
void enableUnderline(Label &label); // at its present length
