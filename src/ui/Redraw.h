#pragma once
#include <functional>

class Node;

// Draws anew what lies on this place. A finger that is down on a button there presses the new one, if what it belongs
// to still looks the same: an answer may come at any moment, and a tap that it cuts short would be lost.
void redraw(Node &place, const std::function<void()> &draw);
