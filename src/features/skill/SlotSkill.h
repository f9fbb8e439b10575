#pragma once
#include <optional>

// A skill on a button of the HUD.
struct SlotSkill {
	int id = 0, level = 1;
	std::optional<int> num; // uses left; empty if unlimited
};
