#pragma once
#include "core/Enums.h"
#include "core/Event.h"
#include <map>
#include <optional>

class Monster;
class Obj;

// How a battle goes on: from wave to wave and area to area, to the next map of its barrier, to victory or defeat. It
// hears of kills and defeats from BattleReferee.
class BattleCourse {
public:
	BattleCourse();
	~BattleCourse();

	using Call = std::function<void()>;

	void start(); // once a run
	void leave(); // the scene, whatever was under way
	void begin(); // a battle: nothing is decided yet
	void startFight(int loop); // in the first area, or after the loop that runs before it; 0 for none
	void advance(); // each frame, before everybody acts
	void awaitEmptyArea(); // when the current area begins: one without a fight is over once the hero is through
	void passEmptyArea(); // and after that

	void killMonster(); // somebody who counts has died
	void lastHitOnMonster(Monster &monster); // it has no life left, but hasn't fallen yet
	void mainRoleDeath();
	void allMonstersCleared(bool moreWaves); // of the current wave
	// When an area begins; 0 for none
	void startAreaPassTimer(double seconds); // in which it has to be cleared
	void startMonWaveTimer(double seconds); // until the next wave comes, and again after each
	void NPCEscape(bool win, Obj *npc); // through a portal

	// The hero may go on to the next area, or out of the map when it was the last.
	void readyToNextArea();
	bool getIsReadyToNextArea() const { return stage != Stage::fight; }
	std::optional<float> getPendingNextAreaX() const { return pendingNextAreaX; } // he has to pass it
	void toldToGoOn(); // by a server, perhaps while the player is still on his way into the fight
	void nextDungeon();
	bool isPendingNextDungeon() const { return pendingNextDungeon; } // on the way to the barrier's next scene

	// Decided once a battle.
	void alreadyPassed();
	void alreadyFailed() { failed = true; }
	bool isPassed() const { return passed; }
	bool isFailed() const { return failed; }

	void stopAutoFight(); // the hero and who goes with him wait for the player
	void goHome(); // decided or not
	void showDefeat(); // and then back to town
	void lose(); // although the hero lives: his time is out
	// The hero, in his own body, takes his victory pose; nobody fights by himself any more.
	void victory(Call then);

private:
	// On the way to the next area: it was cleared, its story plays, the hero walks.
	enum class Stage { fight, cleared, story, walk };

	void areaPassTimesUp();
	void monWaveTimer();
	void startTimer(TimerType::Value type, double seconds, void (BattleCourse::*out)());
	void stopTimer(TimerType::Value type);

	void go(Stage to);
	void entered();
	void fromTheStart();
	void nextArea();
	void prepareNextArea();
	void inNextArea();
	void areaEntered();
	void passDesertedArea();
	void waveStory();
	void settle(int monsterId);
	void wonByLastHit();
	void areaKilled();
	bool portalDecides() const;
	bool runs() const;

	Stage stage = Stage::fight;
	std::optional<float> pendingNextAreaX;
	int areasCleared = 0; // in this map
	std::optional<float> emptyUntil; // the current area has no fight: it is over once the hero is there
	bool betweenWaves = false; // a story plays before the next
	bool clearedBefore = false; // the first area, before the player came
	bool pendingNextDungeon = false, failed = false, passed = false;
	bool firstAreaTold = false; // once a run, of the dungeon after a role was made
	std::map<int, int> timers; // how often each was set; it counts in the fight's time, a HUD only shows it
	Subscription entry;
};
