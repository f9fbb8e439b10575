#pragma once
#include <cstdint>
#include <optional>

// One of the dungeons that a new role plays first, one after another. They don't belong to a barrier.
struct NewRoleDungeon {
	bool isFirst = false;
	int nextScene = 0; // 0 for the last of these dungeons
};

std::optional<NewRoleDungeon> findNewRoleDungeon(int64_t scene); // empty for all other scenes
