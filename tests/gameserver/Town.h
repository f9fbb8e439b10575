#pragma once
#include "gameserver/GameServer.h"

inline constexpr ObjId TOWN{40010001};

// Puts a player into a scene and tells everybody whom it concerns.
void enterScene(Player &player, ObjId scene);
void leaveScene(Player &player);
