#pragma once
#include "core/Enums.h"
#include "net/ObjId.h"
#include <optional>

// Who somebody is in a fight, and so whom it may hit.
struct Side {
	ObjType::Value type = ObjType::eUnknown;
	ObjId id;
	std::optional<int> camp; // team modes: it decides alone when both have one
	std::optional<ObjType::Value> enemyType; // duels and rescues: everybody of this type is an enemy
	bool arriving = false; // still falls into the scene
	// A bullet fights for whoever shot it.
	ObjType::Value ownerType = ObjType::eUnknown;
	ObjId owner;
	ObjId caller; // a general for whoever called him
};

// Neither holds for somebody and itself, nor need they be mutual.
bool isEnemy(const Side &of, const Side &other);
bool isFriend(const Side &of, const Side &other);
