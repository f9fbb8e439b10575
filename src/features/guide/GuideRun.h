#pragma once
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "features/guide/GuideLessons.h"
#include "features/guide/GuideOverlay.h"

struct Guide;

// Why a guide has ended.
struct GuideEnd {
	enum Why {
		done,
		cut, // the connection to the server was lost
		givenUp, // there is no control to point at
		overtaken, // there is no control to point at, perhaps because the player was faster than the finger
		tooEarly // the player lacks something that an earlier guide provides
	} why;
	int earlierGuide = 0; // for tooEarly: the earlier guide
};

// Leads the player through one guide. Each frame it checks what is on the screen: a step is over when the player has
// tapped its control and the next step's control is visible. So if a reply gets lost, or a screen is opened or closed,
// the guide continues from where the player is, or ends.
class GuideRun {
public:
	// The callback is called when the guide ends, before its state is cleared. It has to call `stop`, which clears the
	// state.
	explicit GuideRun(std::function<void(GuideEnd)> onEnded) : onEnded(std::move(onEnded)) {}

	void begin(const Guide &guide);
	void continueWithStep(int nextStep); // reports the current step as done and starts the given step
	void saveStep() const; // saves the current step on the server
	void stop();

	int getGuideId() const { return current.guideId; } // 0 if no guide runs
	int getStepNumber() const { return current.step; }
	const GuideStep &getStep() const { return getStep(current.step); }
	bool isAtLastStep() const { return current.step == countSteps(); }
	bool countsAsDoneIfLeft() const; // whether a player who leaves the scene now has finished the guide
	bool isTeachingFeature() const; // the guide teaches a feature, not a task
	bool isForced() const; // the guide blocks everything else
	bool hasPlayerJustTapped() const; // within the last moments, so that a reply of the server may belong to the tap
	bool isLampKeeperSpeaking() const { return overlay.isLampKeeperSpeaking(); }
	// Returns the area that the finger points at. It is empty if there is none.
	Rect getHighlightedArea() const { return overlay.getHighlightedArea(); }

private:
	// Observes a control. The finger points at the control as soon as the control has stopped moving.
	struct ControlObserver {
		Rect area;
		double restSeconds = 0;
		bool isVisible = false;
		void observe(const GuideStep &step, double dt); // to be called once per frame
		bool isStill() const;
	};

	const GuideStep &getStep(int number) const;
	int countSteps() const;
	void startStep(int stepNumber);
	void update(double dt);
	void onTapped();
	bool isGuideFinished() const;
	bool isCloseButtonWaiting() const;
	void pointAtControl();
	int findNextStep() const;
	bool needsEarlierGuide(int stepNumber) const;
	bool canStartStep(int stepNumber, double dt);
	void waitForNextStep(double dt);
	void handleMissingControl(double dt);
	void skipMissingControl();
	int findStepOnScreen() const;
	bool retryOrEnd();

	std::function<void(GuideEnd)> onEnded;
	struct {
		int guideId = 0, step = 0;
	} current;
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
