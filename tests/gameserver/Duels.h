#pragma once
#include "gameserver/Battle.h"
#include "gameserver/Skills.h"

// Describes a kind of duel that the server decides. Callbacks with a player as first parameter aren't called for bots.
struct DuelKind {
	ObjId scene;
	int seconds; // time limit; after it the fighter with more life left wins
	// Introduces the opponent. Null if the players already know each other.
	void (*begins)(Player &player, Player &against, bool facesRight);
	void (*counts)(Player &player, int seconds);
	void (*ends)(Player &player, Player &against, bool won);
	double life = 1; // factor for the full life of both fighters
	void (*over)(GameServer &server) = nullptr; // called once at the end, even if both players have left
};

// Starts a fight that lasts until one player is defeated or leaves, or the time is over. A bot fights automatically and
// is as strong as its opponent.
void startDuel(Player &one, Player &other, const DuelKind &kind);

// Matchmaking: pairs two waiting players, or after a while a player and a bot. The first callback runs for
// each player, the second begins the fight a moment later. The first player of the pair faces right.
struct DuelQueue {
	void (*found)(Player &player, Player &opponent, bool facesRight);
	void (*start)(Player &one, Player &other);
};
void lookForOpponent(Player &player, const DuelQueue &queue);
void stopLooking(Player &player); // has no effect once an opponent was found
// Also true if players have found an opponent but their fight hasn't begun.
bool anybodyLooks(GameServer &server, const DuelQueue &queue);

constexpr int16_t DUEL_LEFT = 400, DUEL_RIGHT = 900, DUEL_Y = 90; // where the fighters start

DATA_BATTLE_ATTR strengthIn(const Player &who, const Player &against, double life);

// Describes the opponent in the record type of the mode's messages.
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
