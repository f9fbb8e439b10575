#include "features/guide/GuideRun.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/dungeon/Campaign.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"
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
#include <utility>

namespace {
constexpr double REST_SECONDS = 0.1; // seconds that a control stands still before it is pointed at
constexpr float MIN_CONTROL_WIDTH = 12; // pixels; controls are smaller until the pictures of a new dialog are loaded
constexpr double MAX_WAIT_SECONDS = 8; // seconds to wait for the result of a tap
constexpr double MISSING_SECONDS = 1; // seconds without a control before the guide reacts
constexpr double MAX_SECONDS_WITHOUT_SCREEN = 10; // seconds after which a forced guide without a control ends
constexpr double REPLY_SECONDS = 2; // seconds in which a message counts as the reply to a tap
constexpr int MAX_ATTEMPTS = 3;

// Whether the finger has to wait, because something else needs the player's attention.
bool isPlayerOccupied()
{
	const auto &newFeatures = the<OpenFunction>(); // announces new features, but pauses while a dialog is open
	if(!the<SceneEntry>().isEnterSceneCompleted() || the<ScreenLock>().isLocked() || the<StoryMgr>().isPlayingStory())
		return true;
	if(newFeatures.getNewlyOpenFunctionsNum() > 0)
		return true;
	return newFeatures.isShowingOpenFunction() && the<UIMgr>().getShowingDlgs().empty();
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

// Horizontal plus vertical distance between the lower left corners.
float getDistance(const Rect &a, const Rect &b)
{
	return std::abs(a.x - b.x) + std::abs(a.y - b.y);
}
}

// ---------------------------------------------------------------- from step to step

void GuideRun::begin(const Guide &guide)
{
	current = {guide.id, 1};
	failedAttempts = 0;
	tappedAt = -REPLY_SECONDS;

	const bool blocksOtherScreens = isTeachingFeature() || isForced();
	if(blocksOtherScreens && getStep().screen == TOWN)
		the<UIMgr>().closeAllDlg();
	if(isTeachingFeature())
		stopHeroOnErrand();

	frameTimer = the<Timers>().every(0, [this](double dt) { update(dt); });
	startStep(1);
}

void GuideRun::startStep(int number)
{
	overlay.hide();
	current.step = number;
	progress = {};
	waitSeconds = missingSeconds = 0;
	currentControl = nextControl = {};

	pressedButtons.clear();
	Joystick *stick = getStep(number).screen == BATTLE ? the<Huds>().getJoystick() : nullptr;
	if(stick)
		buttonSubscription = stick->addListener([this](const JsEvent &event) {
			if(event.value > 0)
				pressedButtons.insert(event.type);
		});

	stepEffects = nullptr; // end the old lesson before the next one begins
	stepEffects = startStepEffects(current.guideId, number, getStep(number), progress);
}

void GuideRun::continueWithStep(int nextStep)
{
	if(nextStep > countSteps())
		return onEnded({GuideEnd::done});
	saveStep();
	startStep(nextStep);
}

// The server stores each player's progress, except for optional steps.
void GuideRun::saveStep() const
{
	if(CHECK_POINT_ENABLED && !getStep().isOptional)
		the<RoleController>().save_check_point(current.guideId, fillPlaceholders("cp_guide_step_%d", {current.step}));
}

void GuideRun::stop()
{
	current = {};
	overlay.hide();
	frameTimer.stop();
	buttonSubscription.cancel();
	stepEffects = nullptr;
}

// ---------------------------------------------------------------- what the player sees and does

void GuideRun::update(double dt)
{
	if(the<GameSocket>().get_socket_state() != Connection::connected)
		return onEnded({GuideEnd::cut});
	if(isGuideFinished())
		return onEnded({GuideEnd::done});
	if(isPlayerOccupied() || isCloseButtonWaiting() || progress.hidesFinger || the<Turns>().isArrivingInTown())
		return overlay.hide();

	// The first step of a follow-up guide only opens a screen.
	if(getStep().screen.empty() && !progress.isDone) {
		progress.isDone = true;
		openStartScreen(current.guideId);
	}
	progress.isDone = progress.isDone || isFightStepDone(current.guideId, current.step, pressedButtons);

	const int nextStep = findNextStep();
	if(needsEarlierGuide(nextStep))
		return onEnded({GuideEnd::tooEarly, getStep(nextStep).earlierGuide});
	if(canStartStep(nextStep, dt))
		return continueWithStep(nextStep);

	// Wait for the result of the tap. If the step was done without a tap, only wait while the player is in town.
	if(progress.isDone && (!progress.isDoneAutomatically || isScreenInFront(TOWN)))
		return waitForNextStep(dt);

	// While the hero is walking to the goal, the finger isn't needed. Only a step with a text is shown.
	if(getStep().screen == TOWN && getStep().words.how == GuideWords::nothing && isHeroWalking())
		return overlay.hide();

	currentControl.observe(getStep(), dt);
	if(currentControl.isStill()) {
		missingSeconds = 0;
		pointAtControl();
	} else if(!currentControl.isVisible)
		handleMissingControl(dt);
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

void GuideRun::pointAtControl()
{
	constexpr float MAX_DISTANCE = 2; // farther away from the control, the finger has to move
	if(getDistance(overlay.getHighlightedArea(), currentControl.area) > MAX_DISTANCE)
		overlay.showStep(currentControl.area, getStep(), isForced(), [this] { onTapped(); });
}

void GuideRun::ControlObserver::observe(const GuideStep &step, double dt)
{
	const Node *control = isScreenInFront(step.screen) ? findControl(step) : nullptr;
	const auto *button = dynamic_cast<const MenuItem *>(control);
	const bool isDisabled = button && !button->isEnabled();
	isVisible = control && control->visibleInTree() && control->opacity() == 255 && !isDisabled;

	const Rect oldArea = area;
	area = isVisible ? getControlArea(*control) : Rect();
	const bool isResting = area.width > MIN_CONTROL_WIDTH && getDistance(area, oldArea) < 1;
	restSeconds = isResting ? restSeconds + dt : 0;
}

bool GuideRun::ControlObserver::isStill() const
{
	return restSeconds >= REST_SECONDS;
}

void GuideRun::onTapped()
{
	progress.isDone = true;
	tappedAt = the<Theatre>().engineTime();
	if(getStep().screen != BATTLE) // in a fight the player taps repeatedly
		ignoreDoubleTap(*the<Theatre>().stage()); // a second tap would undo the first
}

// The next step. Some steps are skipped if their control doesn't exist.
int GuideRun::findNextStep() const
{
	int number = current.step + 1;
	while(number <= countSteps()) {
		const GuideStep &step = getStep(number);
		const bool isSkipped = step.stepsToSkip && isScreenInFront(step.screen) && !findControl(step);
		if(!isSkipped)
			break;
		number += step.stepsToSkip;
	}
	return number;
}

// Whether the player lacks something that an earlier lesson provides, for example after closing the game during that
// lesson.
bool GuideRun::needsEarlierGuide(int stepNumber) const
{
	if(stepNumber > countSteps())
		return false;
	const GuideStep &step = getStep(stepNumber);
	if(!step.lackControl || !isScreenInFront(step.screen))
		return false;
	return findControl({step.screen, step.lackControl}) && canShowGuide(step.earlierGuide);
}

// Whether the next step can begin. Its control must be ready, and the player must have done the current step or have
// reached the screen of the next step in another way. Also observes that control, so call this once per frame.
bool GuideRun::canStartStep(int stepNumber, double dt)
{
	if(stepNumber > countSteps())
		return progress.isDone;
	const GuideStep &next = getStep(stepNumber);
	if(next.screen == BATTLE) // in a fight the button appears only when the lesson begins
		return progress.isDone;

	// The player only closed the dialog. The task's state tells whether the task was accepted.
	if(!progress.isDone && next.screen == TOWN && isTaskGuide(current.guideId))
		return false;

	const bool mayContinue = progress.isDone || next.screen != getStep().screen;
	if(!mayContinue)
		return false;
	nextControl.observe(next, dt);
	return nextControl.isStill();
}

void GuideRun::waitForNextStep(double dt)
{
	overlay.hide();
	const bool takesLonger = isHeroWalking() || the<Campaign>().isSweeping();
	if(!takesLonger)
		waitSeconds += dt;
	if(waitSeconds < MAX_WAIT_SECONDS)
		return;

	// If the player has reached the next screen, but the control isn't there, end the guide. Repeating the step might
	// cost something again.
	if(!isAtLastStep()) {
		const GuideStep &next = getStep(current.step + 1);
		const bool hasReachedNextScreen = next.screen != getStep().screen && isScreenInFront(next.screen);
		if(hasReachedNextScreen && !findControl(next))
			return onEnded({GuideEnd::givenUp});
	}

	progress.isDone = false;
	waitSeconds = 0;
	retryOrEnd();
}

// There is no control to point at. The player may have gone back or ahead, or something covers the screen for a while.
void GuideRun::handleMissingControl(double dt)
{
	overlay.hide();
	const Node *tip = the<TipsManager>().currentPanel();
	const bool isReadingTip = tip && tip->isOnStage();
	if(isReadingTip) // the next touch closes the tip
		return;

	missingSeconds += dt;
	if(missingSeconds < MISSING_SECONDS || isHeroWalking())
		return;
	if(getStep().isOptional)
		return onEnded({GuideEnd::done});
	if(isScreenInFront(getStep().screen))
		return skipMissingControl();

	if(const int number = findStepOnScreen()) {
		if(!retryOrEnd())
			return;
		if(number > current.step)
			continueWithStep(number);
		else
			startStep(number);
		return;
	}

	if(isAlertActive() || isDialogOpen(getStep().screen)) // the player is reading what covers the screen
		return;
	// The screen that the step needs is gone.
	const bool endsGuide = isForced() ? missingSeconds > MAX_SECONDS_WITHOUT_SCREEN : isTeachingFeature();
	if(endsGuide)
		onEnded({failedAttempts ? GuideEnd::givenUp : GuideEnd::overtaken});
}

// The step's screen is in front of the player, but its control isn't there.
void GuideRun::skipMissingControl()
{
	const Node *control = findControl(getStep());
	const bool isFadingIn = control && control->opacity() < 255;
	if(isFadingIn && missingSeconds < MAX_WAIT_SECONDS)
		return;
	if(getStep().stepsToSkip)
		continueWithStep(current.step + getStep().stepsToSkip);
	else
		onEnded({GuideEnd::givenUp});
}

// The nearest step whose control is in front of the player; 0 for none.
int GuideRun::findStepOnScreen() const
{
	const auto isOnScreen = [this](int number) {
		return number >= 1 && number <= countSteps() && isScreenInFront(getStep(number).screen) &&
			   findControl(getStep(number));
	};
	for(int distance = 1; distance < countSteps(); distance++)
		for(int number : {current.step - distance, current.step + distance})
			if(isOnScreen(number))
				return number;

	// If step 1 opens a screen by itself, and the player has closed that screen, start again with step 1.
	return getStep(1).screen.empty() && isScreenInFront(TOWN) ? 1 : 0;
}

// False after too many failed attempts. The guide has ended then, so that another one may run.
bool GuideRun::retryOrEnd()
{
	failedAttempts++;
	if(failedAttempts < MAX_ATTEMPTS || !isTeachingFeature())
		return true;
	onEnded({GuideEnd::givenUp});
	return false;
}

// ---------------------------------------------------------------- queries

const GuideStep &GuideRun::getStep(int number) const
{
	return findGuide(current.guideId)->steps[number - 1];
}

int GuideRun::countSteps() const
{
	return findGuide(current.guideId)->steps.size();
}

bool GuideRun::countsAsDoneIfLeft() const
{
	if(getStep().isOptional)
		return true;
	return isAtLastStep() && (progress.isDone || getStep().closesScreen());
}

bool GuideRun::isTeachingFeature() const
{
	return current.guideId && !isTaskGuide(current.guideId);
}

bool GuideRun::isForced() const
{
	return current.guideId && (findGuide(current.guideId)->kind & Guide::forced) && !getStep().isOptional;
}

bool GuideRun::hasPlayerJustTapped() const
{
	return the<Theatre>().engineTime() - tappedAt < REPLY_SECONDS;
}
