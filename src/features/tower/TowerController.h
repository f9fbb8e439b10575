#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"
#include "scene/SceneFeature.h"

struct TowerFloorRow;

// The tower, with a fight on each floor. After a victory the hero goes straight to the next floor, until the player
// leaves, is defeated or has won the top floor. Floors won before can be swept.
class TowerController : public SceneFeature {
public:
	void start();

	void requestTowerInfo();
	void enterTowerBarrier(int floor);
	void resetTowerBarrier(); // starts again from the first floor
	void fastSweep();
	void startSweep(); // takes getTimePerSweep() for each floor
	void endSweep();
	void getSweepReward();

	const TowerState &getTowerInfo() const { return info; }
	std::string getRankText() const; // a text instead of the number if the player isn't in the list
	int getTimePerSweep() const; // seconds per floor
	const TimeLeft &getSweepTimeLeft() const { return sweepTimeLeft; } // time until the next floor is swept
	// Continues with the next floor. An open screen calls this when getSweepTimeLeft() has run out; a screen that opens
	// later gets the current floor from the server.
	void sweepTimeUp();
	const std::vector<int> &getSweptFloors() const { return sweptFloors; } // of the last sweep, the latest first

	// Functions of SceneFeature, for the fights on the tower's floors
	void onHeroEntered() override;
	void addHudPanels(Hud &hud) override;
	TimeLimit getTimeLimit() override;
	void onLastAreaCleared() override;

private:
	void subscribeToReplies();
	const TowerFloorRow *getCurrentFloor() const; // null once the top floor is won
	void showFloorRewards() const;
	void nextBarrier();
	void passTowerBarrier(bool thenReturnsToTown);
	void onSweepEnded(int nextFloor);

	TowerState info;
	TimeLeft sweepTimeLeft;
	std::vector<int> sweptFloors;
	int percentSurpassed = 0; // percent of the players who got less far
	bool returnsToTown = false; // returns to town once the server has confirmed the victory
	bool keepsAutoFight = false; // The hero fights automatically on the next floor, too.
};

TowerController &tower(); // short for the<TowerController>()
