#pragma once
#include <optional>

// The skill on a button.
struct SlotSkill {
	int id = 0, level = 1;
	std::optional<int> num; // uses left; empty if unlimited
};
