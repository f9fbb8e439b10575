#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_12.h"

inline constexpr ObjId TOWN{40010001}, FIRST_DUNGEON{41000200};
bool isTown(ObjId scene); // also true for the temple

// Moves a player to a scene and notifies the player and everybody nearby.
void enterScene(Player &player, ObjId scene);
void enterScene(Player &player, ObjId scene, int16_t x, int16_t y, const std::vector<DATA_SCENE_MON> &monsters = {});
void leaveScene(Player &player);
DATA_SCENE_USER makeSceneUser(const Player &player); // what other players see of this one
void walk(Player &player, int16_t x, int16_t y, int16_t speedX, int16_t speedY); // starts walking from this position
void stop(Player &player, int16_t x, int16_t y);
