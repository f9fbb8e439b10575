#pragma once

// Coins and experience for skills: of one drop, or of all that flew out.
struct SlashReward {
	int coin = 0, experience = 0;
	int coinDrops = 0, experienceDrops = 0;
};
