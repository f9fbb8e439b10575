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
	int earlier = 0; // for tooEarly: the earlier guide
};

// Leads the player through one guide. Each frame it checks what is on the screen: a step is over when the player has
// tapped its control and the next step's control is visible. So if a reply gets lost, or a screen is opened or closed,
// the guide continues from where the player is, or ends.
class GuideRun {
public:
	// The callback is called when the guide ends, before its state is cleared. It has to call `stop`, which clears the
	// state.
	explicit GuideRun(std::function<void(GuideEnd)> ends) : ends(std::move(ends)) {}

	void begin(const Guide &guide);
	void advance(int to); // reports the current step as done and starts the given step
	void tellStep() const; // saves the current step on the server
	void stop();

	int guide() const { return now.guide; } // 0 if no guide runs
	int number() const { return now.step; }
	const GuideStep &step() const { return step(now.step); }
	bool isAtLast() const { return now.step == length(); }
	bool isAsGoodAsDone() const; // the player may leave now without missing anything
	bool leadsAway() const; // the guide teaches a feature, not a task
	bool isForced() const; // the guide blocks everything else
	bool hasJustTapped() const; // so a message from the server may be the reply to that tap
	bool speaks() const { return overlay.speaks(); }
	Rect hole() const { return overlay.hole(); } // the area the finger points at; empty for none

private:
	// Observes a control. The finger points at it as soon as it has stopped moving.
	struct Sight {
		Rect at;
		double rests = 0;
		bool there = false;
		bool look(const GuideStep &step, double dt);
	};

	const GuideStep &step(int number) const;
	int length() const;
	void go(int step);
	void watch(double dt);
	void tapped();
	int following() const;
	bool learnsFirst(int number) const;
	bool comesNext(int number, double dt);
	void wait(double dt);
	void find(double dt);
	int whereHeIs() const;
	bool mayTryAgain();

	std::function<void(GuideEnd)> ends;
	struct {
		int guide = 0, step = 0;
	} now;
	GuideOverlay overlay;
	Timer ticks;
	Sight here, ahead;
	GuideProgress progress;
	// Seconds since the player did what the step asks, and seconds without a control to point at.
	double waits = 0, lost = 0;
	int vain = 0; // failed attempts in this guide
	double tappedAt = 0;
	std::shared_ptr<void> lesson; // what `teach` started for this step
	std::set<int> input; // buttons pressed in the fight since the step began
	Subscription buttons;
};
