#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"
#include "scene/SceneFeature.h"

struct TowerFloorRow;

// The tower: a fight on each floor, and from each the way leads up, not back to town, until the player leaves, loses or
// stands on top. Floors that he has taken once can be swept.
class TowerController : public SceneFeature {
public:
	void start();

	void requestTowerInfo();
	void enterTowerBarrier(int floor);
	void resetTowerBarrier(); // he begins anew from the first floor
	void fastSweep();
	void startSweep(); // takes its time on each floor
	void endSweep();
	void getSweepReward();

	const SCMD12541 &getTowerInfo() const { return info; }
	std::string myRank() const; // in words, when he is too far down to be listed
	int getTimePerSweep() const; // seconds a floor
	const TimeLeft &sweepTime() const { return sweep; } // until the next floor is swept
	void sweepTimeUp(); // it is

	// As the mode of its floors
	void entered() override;
	void addPanels(Hud &hud) override;
	TimeLimit timeLimit() override;
	void won() override;

private:
	void hear();
	const TowerFloorRow *floor() const; // null above the top
	void tellGains() const;
	void nextBarrier();
	void passTowerBarrier(bool returns);
	void swept(int next);

	SCMD12541 info;
	TimeLeft sweep;
	int beyond = 0; // percent of the players who got less far
	bool returns = false; // to town, as soon as the server knows that the floor is taken
	bool fightsOn = false; // by himself, on the next floor too
};

TowerController &tower(); // of this run
