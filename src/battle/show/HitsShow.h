#pragma once
#include "battle/show/BattleNumFast.h"

class Graph;

// The combo counter beside the fight. Also keeps the battle's statistics for its result.
class HitsShow : public Node {
public:
	HitsShow(int counterResId, int wordResId);

	void inc(); // call when the hero has hit somebody
	void inc_beHit() { mBeHit++; } // call when the hero was hit
	void updateView(double dt); // once a frame
	int getMaxCombo() const { return mMaxCombo; }
	int getTotalHits() const { return mTotalHits; }
	int getTotalBeHit() const { return mBeHit; }
	double getBattleUsedTime() const { return mBattleUsedTime; } // seconds since the first blow
	void reset(); // resets the statistics, but not the current combo

private:
	void fadeOutCombo();

	CounterShow &mCounter;
	Graph &mAni;
	double mRunTime = 0, mCompleteTime = 0; // seconds since the combo began, and those after which it ends
	double mBattleUsedTime = 0;
	int mMaxCombo = 0, mTotalHits = 0, mBeHit = 0;
	bool hasBegun = false, isFading = false;
};
