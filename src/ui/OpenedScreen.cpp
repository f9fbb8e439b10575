/*
 * Tells whether the player noticed a screen that opened by itself, by comparing the engine time
 * with a start time that moves forward for as long as the screen lock is on.
 */
#include "ui/OpenedScreen.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "hud/OpenFunction.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

void OpenedScreen::onOpened()
{
	visibleSince = the<Theatre>().engineTime();
}

OpenedScreen::State OpenedScreen::update()
{
	constexpr double SECONDS_TO_NOTICE = 1; // after this time, the player has seen the screen
	const double now = the<Theatre>().engineTime();
	const bool isLoading = the<ScreenLock>().isLocked();
	if(isLoading) {
		// Restarting the clock here means that neither loading time nor a tap made while loading
		// counts.
		visibleSince = now;
		return State::unseen;
	}

	const bool hasPlayerTapped = the<Input>().lastTouch().time > visibleSince;
	// This check precedes the one for open dialogs, so a screen that was tapped or visible for
	// more than a second counts as seen even if it has closed by now.
	if(hasPlayerTapped || now - visibleSince > SECONDS_TO_NOTICE)
		return State::seen;
	if(!the<UIMgr>().getShowingDlgs().empty())
		return State::unseen;

	const bool hasLessonBegun = the<GuideManager>().isTeachingFeature() || the<OpenFunction>().isShowingOpenFunction();
	return hasLessonBegun ? State::closedByLesson : State::closed;
}
