#pragma once
#include <functional>

class Node;

// Replaces the contents of `place` by calling `draw`, without cancelling a tap that is in progress: if a finger is
// holding a button there, the touch continues on the new button, provided that the surrounding row still looks the
// same. Only an impatient tap (see UnwantedTaps.h) is cancelled.
void redraw(Node &place, const std::function<void()> &draw);
