#include "features/guide/GuideRun.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/dungeon/Campaign.h"
#include "features/guide/GuideNeeds.h"
#include "features/guide/GuideSight.h"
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
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/TipsManager.h"
#include "ui/Turns.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
constexpr double RESTS = 0.1; // seconds that a control stands still before it is pointed at
constexpr float DOT = 12; // pixels; until a dialog's pictures are loaded, its controls are smaller than this
constexpr double PATIENCE = 8; // seconds to wait for the result of a tap
constexpr double MISSING_SECONDS = 1; // seconds without a control before the guide reacts
constexpr double ABANDONED = 10; // seconds after which a forced guide without a control ends
constexpr double REPLY_SECONDS = 2; // seconds in which a message counts as the reply to a tap
constexpr int MAX_ATTEMPTS = 3;

bool isPlayerOccupied()
{
	const auto &opened = the<OpenFunction>(); // announces new features, but pauses while a dialog is open
	return !the<SceneEntry>().isEnterSceneCompleted() || the<ScreenLock>().isLocked() ||
		   the<StoryMgr>().isPlayingStory() || opened.getNewlyOpenFunctionsNum() > 0 ||
		   (opened.isShowingOpenFunction() && the<UIMgr>().getShowingDlgs().empty());
}

bool isHeroWalking()
{
	const MainRole *hero = the<Game>().getMainRole();
	return hero && hero->path.isFindingPath() && hero->currentAct(); // without an act, the hero was stopped on the way
}
}

// ---------------------------------------------------------------- from step to step

void GuideRun::begin(const Guide &guide)
{
	now = {guide.id, 1};
	failedAttempts = 0;
	tappedAt = -REPLY_SECONDS;
	if(getStep().screen == TOWN && (isTeachingFeature() || isForced()))
		the<UIMgr>().closeAllDlg();
	if(MainRole *hero = the<Game>().getMainRole(); hero && isTeachingFeature()) {
		hero->path.cancelAutoFindPath();
		the<Turns>().removeEntries(Turns::errand);
		hero->stand();
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eNPC))
			if(auto *npc = dynamic_cast<NPC *>(obj)) // the hero may have been on the way to this NPC
				npc->setMainRoleFindingPath(false);
	}
	frameTimer = the<Timers>().every(0, [this](double dt) { update(dt); });
	startStep(1);
}

void GuideRun::startStep(int number)
{
	overlay.hide();
	now.step = number;
	progress = {};
	waitSeconds = missingSeconds = 0;
	currentControl = nextControl = {};
	pressedButtons.clear();
	if(Joystick *stick = getStep(number).screen == BATTLE ? the<Huds>().getJoystick() : nullptr)
		buttonSubscription = stick->addListener([this](const JsEvent &event) {
			if(event.value > 0)
				pressedButtons.insert(event.type);
		});
	stepEffects = nullptr; // end the old lesson before the next one begins
	stepEffects = startStepEffects(now.guideId, number, getStep(number), progress);
}

void GuideRun::finishStep(int nextStep)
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
		the<RoleController>().save_check_point(now.guideId, fillPlaceholders("cp_guide_step_%d", {now.step}));
}

void GuideRun::stop()
{
	now = {};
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
	const bool isGone =
		getStep().closesScreen() && !isDialogOpen(getStep().screen); // no matter how the player closed the screen
	if(isAtLastStep() && (progress.isDone || isGone)) // no next step to wait for
		return onEnded({GuideEnd::done});
	// End an optional hint if the player has already started what it suggests. Another tap would cancel that.
	if(getStep().isOptional && the<Screens>().isInterruptionBlocked())
		return onEnded({GuideEnd::done});
	// Don't point at the close button while the server's reply to a request is pending.
	const bool comesForIt = getStep().closesScreen() && the<GameSocket>().isAnyReplyPending();
	if(isPlayerOccupied() || comesForIt || progress.hidesFinger || the<Turns>().isArrivingInTown())
		return overlay.hide();
	if(getStep().screen.empty() && !std::exchange(progress.isDone, true))
		openStartScreen(now.guideId);
	progress.isDone = progress.isDone || isFightStepDone(now.guideId, now.step, pressedButtons);
	const int next = findNextStep();
	if(needsEarlierGuide(next))
		return onEnded({GuideEnd::tooEarly, getStep(next).earlierGuide});
	if(canStartStep(next, dt))
		return finishStep(next);
	// Wait for the result of the tap. If the step was done without a tap, only wait while the player is in town.
	if(progress.isDone && (!progress.isDoneAutomatically || isScreenInFront(TOWN)))
		return waitForNextStep(dt);
	// While the hero is walking to the goal, the finger isn't needed. Only a step with a text is shown.
	if(getStep().screen == TOWN && getStep().words.how == GuideWords::nothing && isHeroWalking())
		return overlay.hide();
	if(currentControl.checkControlIsStill(getStep(), dt)) {
		missingSeconds = 0;
		if(const Rect hole = overlay.getHighlightedArea();
		   std::abs(hole.x - currentControl.area.x) + std::abs(hole.y - currentControl.area.y) > 2)
			overlay.showStep(currentControl.area, getStep(), isForced(), [this] { onTapped(); });
		return;
	}
	if(!currentControl.isVisible)
		handleMissingControl(dt);
}

bool GuideRun::ControlObserver::checkControlIsStill(const GuideStep &step, double dt)
{
	const Node *control = isScreenInFront(step.screen) ? findControl(step) : nullptr;
	const auto *button = dynamic_cast<const MenuItem *>(control);
	isVisible = control && control->visibleInTree() && control->opacity() == 255 && (!button || button->isEnabled());
	const Rect seen = isVisible ? getControlArea(*control) : Rect();
	const bool still = seen.width > DOT && std::abs(seen.x - area.x) + std::abs(seen.y - area.y) < 1;
	area = seen;
	restSeconds = still ? restSeconds + dt : 0;
	return restSeconds >= RESTS;
}

