#pragma once
#include <functional>
#include <memory>

// The icons of the hero's first two skills fly to their buttons, which become visible when the icons land. The callback
// is called after the last icon has landed. If the returned object is destroyed earlier, the buttons become visible at
// once.
std::shared_ptr<void> flySkillIconsToButtons(std::function<void()> onDone);
