#pragma once
#include <functional>

// Knows whether the current battle is won or lost, and controls what follows: the hero's victory pose, the defeat
// screen or the way back to town.
class BattleOutcome {
public:
	using Call = std::function<void()>;

	void resetForBattle(); // call when a battle begins, before its fight starts

	// Marks the battle as won. The hero can't die any more, and no time limit can cause a defeat.
	void alreadyPassed();
	// Marks the battle as lost, so that nothing else can decide it. The caller shows the defeat.
	void alreadyFailed() { failed = true; }
	// Both may be true: a battle that the player leaves counts as failed, even after a victory.
	bool isPassed() const { return passed; }
	bool isFailed() const { return failed; }

	void mainRoleDeath(); // call when the hero has died
	void loseBattle(); // loses a battle in which the hero still lives, for example because the time is up
	void showDefeat(); // opens the defeat screen, from which the player returns to town
	void returnToTown(); // returns to town, even from an undecided battle
	// Stops automatic fighting, gives the hero his own body back and plays his victory pose before the callback.
	void victory(Call onPoseEnded);
	void stopAutoFight(); // stops the AI of the hero and his followers

private:
	bool passed = false, failed = false;
};
