/*
 * Compares a guide's steps with the screen to decide where the guide goes on: past steps that
 * don't apply, at the nearest step that can be tapped, or first with another guide. Step n is
 * `steps[n - 1]`. The functions keep no state, and findStepOnScreen needs a guide with at least
 * one step.
 */
#include "features/guide/GuideSteps.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"

int findNextStep(const Guide &guide, int stepNumber)
{
	const int stepCount = guide.steps.size();
	int next = stepNumber + 1;
	while(next <= stepCount) {
		const GuideStep &step = guide.steps[next - 1];
		// While the screen isn't in front, a missing control proves nothing, so the step is kept.
		const bool isSkipped = step.stepsToSkip && isScreenInFront(step.screen) && !findControl(step);
		if(!isSkipped)
			break;
		next += step.stepsToSkip;
	}
	return next;
}

int findStepOnScreen(const Guide &guide, int stepNumber)
{
	const int stepCount = guide.steps.size();
	const auto isOnScreen = [&](int number) {
		if(number < 1 || number > stepCount)
			return false;
		const GuideStep &step = guide.steps[number - 1];
		return isScreenInFront(step.screen) && findControl(step);
	};
	// From step 3 of 5, the order is 2, 4, 1, 5, so the earlier step wins a tie.
	for(int distance = 1; distance < stepCount; distance++) {
		if(isOnScreen(stepNumber - distance))
			return stepNumber - distance;
		if(isOnScreen(stepNumber + distance))
			return stepNumber + distance;
	}

	// If step 1 opens a screen by itself, and the player has closed that screen, start again with step 1.
	const bool opensScreen = guide.steps[0].screen.empty();
	return opensScreen && isScreenInFront(TOWN) ? 1 : 0;
}

int findMissingGuide(const Guide &guide, int stepNumber)
{
	const bool isOver = stepNumber > int(guide.steps.size());
	if(isOver)
		return 0;
	const GuideStep &step = guide.steps[stepNumber - 1];
	if(!step.lackControl || !isScreenInFront(step.screen))
		return 0;
	const bool isLacking = findControl({step.screen, step.lackControl});
	return isLacking && canShowGuide(step.earlierGuide) ? step.earlierGuide : 0;
}
