#pragma once
#include "config/Notations.h"
#include <map>

class Player;
struct DATA_BATTLE_ATTR;

// Attributes that a player has in addition to those of the level, by source: "equip", "mount", "wing" ...
struct AttributeGains {
	std::map<std::string, std::vector<AttrValue>> bySource;
};

// Replaces everything that this source gave before, and sends the player's new attributes and power.
void setAttributesFrom(Player &player, const std::string &source, std::vector<AttrValue> attributes);
DATA_BATTLE_ATTR makeAttributeRecord(const std::vector<AttrValue> &values); // including their total power
void recalculateAttributes(Player &player); // from level and AttributeGains, without sending them
void updateAndSendAttributes(Player &player);
