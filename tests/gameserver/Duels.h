#pragma once
#include "gameserver/Battle.h"
#include "gameserver/Skills.h"

// What differs between duels that the server decides. Players are told it; whom nobody plays isn't.
struct DuelKind {
	ObjId scene;
	int seconds; // until nobody has won, but one has more life left
	void (*begins)(Player &player, Player &against, bool facesRight); // null for those who were told before
	void (*counts)(Player &player, int seconds);
	void (*ends)(Player &player, Player &against, bool won);
	double life = 1; // times what both have elsewhere
	void (*over)(GameServer &server) = nullptr; // once, also when nobody is left
};

// Two fight until one has fallen or left, or the time is out. Whom nobody plays fights by himself, and as strong as the
// other one is.
void startDuel(Player &one, Player &other, const DuelKind &kind);

// Brings together those who look for somebody to fight: two who wait, or after a while one and somebody whom nobody
// plays. Both are told, and a moment later it begins; it is the first who then faces right.
struct DuelQueue {
	void (*found)(Player &player, Player &opponent, bool facesRight);
	void (*start)(Player &one, Player &other);
};
void lookForOpponent(Player &player, const DuelQueue &queue);
void stopLooking(Player &player); // too late once somebody was found
bool anybodyLooks(GameServer &server, const DuelQueue &queue); // until his fight begins

constexpr int16_t DUEL_LEFT = 400, DUEL_RIGHT = 900, DUEL_Y = 90; // where they stand

DATA_BATTLE_ATTR strengthIn(const Player &who, const Player &against, double life);

// The opponent as these messages describe him.
template <class Defender> Defender defenderOf(Player &who, const Player &against, bool standsRight, double life = 1)
{
	const auto &role = who.role.ga;
	Defender told;
	told.id = who.id;
	told.name = role.name;
	told.career = role.career;
	told.gender = role.gender;
	if constexpr(requires { told.lv; })
		told.lv = role.lv;
	else
		told.level = role.lv;
	told.battle_attr = strengthIn(who, against, life);
	if constexpr(requires { told.power; })
		told.power = told.battle_attr.power;
	told.skill_infos = skillsOf(who);
	told.x = standsRight ? DUEL_RIGHT : DUEL_LEFT;
	told.y = DUEL_Y;
	return told;
}
