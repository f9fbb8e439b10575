#pragma once

// What is known of each RewardType but goods.
struct RewardKind {
	int type;
	const char *name; // the key of its text
	const char *icon; // null for none
	const char *smallIcon; // beside a price; null for that of coins
	bool counted = true; // whether its text tells how many
};
const RewardKind *rewardKind(int type); // null for an unknown one, which is logged
