#pragma once
#include "net/ObjId.h"
#include <memory>
#include <string>

class InBattleNPC;
class Monster;

// Whom a monster holds and beats until the player strikes it, and what the two say meanwhile.
class Captive {
public:
	// By his monster id and the numbers of four lines: the guard's as it strikes, the answer, the guard's when it loses
	// him, his own as he runs. Null without an id.
	static std::unique_ptr<Captive> seize(Monster &guard, const std::string &param);

	void step(); // comes into the scene with his guard, and then they talk
	void struck(); // by his guard: begins an exchange, unless one goes on
	void free();

private:
	Captive(Monster &guard, std::shared_ptr<InBattleNPC> npc);
	void arrive();
	InBattleNPC *held() const;

	Monster &guard;
	std::shared_ptr<InBattleNPC> arrives; // until both are in the scene
	int whenStriking = 0, answer = 0, whenFreed = 0;
	enum { idle, guardSpoke, captiveSpoke } talk = idle;
	double until = 0; // on the game clock
};
