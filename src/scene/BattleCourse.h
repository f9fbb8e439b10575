#pragma once
#include <optional>

class Obj;

// How a battle goes on: from wave to wave and area to area, to the next map of its barrier, to victory or defeat. It
// hears of kills and defeats from BattleReferee.
class BattleCourse {
public:
	void killMonster() {}							// somebody who counts has died
	void lastHitOnMonster(Obj & /*monster*/) {}		// has no life left, but hasn't fallen yet
	void mainRoleDeath() {}
	void allMonstersCleared(bool /*moreWaves*/) {}	// of the current wave
	void NPCEscape(bool /*win*/, Obj * /*npc*/) {}	// by a portal

	// The hero may go on to the next area, or out of the map when it was the last.
	void readyToNextArea() {}
	bool getIsReadyToNextArea() const { return false; }
	std::optional<float> getPendingNextAreaX() const { return {}; } // which he has to pass
	void nextDungeon() {}
	bool isPendingNextDungeon() const { return false; } // on the way from one scene of a barrier to the next

	// Decided once a battle.
	void alreadyPassed() {}
	void alreadyFailed() {}
	bool isPassed() const { return false; }
	bool isFailed() const { return false; }
	bool isParkourRunning() const { return !isPassed() && !isFailed(); }
};
