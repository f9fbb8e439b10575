#pragma once

// The properties of each RewardType except goods.
struct RewardKind {
	int type;
	const char *name; // the key of its text
	const char *icon; // null for none
	const char *smallIcon; // shown beside a price; null for the icon of coins
	bool counted = true; // whether texts include the amount
};
const RewardKind *findRewardKind(int type); // null for an unknown one, which is logged
