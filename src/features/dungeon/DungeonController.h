#pragma once
#include "features/dungeon/PickUp.h"

// The dungeon campaign. No dungeon can be entered yet, so there is none to leave.
class DungeonController {
public:
	void leaveDungeon() {}
	bool isCreateRoleDungeon(int64_t /*sceneId*/) const { return false; } // of those right after a role was made

	void collectItem(const PickUp &item); // serves the hero at once, or waits for the result of the battle
	const std::vector<PickUp> &getDungeonCollections() const { return collections; }

private:
	std::vector<PickUp> collections;
};
