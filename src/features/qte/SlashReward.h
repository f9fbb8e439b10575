#pragma once

// Coins and experience for skills, from a single drop or from all drops together.
struct SlashReward {
	int coin = 0, experience = 0;
	int coinDrops = 0, experienceDrops = 0;
};
