#pragma once
#include <functional>
#include <optional>

// What a link or a function id hands to the screen that it opens.
struct ScreenArg {
	std::optional<int> number; // a tab, a barrier, an activity: as the screen takes it
	std::function<void()> built;
};

// Opens the screen of a function (FunctionIDS, or 1, 9998, 9999). No screen is entered yet.
inline void goToFunction(std::optional<int> /*function*/, const ScreenArg & /*arg*/ = {}, bool /*closesDialogs*/ = false) {}
