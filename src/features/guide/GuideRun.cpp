#include "features/guide/GuideRun.h"
#include "core/Log.h"
#include "engine/Theatre.h"
#include "features/dungeon/CampaignSweep.h"
#include "features/guide/GuideSight.h"
#include "features/guide/GuideSteps.h"
#include "features/guide/TaskGuides.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/NPC.h"
#include "ui/AlertManager.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr double MAX_WAIT_SECONDS = 8; // seconds to wait for the result of a tap, or until a control has faded in
constexpr double REPLY_SECONDS = 2; // seconds in which a message counts as the reply to a tap
constexpr int MAX_ATTEMPTS = 3;

// Whether the finger has to wait, because something else needs the player's attention.
bool isPlayerOccupied()
{
	if(!the<SceneEntry>().isEnterSceneCompleted() || the<ScreenLock>().isLocked() || the<StoryMgr>().isPlayingStory())
		return true;
	if(the<Turns>().isArrivingInTown() || the<OpenFunction>().getNewlyOpenFunctionsNum() > 0)
		return true;
	// The announcement of a new feature pauses while a dialog is open.
	return the<OpenFunction>().isShowingOpenFunction() && the<UIMgr>().getShowingDlgs().empty();
}

bool isReadingTip()
{
	const Node *tip = the<TipsManager>().currentPanel();
	return tip && tip->isOnStage();
}

bool isHeroWalking()
{
	const MainRole *hero = the<Game>().getMainRole();
	return hero && hero->path.isFindingPath() && hero->currentAct(); // without an act, the hero was stopped on the way
}

void stopHeroOnErrand()
{
	MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return;
	hero->path.cancelAutoFindPath();
	the<Turns>().removeEntries(Turns::errand);
	hero->stand();
	for(Obj *obj : the<Scene>().findObjsByType(ObjType::eNPC))
		if(auto *npc = dynamic_cast<NPC *>(obj)) // the hero may have been on the way to this NPC
			npc->setMainRoleFindingPath(false);
}
}

// ---------------------------------------------------------------- from step to step

void GuideRun::begin(const Guide &newGuide)
{
	guide = &newGuide;
	stepNumber = 1;
	failedAttempts = 0;
	tappedAt = -REPLY_SECONDS;

	const bool blocksOtherScreens = isTeachingFeature() || isForced();
	if(blocksOtherScreens && guide->beginsInTown())
		the<UIMgr>().closeAllDlg();
	if(isTeachingFeature())
		stopHeroOnErrand();

	frameTimer = the<Timers>().every(0, [this](double dt) { update(dt); });
	startStep(1);
}

void GuideRun::startStep(int number)
{
	overlay.hide();
	stepNumber = number;
	progress = {};
	waitSeconds = missingSeconds = 0;
	currentControl = nextControl = {};

	pressedButtons.clear();
	Joystick *stick = getStep().screen == BATTLE ? the<Huds>().getJoystick() : nullptr;
	if(stick)
		buttonSubscription = stick->addListener([this](const JsEvent &event) {
			if(event.value > 0)
				pressedButtons.insert(event.type);
		});

	stepEffects = nullptr; // end the old lesson before the next one begins
	stepEffects = startStepEffects(guide->id, number, getStep(), progress);
}

void GuideRun::continueWithStep(int nextStep)
{
	if(nextStep > countSteps())
		return end(GuideEnd::completed);
	saveStep();
	startStep(nextStep);
}

// The server stores each player's progress, except for optional steps.
void GuideRun::saveStep() const
{
	if(CHECK_POINT_ENABLED && !getStep().isOptional)
		the<RoleController>().save_check_point(guide->id, fillPlaceholders("cp_guide_step_%d", {stepNumber}));
}

// ---------------------------------------------------------------- each frame

void GuideRun::update(double dt)
{
	if(the<GameSocket>().get_socket_state() != Connection::connected)
		return end(GuideEnd::interrupted);
	if(isGuideFinished())
		return end(GuideEnd::completed);
	if(isPlayerOccupied() || isCloseButtonWaiting() || progress.hidesFinger)
		return overlay.hide();

	doAutomaticStep();
	const int nextStep = findNextStep(*guide, stepNumber);
	if(const int missingGuide = findMissingGuide(*guide, nextStep))
		return end(GuideEnd::tooEarly, missingGuide);

	const bool mayContinue = mayLeaveStepFor(nextStep);
	const bool needsControl = waitsForControl(nextStep);
	if(mayContinue && needsControl)
		nextControl.observe(getStep(nextStep), dt);
	if(mayContinue && (!needsControl || nextControl.isStill()))
		return continueWithStep(nextStep);

	// If the step was done without a tap, there is only something to wait for while the player is in town.
	const bool isWaitingForResult = progress.isDone && (!progress.isDoneAutomatically || isScreenInFront(TOWN));
	if(isWaitingForResult)
		waitForResult(dt);
	else
		pointAtControl(dt);
}

