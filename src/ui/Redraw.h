#pragma once
#include <functional>

class Node;

// Replaces the contents of `place` by calling `draw`. If a finger is holding a button there, the touch continues on the
// new button, provided that the surrounding row still looks the same. Otherwise, a reply that arrives during a tap
// would cancel it.
void redraw(Node &place, const std::function<void()> &draw);
