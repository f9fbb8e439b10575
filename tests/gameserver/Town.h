#pragma once
#include "gameserver/GameServer.h"
#include "net/messages/pt_12.h"

inline constexpr ObjId TOWN{40010001}, FIRST_DUNGEON{41000200};
bool isTown(ObjId scene); // also the temple beside it

// Puts a player into a scene and tells everybody whom it concerns.
void enterScene(Player &player, ObjId scene);
void enterScene(Player &player, ObjId scene, int16_t x, int16_t y, const std::vector<DATA_SCENE_MON> &monsters = {});
void leaveScene(Player &player);
DATA_SCENE_USER looksOf(const Player &player); // as others see him
void walk(Player &player, int16_t x, int16_t y, int16_t speedX, int16_t speedY); // from there on
void stop(Player &player, int16_t x, int16_t y);
