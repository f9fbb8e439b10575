#pragma once
#include "core/Enums.h"
#include "net/ObjId.h"
#include <optional>

// Identity and team of an object in a fight. They determine whom it may hit.
struct Side {
	ObjType::Value type = ObjType::eUnknown;
	ObjId id;
	std::optional<int> camp; // in team modes: members of other camps are enemies, members of the same camp are friends
	std::optional<ObjType::Value> enemyType; // in duels and rescues: everybody of this type is an enemy
	bool arriving = false; // still falling into the scene
	// For a bullet: the fighter who shot it.
	ObjType::Value ownerType = ObjType::eUnknown;
	ObjId owner;
	ObjId caller; // for a summoned general: the fighter who called him
};

// Nobody is an enemy or a friend of himself. One fighter may be the enemy of another without the reverse being true.
bool isEnemy(const Side &self, const Side &other);
bool isFriend(const Side &self, const Side &other);