bool GuideRun::isGuideFinished() const
{
	// It doesn't matter how the player closed the screen.
	const bool isScreenClosed = getStep().closesScreen() && !isDialogOpen(getStep().screen);
	if(isAtLastStep() && (progress.isDone || isScreenClosed))
		return true;

	// End an optional hint if the player has already started what it suggests. Another tap would cancel that.
	return getStep().isOptional && the<Screens>().isInterruptionBlocked();
}

// Whether the finger can't point at the close button yet, because the server's reply to a request is pending.
bool GuideRun::isCloseButtonWaiting() const
{
	return getStep().closesScreen() && the<GameSocket>().isAnyReplyPending();
}

// Opens the screen of a follow-up guide in its first step, and notices what the player has done in a fight.
void GuideRun::doAutomaticStep()
{
	if(getStep().screen.empty() && !progress.isDone) {
		progress.isDone = true;
		openStartScreen(guide->id);
	}
	progress.isDone = progress.isDone || isFightStepDone(guide->id, stepNumber, pressedButtons);
}

// Whether the player has done the current step, or has reached the screen of the next step in another way.
bool GuideRun::mayLeaveStepFor(int nextStep) const
{
	if(progress.isDone)
		return true;
	if(nextStep > countSteps())
		return false;

	const std::string &nextScreen = getStep(nextStep).screen;
	if(nextScreen == BATTLE)
		return false;
	// The player only closed the dialog. The task's state tells whether the task was accepted.
	if(nextScreen == TOWN && isTaskGuide(guide->id))
		return false;
	return nextScreen != getStep().screen;
}

// Whether this step can't begin before its control stands still. In a fight, the button only appears with the lesson.
bool GuideRun::waitsForControl(int nextStep) const
{
	return nextStep <= countSteps() && getStep(nextStep).screen != BATTLE;
}

// ---------------------------------------------------------------- pointing at the control

void GuideRun::pointAtControl(double dt)
{
	// While the hero is walking to the goal, the finger isn't needed. Only a step with a text is shown.
	if(getStep().screen == TOWN && getStep().words.how == GuideWords::nothing && isHeroWalking())
		return overlay.hide();

	currentControl.observe(getStep(), dt);
	if(currentControl.isStill()) {
		missingSeconds = 0;
		showFinger();
	} else if(!currentControl.isVisible()) {
		handleMissingControl(dt);
	}
}

void GuideRun::showFinger()
{
	constexpr float MAX_DISTANCE = 2; // farther away from the control, the finger has to move
	if(getDistance(overlay.getHighlightedArea(), currentControl.getArea()) > MAX_DISTANCE)
		overlay.showStep(currentControl.getArea(), getStep(), isForced(), [this] { onTapped(); });
}

void GuideRun::onTapped()
{
	progress.isDone = true;
	tappedAt = the<Theatre>().engineTime();
	if(getStep().screen != BATTLE) // in a fight the player taps repeatedly
		ignoreDoubleTap(*the<Theatre>().stage()); // a second tap would undo the first
}

// ---------------------------------------------------------------- after the tap

void GuideRun::waitForResult(double dt)
{
	overlay.hide();
	const bool takesLonger = isHeroWalking() || the<CampaignSweep>().isSweeping();
	if(!takesLonger)
		waitSeconds += dt;
	if(waitSeconds < MAX_WAIT_SECONDS)
		return;

	if(hasReachedScreenWithoutControl()) // repeating the step might cost something again
		return end(GuideEnd::givenUp);
	progress.isDone = false;
	waitSeconds = 0;
	failedAttempts++;
	if(hasFailedTooOften())
		end(GuideEnd::givenUp);
}

// Whether the tap has led to the next screen, but what the next step needs isn't there.
bool GuideRun::hasReachedScreenWithoutControl() const
{
	if(isAtLastStep())
		return false;
	const GuideStep &next = getStep(stepNumber + 1);
	return next.screen != getStep().screen && isScreenInFront(next.screen) && !findControl(next);
}

