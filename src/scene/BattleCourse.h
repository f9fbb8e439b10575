#pragma once
#include "core/Enums.h"
#include "core/Event.h"
#include <map>
#include <optional>

class Monster;
class Obj;

// Controls the course of a battle: waves, areas, the next map of the barrier, victory and defeat. BattleReferee reports
// kills and defeats to it.
class BattleCourse {
public:
	BattleCourse();
	~BattleCourse();

	using Call = std::function<void()>;

	void start(); // only the first call has an effect
	void leave(); // call when the hero leaves the scene
	void begin(); // call when a battle begins: clears victory and defeat
	void startFight(int loop); // `loop`: loop map that comes before the first area, 0 for none
	void advance(); // each frame, before the objects act
	void awaitEmptyArea(); // call when an area begins; an area without a fight ends once the hero has crossed it
	void passEmptyArea(); // each frame, after the objects have acted

	void killMonster(); // a monster that counts has died
	void lastHitOnMonster(Monster &monster); // the monster has no life left, but hasn't fallen yet
	void mainRoleDeath();
	void allMonstersCleared(bool moreWaves); // of the current wave
	// Call when an area begins; 0 for no limit
	void startAreaPassTimer(double seconds); // to clear the area
	void startMonWaveTimer(double seconds); // between two waves
	void NPCEscape(bool win, Obj *npc); // an escorted NPC has fled through a portal

	// The hero may go on to the next area, or leave the map after its last area.
	void readyToNextArea();
	bool getIsReadyToNextArea() const { return stage != Stage::fight; }
	std::optional<float> getPendingNextAreaX() const { return pendingNextAreaX; } // the hero has to pass it
	void toldToGoOn(); // by the server, possibly before the player has entered the scene
	void nextDungeon();
	bool isPendingNextDungeon() const { return pendingNextDungeon; } // on the way to the barrier's next scene

	// The result of the battle
	void alreadyPassed();
	void alreadyFailed() { failed = true; }
	bool isPassed() const { return passed; }
	bool isFailed() const { return failed; }

	void stopAutoFight(); // stops the AI of the hero and his followers
	void goHome(); // returns to town, even from an undecided battle
	void showDefeat(); // then returns to town
	void lose(); // although the hero lives, for example when his time is up
	// Stops automatic fighting, gives the hero his own body back and lets him play the victory pose before `then`.
	void victory(Call then);

private:
	// The steps on the way to the next area: the current area was cleared, its story plays, the hero walks.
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
	std::optional<float> emptyUntil; // x where the current area ends, if it has no fight
	bool betweenWaves = false; // a story plays before the next wave
	bool clearedBefore = false; // the server has cleared the first area before the player entered
	bool pendingNextDungeon = false, failed = false, passed = false;
	bool firstAreaTold = false; // the first area of the very first dungeon was logged
	std::map<int, int> timers; // by type: how often each timer was set, so that outdated calls are ignored
	Subscription entry;
};
