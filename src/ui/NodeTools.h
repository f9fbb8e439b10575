#pragma once
#include "engine/Label.h"
#include "engine/Sprite.h"

class Layout;
class ScrollView;

// Whether a point, in the parent's coordinates, lies on a visible node. Assumes that the node is positioned by its
// middle.
bool containTouchPoint(const Node &node, Vec2 point);

Rect getNodeWorldSpaceRect(const Node &node); // the bounding box in world coordinates; the node must have a parent

void scaleBlocksToScreen(Node &root); // scales the blocks of a layout (tagged 1000, 2000 ...) to the screen
// Puts an effect or a message in the middle of the screen, or above it, and scales it like the blocks of a layout.
void placeInMiddle(Node &node, float heightAboveMiddle = 0);

// Writes the text of a scroll view's label and shows its beginning. The view scrolls if the text is too long.
void showTextFromTop(ScrollView &view, Label &label, const std::string &text);

// Set button handlers that also play the click sound. For layouts other than the screen's own, such as rows and alerts.
//
//	onClick(form, "onRide", [id] { the<MountController>().change_mount(id); });
//	cell.load("ui/friend/friendItem", {{"onPrivate", withClickSound([=] { openChat(card); })}});
void onClick(Layout &layout, const std::string &handlerName, std::function<void()> callback);
void onClick(Layout &layout, const std::string &handlerName, std::function<void(int tag)> callback);
std::function<void(int tag, Node &button)> withClickSound(std::function<void()> callback);

void fitPanelToTitle(Panel &panel, const Label &title); // widens the panel behind a title if the title is long

void enableOutline(Label &label);
void enableUnderline(Label &label); // the line is as long as the current text
