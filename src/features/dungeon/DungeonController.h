#pragma once
#include <cstdint>

// The dungeon campaign. No dungeon can be entered yet, so there is none to leave.
class DungeonController {
public:
	void leaveDungeon() {}
	bool isCreateRoleDungeon(int64_t /*sceneId*/) const { return false; } // of those right after a role was made
};
