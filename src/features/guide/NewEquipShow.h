#pragma once
#include "net/ObjId.h"
#include <functional>
#include <memory>
#include <vector>

using NewEquip = std::vector<std::vector<ObjId>>; // what came at once lies together

// Equipment that the player has just gained shows itself when it is better than what he wears, and his next tap puts it
// on; `over` is called then, or at once when there is nothing to show. It goes with the answer.
std::shared_ptr<void> showNewEquip(const NewEquip &gains, std::function<void()> over);
