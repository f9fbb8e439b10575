#pragma once
#include "net/ObjId.h"
#include <functional>
#include <memory>
#include <vector>

using NewEquip = std::vector<std::vector<ObjId>>; // items that were gained together share an inner vector

// Shows newly gained equipment if it is better than what the hero wears. The next tap puts it on. Then the callback is
// called, or at once if there is nothing to show. Destroying the returned object removes the display.
std::shared_ptr<void> showNewEquip(const NewEquip &gains, std::function<void()> onDone);
