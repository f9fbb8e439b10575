#pragma once
#include "core/Enums.h"
#include "net/ObjId.h"
#include <optional>

// Identity and team of an object in a fight. They determine whom it may hit.
struct Side {
	ObjType::Value type = ObjType::eUnknown;
	ObjId id;
	std::optional<int> camp; // team modes: different camps are enemies, the same camp are friends
	std::optional<ObjType::Value> enemyType; // duels and rescues: everybody of this type is an enemy
	bool arriving = false; // still falling into the scene
	// For a bullet: the fighter who shot it.
	ObjType::Value ownerType = ObjType::eUnknown;
	ObjId owner;
	ObjId caller; // for a summoned general: the fighter who called him
};

// Both are false for an object and itself, and need not be mutual.
bool isEnemy(const Side &of, const Side &other);
bool isFriend(const Side &of, const Side &other);
