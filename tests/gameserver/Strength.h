#pragma once
#include "config/Notations.h"
#include <map>

class Player;
struct DATA_BATTLE_ATTR;

// What a role has beyond its level, by where it comes from: "equip", "mount", "wing" ...
struct Gains {
	std::map<std::string, std::vector<AttrValue>> bySource;
};

// In place of all that this source gave before. The role's new values and its power are told.
void strengthen(Player &player, const std::string &source, std::vector<AttrValue> gains);
DATA_BATTLE_ATTR asRecord(const std::vector<AttrValue> &values); // with what they are worth together
void growStrong(Player &player); // to what level and gains make of him; tells nobody
void tellStrength(Player &player);
