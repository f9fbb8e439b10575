#include "battle/show/HitsShow.h"
#include "battle/show/Graph.h"
#include "engine/Action.h"

HitsShow::HitsShow(int counterResId, int wordResId)
	: mCounter(addNew<CounterShow>(counterResId)), mAni(addNew<Graph>(wordResId))
{
	passOpacityToChildren(true);
	mAni.passOpacityToChildren(true);
	setVisible(false);
	mAni.loadAnimate();
}

void HitsShow::inc()
{
	constexpr double COMBO_SECONDS = 4; // from the last hit to the end of the combo
	constexpr float WORD_DISTANCE = 60; // between the digits and the word "hits"
	hasBegun = true;
	setVisible(true);
	mCounter.inc();
	mAni.restartAnimation(mCounter.mHits == 1 ? "run1" : "run2");
	mAni.setPosition(mCounter.totalWidth / 2 + WORD_DISTANCE, mCounter.height / 2);

	mTotalHits++;
	mMaxCombo = std::max(mMaxCombo, mCounter.mHits);
	mCompleteTime = mRunTime + COMBO_SECONDS;
}

void HitsShow::updateView(double dt)
{
	if(hasBegun)
		mBattleUsedTime += dt;
	if(!visible() || isFading)
		return;
	mRunTime += dt;
	if(mRunTime > mCompleteTime)
		fadeOutCombo();
}

// A hit during the fade still belongs to this combo and doesn't stop the fade.
void HitsShow::fadeOutCombo()
{
	constexpr double FADE_SECONDS = 0.2;
	const auto onFaded = [this] {
		setVisible(false);
		setOpacity(255);
		mCounter.mHits = 0;
		mRunTime = 0;
		mCompleteTime = 0;
		isFading = false;
	};
	isFading = true;
	run(sequence(fadeOut(FADE_SECONDS), call(onFaded)));
}

void HitsShow::reset()
{
	mMaxCombo = 0;
	mTotalHits = 0;
	mBeHit = 0;
	mBattleUsedTime = 0;
}
