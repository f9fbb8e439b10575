#pragma once
#include "features/dungeon/PickUp.h"
#include "net/messages/Records.h"
#include <vector>

// The currencies and goods that the hero has picked up on the current map. After a victory, they are reported to the
// server, which replaces them by the extra rewards that it grants.
class CollectedItems {
public:
	void add(const PickUp &item) { items.push_back(item); }
	void clear();
	const std::vector<PickUp> &getAll() const { return items; }
	std::vector<DATA_REWARD_ITEM> toMessageItems() const;

	void onReported() { reportedCount = items.size(); }
	void replaceReported(const std::vector<DATA_REWARD_ITEM> &extraRewards); // keeps the items picked up since then

private:
	std::vector<PickUp> items;
	size_t reportedCount = 0; // the first items, which the server knows but hasn't replaced yet
};
