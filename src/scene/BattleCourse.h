#pragma once
#include "core/Enums.h"
#include "core/Event.h"
#include <map>
#include <optional>

class Monster;
class Obj;

// Controls the course of a battle: waves, areas, the next map of the barrier (campaign level), victory and defeat.
// BattleReferee reports kills and defeats to this class.
class BattleCourse {
public:
	BattleCourse();
	~BattleCourse();

	using Call = std::function<void()>;

	void start(); // only the first call has an effect
	void onSceneLeft(); // call when the hero leaves the scene
	void resetForBattle(); // call when a battle begins: clears the result of the previous one
	void startFight(int loopId); // id of the loop map before the first area, 0 for none
	void goToNextAreaIfReady(); // call each frame, before the objects act
	void updateEmptyAreaEnd(); // call when an area begins; an area without a fight ends once the hero has crossed it
	void checkEmptyAreaCrossed(); // call each frame, after the objects have acted

	void killMonster(); // call when a monster has died that had to be killed to clear the area
	void lastHitOnMonster(Monster &monster); // call when a monster has no life left, before its death animation
	void mainRoleDeath();
	// Call when the current wave is defeated. This ends the area, unless `moreWaves` is true and another wave follows.
	void allMonstersCleared(bool moreWaves);
	// Time limits of an area, with 0 for none. Call these functions when the area begins.
	void startAreaPassTimer(double seconds); // time to clear the area
	void startMonWaveTimer(double seconds); // time from one wave to the next
	// Call when an escorted NPC has fled through a portal; `winsBattle`: the escape wins the battle.
	void NPCEscape(bool winsBattle, Obj *npc);

	// Lets the hero go on to the next area, or leave the map after its last area.
	void readyToNextArea();
	bool getIsReadyToNextArea() const { return stage != Stage::fight; }
	// Where the next area begins; empty unless the hero is on the way there.
	std::optional<float> getPendingNextAreaX() const { return pendingNextAreaX; }
	void onAreaClearedByServer(); // the server has cleared the area, possibly before the player has entered the scene
	void nextDungeon();
	// The hero is on the way to the next map of the barrier (campaign level).
	bool isPendingNextDungeon() const { return pendingNextDungeon; }

	// Call `alreadyPassed` when the battle is won, and `alreadyFailed` when it is lost.
	void alreadyPassed();
	void alreadyFailed() { failed = true; }
	bool isPassed() const { return passed; }
	bool isFailed() const { return failed; }

	void stopAutoFight(); // stops the AI of the hero and his followers
	void returnToTown(); // returns to town, even from an undecided battle
	void showDefeat(); // opens the defeat screen, from which the player returns to town
	void loseBattle(); // loses a battle in which the hero still lives, for example because the time is up
	// Stops automatic fighting, gives the hero his own body back and plays his victory pose before the callback.
	void victory(Call onPoseEnded);

private:
	// The steps on the way to the next area: the current area was cleared, its story plays, the hero walks.
	enum class Stage { fight, cleared, story, walk };

	void areaPassTimesUp();
	void monWaveTimer();
	void startTimer(TimerType::Value type, double seconds, void (BattleCourse::*onTimeUp)());
	void stopTimer(TimerType::Value type);

	void setStage(Stage newStage);
	void onSceneEntered();
	void resetStage();
	void nextArea();
	void prepareNextArea();
	void inNextArea();
	void onAreaEntered();
	void skipAreaWithoutMonsters();
	void playWaveStory();
	void endArea();
	void checkAreaWonByKill(int monsterId);
	void onWonByLastHit();
	void onAreaMonstersKilled();
	bool isAreaWonByNpcEscape() const;
	bool isLoopMapPendingOrRunning() const;

	Stage stage = Stage::fight;
	std::optional<float> pendingNextAreaX;
	int areasCleared = 0; // in this map
	std::optional<float> emptyAreaEndX; // x where the current area ends, if it has no fight
	bool playsWaveStory = false; // a story plays before the next wave
	bool clearedBeforeEntry = false; // the server has cleared the first area before the player entered
	bool pendingNextDungeon = false, failed = false, passed = false;
	bool firstAreaLogged = false; // the log already reports that the first area of the first dungeon was cleared
	std::map<int, int> timers; // how often each type of timer was started; callbacks of earlier starts are ignored
	Subscription enterSceneSubscription;
};