// Then the guide ends, so that another one may run. Guides for tasks are repeated without a limit.
bool GuideRun::hasFailedTooOften() const
{
	return failedAttempts >= MAX_ATTEMPTS && isTeachingFeature();
}

// ---------------------------------------------------------------- without a control

// The player may have gone back or ahead, or something covers the screen for a while.
void GuideRun::handleMissingControl(double dt)
{
	constexpr double SECONDS_UNTIL_REACTION = 1;
	overlay.hide();
	if(isReadingTip()) // the next touch closes the tip
		return;
	missingSeconds += dt;
	if(missingSeconds < SECONDS_UNTIL_REACTION || isHeroWalking())
		return;

	if(getStep().isOptional)
		end(GuideEnd::completed);
	else if(isScreenInFront(getStep().screen))
		skipMissingControl();
	else if(const int otherStep = findStepOnScreen(*guide, stepNumber))
		goToStepOnScreen(otherStep);
	else
		endIfScreenIsGone();
}

// The step's screen is in front of the player, but its control isn't there.
void GuideRun::skipMissingControl()
{
	const Node *control = findControl(getStep());
	const bool isFadingIn = control && control->opacity() < 255;
	if(isFadingIn && missingSeconds < MAX_WAIT_SECONDS)
		return;
	if(getStep().stepsToSkip)
		continueWithStep(stepNumber + getStep().stepsToSkip);
	else
		end(GuideEnd::givenUp);
}

void GuideRun::goToStepOnScreen(int otherStep)
{
	failedAttempts++;
	if(hasFailedTooOften())
		end(GuideEnd::givenUp);
	else if(otherStep > stepNumber)
		continueWithStep(otherStep);
	else
		startStep(otherStep);
}

void GuideRun::endIfScreenIsGone()
{
	constexpr double MAX_SECONDS_IF_FORCED = 10;
	const bool isReadingSomething = isAlertActive() || isDialogOpen(getStep().screen); // it covers the step's screen
	if(isReadingSomething)
		return;

	const bool endsGuide = isForced() ? missingSeconds > MAX_SECONDS_IF_FORCED : isTeachingFeature();
	if(endsGuide)
		end(failedAttempts ? GuideEnd::givenUp : GuideEnd::overtaken);
}

// ---------------------------------------------------------------- the end of the guide

void GuideRun::end(GuideEnd::Why why, int earlierGuide)
{
	const GuideEnd result{why, *guide, isDoneAfter(why), isAtLastStep(), earlierGuide};
	if(result.isDone)
		saveStep();
	if(why == GuideEnd::givenUp || why == GuideEnd::overtaken)
		cclog("guide %d ends at step %d: its control is not on the screen", guide->id, stepNumber);
	stop();
	onEnded(result);
}

void GuideRun::interrupt()
{
	if(guide)
		end(GuideEnd::interrupted);
}

void GuideRun::stop()
{
	guide = nullptr;
	stepNumber = 0;
	overlay.hide();
	frameTimer.stop();
	buttonSubscription.cancel();
	stepEffects = nullptr;
}

bool GuideRun::isDoneAfter(GuideEnd::Why why) const
{
	switch(why) {
	case GuideEnd::completed: return true;
	case GuideEnd::interrupted: return countsAsDoneIfLeft();
	// The player can continue without this guide, and later guides must not wait for it forever.
	case GuideEnd::givenUp:
	case GuideEnd::overtaken: return guide->isUrgent() && !guide->isForced();
	case GuideEnd::tooEarly: break;
	}
	return false;
}

// Whether a player who leaves the scene now has finished the guide.
bool GuideRun::countsAsDoneIfLeft() const
{
	if(getStep().isOptional)
		return true;
	return isAtLastStep() && (progress.isDone || getStep().closesScreen());
}

// ---------------------------------------------------------------- queries

int GuideRun::getGuideId() const
{
	return guide ? guide->id : 0;
}

const GuideStep &GuideRun::getStep(int number) const
{
	return guide->steps[number - 1];
}

int GuideRun::countSteps() const
{
	return guide->steps.size();
}

bool GuideRun::isTeachingFeature() const
{
	return guide && !isTaskGuide(guide->id);
}

bool GuideRun::isForced() const
{
	return guide && guide->isForced() && !getStep().isOptional;
}

bool GuideRun::hasPlayerJustTapped() const
{
	return the<Theatre>().engineTime() - tappedAt < REPLY_SECONDS;
}