void GuideRun::onTapped()
{
	progress.isDone = true;
	tappedAt = the<Theatre>().engineTime();
	if(getStep().screen != BATTLE) // in a fight the player taps repeatedly
		ignoreSecondTap(*the<Theatre>().stage()); // a second tap would undo the first
}

// The next step. Some steps are skipped if their control doesn't exist.
int GuideRun::findNextStep() const
{
	int number = now.step + 1;
	while(number <= countSteps() && getStep(number).stepsToSkip && isScreenInFront(getStep(number).screen) &&
		  !findControl(getStep(number)))
		number += getStep(number).stepsToSkip;
	return number;
}

// Whether the player lacks something that an earlier lesson provides, for example after closing the game during that
// lesson.
bool GuideRun::needsEarlierGuide(int stepNumber) const
{
	const GuideStep *next = stepNumber > countSteps() ? nullptr : &getStep(stepNumber);
	return next && next->lackControl && isScreenInFront(next->screen) &&
		   findControl({next->screen, next->lackControl}) && canShowGuide(next->earlierGuide);
}

// Whether the next step can begin. Its control must be ready, and the player must have done the current step or have
// reached the screen of the next step in another way.
bool GuideRun::canStartStep(int stepNumber, double dt)
{
	if(stepNumber > countSteps() ||
	   getStep(stepNumber).screen == BATTLE) // in a fight the button appears only when the lesson begins
		return progress.isDone;
	const GuideStep &next = getStep(stepNumber);
	if(!progress.isDone && next.screen == TOWN && isTaskGuide(now.guideId))
		return false; // the player only closed the dialog; the task's state tells whether it was accepted
	return (progress.isDone || next.screen != getStep().screen) && nextControl.checkControlIsStill(next, dt);
}

void GuideRun::waitForNextStep(double dt)
{
	overlay.hide();
	waitSeconds += isHeroWalking() || the<Campaign>().isSweeping() ? 0 : dt;
	if(waitSeconds < PATIENCE)
		return;
	// If the player has reached the next screen, but the control isn't there, end the guide. Repeating the step might
	// cost something again.
	const int next = now.step + 1;
	if(next <= countSteps() && getStep(next).screen != getStep().screen && isScreenInFront(getStep(next).screen) &&
	   !findControl(getStep(next)))
		return onEnded({GuideEnd::givenUp});
	progress.isDone = false;
	waitSeconds = 0;
	retryOrEnd();
}

// There is no control to point at. The player may have gone back or ahead, or something covers the screen for a while.
void GuideRun::handleMissingControl(double dt)
{
	overlay.hide();
	// The player is reading a tip; the next touch closes it.
	if(const Node *tip = the<TipsManager>().currentPanel(); tip && tip->isOnStage())
		return;
	missingSeconds += dt;
	if(missingSeconds < MISSING_SECONDS || isHeroWalking())
		return;
	const GuideStep &missing = getStep();
	if(missing.isOptional)
		return onEnded({GuideEnd::done});
	if(isScreenInFront(missing.screen)) {
		const Node *control = findControl(missing);
		if(control && control->opacity() < 255 && missingSeconds < PATIENCE) // the control is still fading in
			return;
		return missing.stepsToSkip ? finishStep(now.step + missing.stepsToSkip) : onEnded({GuideEnd::givenUp});
	}
	if(const int number = findStepOnScreen()) {
		if(retryOrEnd())
			number > now.step ? finishStep(number) : startStep(number);
		return;
	}
	if(isAlertActive() || isDialogOpen(missing.screen)) // the player is reading what covers the screen
		return;
	if(isForced() ? missingSeconds > ABANDONED : isTeachingFeature()) // the screen that the step needs is gone
		onEnded({failedAttempts ? GuideEnd::givenUp : GuideEnd::overtaken});
}

// The nearest step whose control is in front of the player; 0 for none.
int GuideRun::findStepOnScreen() const
{
	for(int away = 1; away < countSteps(); away++)
		for(int number : {now.step - away, now.step + away})
			if(number >= 1 && number <= countSteps() && isScreenInFront(getStep(number).screen) &&
			   findControl(getStep(number)))
				return number;
	// If step 1 opens a screen by itself, and the player has closed that screen, start again with step 1.
	return getStep(1).screen.empty() && isScreenInFront(TOWN) ? 1 : 0;
}

// False after too many failed attempts. The guide has ended then, so that another one may run.
bool GuideRun::retryOrEnd()
{
	if(++failedAttempts < MAX_ATTEMPTS || !isTeachingFeature())
		return true;
	onEnded({GuideEnd::givenUp});
	return false;
}

// ---------------------------------------------------------------- queries

const GuideStep &GuideRun::getStep(int number) const
{
	return findGuide(now.guideId)->steps[number - 1];
}

int GuideRun::countSteps() const
{
	return findGuide(now.guideId)->steps.size();
}

bool GuideRun::countsAsDoneIfLeft() const
{
	return getStep().isOptional || (isAtLastStep() && (progress.isDone || getStep().closesScreen()));
}

bool GuideRun::isTeachingFeature() const
{
	return now.guideId && !isTaskGuide(now.guideId);
}

bool GuideRun::isForced() const
{
	return now.guideId && (findGuide(now.guideId)->kind & Guide::forced) && !getStep().isOptional;
}

bool GuideRun::hasPlayerJustTapped() const
{
	return the<Theatre>().engineTime() - tappedAt < REPLY_SECONDS;
}
