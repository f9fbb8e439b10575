#pragma once
#include "core/Enums.h"
#include <functional>
#include <map>

class Obj;

// The fight in the current area: its waves of monsters, its time limits, and when it ends. BattleCourse then leads the
// hero to the next area.
class AreaFight {
public:
	void resetForBattle(); // call when a battle begins
	// Time limits, with 0 for none. Call these functions when the area begins.
	void startAreaPassTimer(double seconds); // time to clear the area
	void startMonWaveTimer(double seconds); // time from one wave to the next
	void stopTimers();

	void killMonster(); // call when a monster has died that had to be killed to clear the area
	// Call when an escorted NPC has fled through a portal; `winsBattle`: the escape wins the battle.
	void NPCEscape(bool winsBattle, Obj *npc);

	// Whether the area ends when the escorted NPCs escape through a portal, not when all monsters are dead.
	bool isWonByNpcEscape() const;
	// Whether the hero is on a loop map, where he runs on the spot, or is about to enter one. The area's fight only
	// begins after the loop map, so earlier kills don't clear the area.
	bool isLoopMapPendingOrRunning() const;

private:
	void allMonstersCleared();
	void playWaveStory();
	void endArea();

	void areaPassTimesUp();
	void monWaveTimer();
	void startTimer(TimerType::Value type, double seconds, std::function<void()> onTimeUp);
	void stopTimer(TimerType::Value type);

	bool isWaveStoryPlaying = false; // a story plays before the next wave
	std::map<int, int> timerStarts; // how often each type of timer was started; callbacks of earlier starts are ignored
};
