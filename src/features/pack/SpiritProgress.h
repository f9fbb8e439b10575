#pragma once
#include <optional>
#include <string>

struct SpiritArrival;

// How far the spirits go that a sacred weapon or a general takes next.
struct SpiritProgress {
	std::string name;
	std::optional<int> stars; // none while it isn't won
	int have = 0;
	std::optional<int> need; // none at a weapon's top star
	bool enough = false; // for all that it takes
	std::string shortfall;
};
std::optional<SpiritProgress> progressOf(const SpiritArrival &arrival); // none for spirits of nobody

// What they are for, and how many of them win it.
struct SpiritAim {
	int have = 0, need = 0;
};
SpiritAim aimOf(const SpiritArrival &arrival); // a general's count those that come too
