#pragma once

// What only happens in the first battle of a new player: guides, and reports to the server on how far the player gets.
// All functions may be called in any battle, and do nothing in later ones.
class TutorialBattle {
public:
	void onBattleEntered();
	void onNextAreaEntered();
	void onEmptyAreaCrossed(); // the hero has crossed an area without a fight
	void onMonsterKilled(int monsterId);
	void onAreaMonstersKilled();

private:
	bool isFirstAreaReported = false; // in this run of the game, even for another role of the player
};
