#pragma once
#include <functional>
#include <memory>

// The hero's first two skills fly onto their buttons, which show when they land; `over` is called after the last. If
// the answer goes before that, the buttons stand there all the same.
std::shared_ptr<void> flySkillIcons(std::function<void()> over);
