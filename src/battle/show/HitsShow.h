#pragma once
#include "battle/show/BattleNumFast.h"

class Graph;

// The combo beside the fight, and the battle's figures for its result.
class HitsShow : public Node {
public:
	HitsShow(int counterResId, int wordResId);

	void inc(); // the hero hit
	void inc_beHit() { mBeHit++; } // he was hit
	void updateView(double dt); // once a frame
	int getMaxCombo() const { return mMaxCombo; }
	int getTotalHits() const { return mTotalHits; }
	int getTotalBeHit() const { return mBeHit; }
	double getBattleUsedTime() const { return mBattleUsedTime; } // seconds since the first blow
	void reset(); // the figures; a combo goes on

private:
	void fade();

	CounterShow &mCounter;
	Graph &mAni;
	double mRunTime = 0, mCompleteTime = 0, mBattleUsedTime = 0;
	int mMaxCombo = 0, mTotalHits = 0, mBeHit = 0;
	bool began = false, fades = false;
};
