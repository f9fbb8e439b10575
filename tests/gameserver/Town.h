#pragma once
#include "gameserver/GameServer.h"

inline constexpr ObjId TOWN{40010001}, FIRST_DUNGEON{41000200};

// Puts a player into a scene and tells everybody whom it concerns.
void enterScene(Player &player, ObjId scene);
void enterScene(Player &player, ObjId scene, int16_t x, int16_t y);
void leaveScene(Player &player);
