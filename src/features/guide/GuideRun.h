#pragma once
#include "engine/Signal.h"
#include "engine/Timers.h"
#include "features/guide/GuideLessons.h"
#include "features/guide/GuideOverlay.h"

struct Guide;

// Why a guide is over.
struct GuideEnd {
	enum Why {
		done,
		cut, // the line to the server is
		givenUp, // there is nothing to point at
		overtaken, // the same, but perhaps only because he was quicker than the finger
		tooEarly // he lacks what an earlier one would have brought
	} why;
	int earlier = 0; // which, then
};

// Leads the player through one guide. It looks each frame at what stands before him: a step is over when he has tapped
// its control and the next one shows. So whatever happens meanwhile, a lost answer, a screen that is closed or opened,
// the guide goes on from where he is, or lets go of him.
class GuideRun {
public:
	// `ends` is called while all still stands as it was; who hears it calls `stop`.
	explicit GuideRun(std::function<void(GuideEnd)> ends) : ends(std::move(ends)) {}

	void begin(const Guide &guide);
	void advance(int to); // what came before is done
	void tellStep() const; // to the server
	void stop();

	int guide() const { return now.guide; } // 0 when none runs
	int number() const { return now.step; }
	const GuideStep &step() const { return step(now.step); }
	bool isAtLast() const { return now.step == length(); }
	bool isAsGoodAsDone() const; // who leaves now misses nothing of it
	bool leadsAway() const; // through something that isn't a task
	bool isForced() const; // it allows nothing else
	bool hasJustTapped() const; // what comes now may be the answer
	bool speaks() const { return overlay.speaks(); }
	Rect hole() const { return overlay.hole(); } // where the finger points; empty for nowhere

private:
	// A control that is to be pointed at once it stands still.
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
	double waits = 0, lost = 0; // seconds since he did what the step asks, and without anything to point at
	int vain = 0; // what the player did for nothing in this guide
	double tappedAt = 0;
	std::shared_ptr<void> lesson; // what is different as long as the step lasts
	std::set<int> input; // what he pressed in the fight since it began
	Subscription buttons;
};
