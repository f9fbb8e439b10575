#pragma once
#include "net/ObjId.h"
#include <memory>
#include <string>

class InBattleNPC;
class Monster;
class Obj;

// An NPC who is held and beaten by a monster until the player hits that monster. Also manages the dialog between the
// NPC and the monster.
class Captive {
public:
	// `initParam` contains the captive's monster id and the numbers of four dialog lines. The guard says the first one
	// while beating the captive, and the captive answers with the second. After the captive's release, the guard says
	// the third line, and the captive the fourth. Returns null if `initParam` contains no id.
	static std::unique_ptr<Captive> create(Monster &guard, const std::string &initParam);

	void step(); // adds the captive to the scene once the guard is there, and continues their dialog
	void startBeatingDialog(); // call when the guard strikes: starts a dialog, unless one is running
	void release();

private:
	Captive(Monster &guard, std::shared_ptr<InBattleNPC> npc);
	void joinScene();
	InBattleNPC *getNpc() const; // the guard's target, which is the captive until his release
	enum Talk { idle, guardSpoke, captiveSpoke };
	void sayDialogLine(Obj &speaker, int lineId, Talk newTalk);

	Monster &guard;
	std::shared_ptr<InBattleNPC> pendingNpc; // the captive before he has joined the scene; null afterwards
	int whenStriking = 0, answer = 0, whenFreed = 0;
	Talk talk = idle;
	double lineEndTime = 0; // end of the current line, on the game clock
};
