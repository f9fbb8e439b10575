#pragma once
#include <optional>
#include <string>

struct SpiritArrival;

// The progress towards the activation or the next star of a sacred weapon or a general.
struct SpiritProgress {
	std::string name;
	std::optional<int> stars; // empty until the weapon or general is activated
	int have = 0;
	std::optional<int> need; // empty at a weapon's highest star
	// Whether the player has enough spirits and, for a general's next star, enough coins. Also true at a weapon's
	// highest star.
	bool isEnough = false;
	std::string shortfallText;
};
// Empty if no weapon or general uses these spirits.
std::optional<SpiritProgress> getSpiritProgress(const SpiritArrival &arrival);

// The spirits in the bag, and how many the activation requires.
struct ActivationSpirits {
	int have = 0, need = 0;
};
// For a general, `have` includes the new spirits twice. This is intended.
ActivationSpirits getOwnedAndNeededSpirits(const SpiritArrival &arrival);
