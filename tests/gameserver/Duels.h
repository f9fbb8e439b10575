#pragma once
#include "gameserver/Battle.h"
#include "gameserver/Skills.h"

// What differs between duels that the server decides. Players are told it; whom nobody plays isn't.
struct DuelKind {
	ObjId scene;
	int seconds; // until nobody has won, but one has more life left
	void (*begins)(Player &player, Player &against, bool facesRight);
	void (*counts)(Player &player, int seconds);
	void (*ends)(Player &player, bool won);
};

// Two fight until one has fallen or left, or the time is out. Whom nobody plays fights by himself, and as strong as the
// other one is.
void startDuel(Player &one, Player &other, const DuelKind &kind);

constexpr int16_t DUEL_LEFT = 400, DUEL_RIGHT = 900, DUEL_Y = 90; // where they stand

// The opponent as these messages describe him.
template <class Defender> Defender defenderOf(Player &who, bool standsRight)
{
	const auto &role = who.role.ga;
	return {.id = who.id,
			.name = role.name,
			.career = role.career,
			.gender = role.gender,
			.level = int16_t(role.lv),
			.battle_attr = who.role.ba,
			.skill_infos = skillsOf(who),
			.x = standsRight ? DUEL_RIGHT : DUEL_LEFT,
			.y = DUEL_Y};
}
