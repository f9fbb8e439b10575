#pragma once
#include "engine/Label.h"
#include "engine/Sprite.h"

// Whether a point of the parent's space lies on a node that can be seen. The node counts as centred on its place.
bool containTouchPoint(const Node &node, Vec2 point);

void swallowTouches(Node &node); // every one that nothing in front of the node takes
void ignoreSecondTap(Node &node); // what has just come under the finger: the tap was meant for what stood there
// The same when an answer has changed what stood there already: on a slow line he taps again before he sees that.
void ignoreLateTap(Node &node);
bool tapsAgain(); // the last touch came down where the one before did, soon after it

Rect getNodeWorldSpaceRect(const Node &node); // its box in the world; it must have a parent

void scaleBlocks(Node &root); // those of a layout, tagged 1000, 2000 ..., to the screen's scale

void fitPlaque(Panel &plaque, const Label &title); // widens it when the title is long

void enableOutline(Label &label);
void enableUnderline(Label &label); // at its present length
