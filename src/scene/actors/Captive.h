#pragma once
#include "net/ObjId.h"
#include <memory>
#include <string>

class InBattleNPC;
class Monster;

// An NPC who is held and beaten by a monster until the player hits that monster. Also manages the dialog between the
// NPC and the monster.
class Captive {
public:
	// `initParam` has the captive's monster id and the numbers of four lines: the guard's while beating, the captive's
	// answer, the guard's after losing the captive, and the captive's while running away. Returns null without an id.
	static std::unique_ptr<Captive> create(Monster &guard, const std::string &initParam);

	void step(); // adds the captive to the scene once the guard is there, and continues their dialog
	void startBeatingDialog(); // call when the guard strikes: starts a dialog, unless one is running
	void release();

private:
	Captive(Monster &guard, std::shared_ptr<InBattleNPC> npc);
	void joinScene();
	InBattleNPC *getNpc() const;

	Monster &guard;
	std::shared_ptr<InBattleNPC> pendingNpc; // the captive, until he joins the scene after the guard
	int whenStriking = 0, answer = 0, whenFreed = 0;
	enum { idle, guardSpoke, captiveSpoke } talk = idle;
	double lineEndTime = 0; // end of the current line, on the game clock
};
