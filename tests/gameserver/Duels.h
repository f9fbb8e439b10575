#pragma once
#include "gameserver/Battle.h"
#include "gameserver/Skills.h"

// Describes a kind of duel in which the server decides who wins. Callbacks with a player as first parameter aren't
// called for bots.
struct DuelKind {
	ObjId scene;
	int maxSeconds; // time limit; after it the fighter with more life left wins
	// Null if the players already know each other.
	void (*introduceOpponent)(Player &player, Player &against, bool facesRight);
	void (*onFightStarted)(Player &player, int seconds);
	void (*onFightEnded)(Player &player, Player &against, bool won);
	double lifeFactor = 1; // factor for the full life of both fighters
	void (*onDuelOver)(GameServer &server) = nullptr; // called once at the end, even if both players have left
};

// Starts a fight that lasts until one player is defeated or leaves, or the time is over. A bot fights automatically and
// is as strong as its opponent.
void startDuel(Player &one, Player &other, const DuelKind &kind);

// Matchmaking: pairs two waiting players, or after a while a player and a bot. `onOpponentFound` is called for each
// player, and `startFight` once, a moment later. The first player of the pair faces right.
struct DuelQueue {
	void (*onOpponentFound)(Player &player, Player &opponent, bool facesRight);
	void (*startFight)(Player &one, Player &other);
};
void startOpponentSearch(Player &player, const DuelQueue &queue);
void cancelOpponentSearch(Player &player); // has no effect once an opponent was found
// Also true if players have found an opponent but their fight hasn't begun.
bool isAnybodySearching(GameServer &server, const DuelQueue &queue);

constexpr int16_t DUEL_LEFT = 400, DUEL_RIGHT = 900, DUEL_Y = 90; // where the fighters start

DATA_BATTLE_ATTR makeDuelAttributes(const Player &fighter, const Player &opponent, double lifeFactor);

// Fills in a `Defender`, the record that describes a fighter in the messages of this kind of duel.
template <class Defender>
Defender makeOpponentInfo(Player &fighter, const Player &opponent, bool isOnRight, double lifeFactor = 1)
{
	const auto &role = fighter.role.ga;
	Defender defender;
	defender.id = fighter.id;
	defender.name = role.name;
	defender.career = role.career;
	defender.gender = role.gender;
	if constexpr(requires { defender.lv; })
		defender.lv = role.lv;
	else
		defender.level = role.lv;
	defender.battle_attr = makeDuelAttributes(fighter, opponent, lifeFactor);
	if constexpr(requires { defender.power; })
		defender.power = defender.battle_attr.power;
	defender.skill_infos = skillsOf(fighter);
	defender.x = isOnRight ? DUEL_RIGHT : DUEL_LEFT;
	defender.y = DUEL_Y;
	return defender;
}
