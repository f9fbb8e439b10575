#pragma once
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "features/guide/ControlObserver.h"
#include "features/guide/GuideLessons.h"
#include "features/guide/GuideOverlay.h"

struct Guide;

// How a guide has ended.
struct GuideEnd {
	enum Why {
		completed,
		interrupted, // the player has left the scene, or the connection to the server was lost
		givenUp, // there is no control to point at
		overtaken, // there is no control to point at, perhaps because the player was faster than the finger
		tooEarly // the player lacks something that an earlier guide provides
	} why;
	const Guide &guide;
	bool isDone; // the player doesn't need the guide any more, even if it wasn't completed
	bool wasAtLastStep;
	int earlierGuide; // for tooEarly; otherwise 0
};

// Leads the player through one guide. A step is over when the player has tapped its control and the next step's control
// is visible. In each frame, `update` checks what is on the screen, and does one of these:
// - It hides the finger while something else needs the player's attention.
// - It starts the next step if the player is ready for it.
// - It waits for the result of the player's tap. If there is none, the player has to tap again.
// - It points at the step's control.
// - If that control is missing, it continues with the step whose control is on the screen, or ends the guide.
// So no lost reply, and no screen that is opened or closed, can leave the player stuck.
class GuideRun {
public:
	// The callback is called after a guide has ended, so it may begin the next one. It isn't called by `stop`.
	explicit GuideRun(std::function<void(const GuideEnd &)> onEnded) : onEnded(std::move(onEnded)) {}

	void begin(const Guide &guide);
	void continueWithStep(int nextStep); // reports the current step as done and starts the given step
	void interrupt(); // ends the guide because the player leaves the scene
	void stop();

	const Guide *getGuide() const { return guide; } // null if no guide runs
	int getGuideId() const; // 0 if no guide runs
	int getStepNumber() const { return stepNumber; }
	const GuideStep &getStep() const { return getStep(stepNumber); }
	bool isTeachingFeature() const; // the guide teaches a feature, not a task
	bool isForced() const; // the guide blocks everything else
	bool hasPlayerJustTapped() const; // within the last moments, so that a reply of the server may belong to the tap
	bool isLampKeeperSpeaking() const { return overlay.isLampKeeperSpeaking(); }
	// Returns the area that the finger points at. It is empty if there is none.
	Rect getHighlightedArea() const { return overlay.getHighlightedArea(); }

private:
	const GuideStep &getStep(int number) const;
	int countSteps() const;
	bool isAtLastStep() const { return stepNumber == countSteps(); }
	void startStep(int number);
	void saveStep() const; // saves the current step on the server
	void end(GuideEnd::Why why, int earlierGuide = 0);
	bool isDoneAfter(GuideEnd::Why why) const;
	bool countsAsDoneIfLeft() const;
	void update(double dt);
	bool isGuideFinished() const;
	bool isCloseButtonWaiting() const;
	void doAutomaticStep();
	bool mayLeaveStepFor(int nextStep) const;
	bool waitsForControl(int nextStep) const;
	void pointAtControl(double dt);
	void showFinger();
	void onTapped();
	void waitForResult(double dt);
	bool hasReachedScreenWithoutControl() const;
	bool hasFailedTooOften() const;
	void handleMissingControl(double dt);
	void skipMissingControl();
	void goToStepOnScreen(int otherStep);
	void endIfScreenIsGone();

	std::function<void(const GuideEnd &)> onEnded;
	const Guide *guide = nullptr; // null if no guide runs
	int stepNumber = 0; // from 1; 0 if no guide runs
	GuideOverlay overlay;
	Timer frameTimer;
	ControlObserver currentControl, nextControl;
	GuideProgress progress;
	// Seconds since the player did what the step asks, and seconds without a control to point at.
	double waitSeconds = 0, missingSeconds = 0;
	int failedAttempts = 0; // counted over all steps of the guide
	double tappedAt = 0;
	std::shared_ptr<void> stepEffects; // what `startStepEffects` has returned for this step
	std::set<int> pressedButtons; // buttons pressed in the fight since the step began
	Subscription buttonSubscription;
};
