#pragma once
#include <optional>
#include <string>

struct SpiritArrival;

// The progress towards the activation or the next star of a sacred weapon or a general.
struct SpiritProgress {
	std::string name;
	std::optional<int> stars; // empty until the weapon or general is activated
	int have = 0;
	// At the highest star, this is empty for a weapon, and the price of the activation for a general.
	std::optional<int> need;
	// Whether the player has enough spirits and, for a general's next star, enough coins. False at the highest star.
	bool isEnough = false;
	std::string shortfallText; // empty if nothing is missing
};
// Empty if no weapon or general uses these spirits.
std::optional<SpiritProgress> getSpiritProgress(const SpiritArrival &arrival);
