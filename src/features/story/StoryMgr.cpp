#include "features/story/StoryMgr.h"
#include "core/Enums.h"

int StoryMoment::stage() const
{
	switch(kind) {
	case beforeFight: return StoryStage::eBeforeFight;
	case afterFight: return StoryStage::eAfterFight;
	case areaCleared: return StoryStage::eAreaStoryBegin + area - 1;
	case waveCleared: return StoryStage::eMonWaveStoryBegin + 100 * area + wave;
	}
	return 0;
}

void StoryMgr::playStory(int, StoryMoment, std::function<void()> then)
{
	then();
}
