#pragma once
#include <optional>

// What a skill button stands for.
struct SlotSkill {
	int id = 0, level = 1;
	std::optional<int> num; // how often it can be used, when that counts
};
