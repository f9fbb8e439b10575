#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_13.h"
#include <map>

// A player's generals, by the id of their table row.
struct Generals {
	std::map<int, DATA_GENERAL_INFO> owned;

	DATA_GENERAL_INFO *findGeneral(ObjId id);
};

DATA_GENERAL_INFO &giveGeneral(Player &player, int generalId, int level = 1, int star = 1);
void giveFirstGoodsForGenerals(Player &player); // once, as soon as the player's level opens the generals
void sendActiveGeneral(Player &player); // tells the player which general fights beside the hero
