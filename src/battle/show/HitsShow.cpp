#include "battle/show/HitsShow.h"
#include "battle/show/Graph.h"
#include "engine/Action.h"

namespace {
// A combo ends LASTS seconds after its last hit. The counter then fades out within FADE seconds.
constexpr double LASTS = 4, FADE = 0.2;
constexpr float WORD = 60; // distance of the word "hits" from the digits
}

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
	hasBegun = true;
	setVisible(true);
	mCounter.inc();
	mAni.restartAnimation(mCounter.mHits == 1 ? "run1" : "run2");
	mAni.setPosition(mCounter.totalWidth / 2 + WORD, mCounter.height / 2);
	mTotalHits++;
	mMaxCombo = std::max(mMaxCombo, mCounter.mHits);
	mCompleteTime = mRunTime + LASTS;
}

void HitsShow::updateView(double dt)
{
	mBattleUsedTime += hasBegun ? dt : 0;
	if(!visible() || isFading)
		return;
	mRunTime += dt;
	if(mRunTime > mCompleteTime)
		fadeOutCombo();
}

// A hit during the fade still belongs to this combo and doesn't stop the fade.
void HitsShow::fadeOutCombo()
{
	isFading = true;
	run(sequence(fadeOut(FADE), call([this] {
					 setVisible(false);
					 setOpacity(255);
					 mCounter.mHits = 0;
					 mRunTime = mCompleteTime = 0;
					 isFading = false;
				 })));
}

void HitsShow::reset()
{
	mMaxCombo = mTotalHits = mBeHit = 0;
	mBattleUsedTime = 0;
}
