/*
 * Plays one turn of a beginner's game on each call, and returns true once the level is reached and
 * the hero is free in town. A turn first skips a story, then gives the finishing blow precedence,
 * and only then considers a tap. tapAndWait records the time of a tap and starts the wait for the
 * server, and later turns check both before they tap again.
 */
#include "client/FollowCommand.h"
#include "client/ScriptTools.h"
#include "client/ServerAnswers.h"
#include "engine/Theatre.h"
#include "features/guide/GuideManager.h"
#include "features/role/RoleController.h"
#include "scene/Game.h"
#include "ui/AlertManager.h"
#include "ui/UIMgr.h"

namespace {
// The offer of new equipment in town, or a button of a result screen. Null if there is neither.
const Node *findNextButton()
{
	// In town, buttons such as btnClose aren't considered.
	if(the<Game>().isTown())
		return findVisibleNode("newEquip");
	if(the<UIMgr>().getShowingDlgs().empty())
		return nullptr;
	// The order is the priority: with btnContinue and btnClose both visible, btnContinue is
	// pressed.
	for(const char *name : {"btnContinue", "btnExit", "btnBack", "freeCard1", "btnClose"})
		if(const Node *button = findVisibleNode(name))
			return button;
	return nullptr;
}
}

bool FollowCommand::operator()(const std::string &level)
{
	constexpr double SECONDS_BETWEEN_TAPS = 0.6;
	skipStory();
	const bool hasLevel = the<RoleController>().get_lv() >= std::atoi(level.c_str());
	if(hasLevel && isHeroFreeInTown())
		return true;

	if(finishingBlow.update())
		return false;
	if(!the<Game>().isTown())
		startAutoBattle();

	const double secondsSinceAction = the<Theatre>().engineTime() - lastActionTime;
	// The time is tested first, so for 0.6 seconds after a tap continueWaiting isn't called and
	// its heartbeats aren't sent.
	if(secondsSinceAction >= SECONDS_BETWEEN_TAPS && !the<ServerAnswers>().continueWaiting())
		doNextStep();
	return false;
}

void FollowCommand::doNextStep()
{
	constexpr double MAX_IDLE_SECONDS = 15; // without anything to tap, all dialogs are closed after this time
	const double now = the<Theatre>().engineTime();
	const Rect tutorialTarget = the<GuideManager>().getHighlightedArea();
	if(tutorialTarget.width > 0) {
		tapAndWait(tutorialTarget.middle());
	} else if(const Node *button = findNextButton()) {
		tapAndWait(getTapPosition(*button));
	} else if(now - lastActionTime > MAX_IDLE_SECONDS && the<Game>().isTown()) {
		the<UIMgr>().closeAllDlg();
		hideAlert();
		// Restarts the idle time. Otherwise the dialogs would be closed again on the next idle
		// turn, and not after another 15 seconds.
		lastActionTime = now;
	}
}

void FollowCommand::tapAndWait(Vec2 position)
{
	tap(position);
	the<ServerAnswers>().startWaiting();
	lastActionTime = the<Theatre>().engineTime();
}
