#pragma once
#include "core/Event.h"
#include "engine/Timers.h"
#include "features/guide/GuideId.h"
#include "features/guide/GuideLessons.h"
#include "features/guide/GuideOverlay.h"
#include "features/guide/NewEquipShow.h"

struct Guide;

// Leads the player through what is new, a guide at a time. It looks each frame at what stands before him: a step is
// over when he has tapped its control and the next one shows. So whatever happens meanwhile, a lost answer, a screen
// that is closed or opened, the guide goes on from where he is, or lets go of him.
class GuideManager {
public:
	struct Info {
		int guide = 0, step = 0;
	};

	void start(); // hears what begins guides

	Info getCurGuideInfo() const { return now; } // 0 when none runs
	bool isCurGuideForce() const; // the one that runs allows nothing else
	bool withIntroductionNode() const { return overlay.speaks(); }
	// Through something that isn't a task: nobody else may take the player aside.
	bool leadsAway() const;
	int get_guide_skill_id() const { return guideSkill; } // the one that the player has just learnt; 0 for none
	const NewEquip &getNewEquip() const { return newEquip; } // that he hasn't put on yet

	void showGuide(int guide); // unless another runs that is as urgent, or he knows it
	void finishStep(int guide, int step);
	void close_cur_guide();
	void leaveScene(); // an urgent one comes again in the next town
	void arriveInTown(); // shows what is due there
	void beginFight(); // and in a barrier, where he learns to use what is new
	Rect hole() const { return overlay.hole(); } // where the finger points; empty for nowhere

private:
	// A control that is to be pointed at once it stands still.
	struct Sight {
		Rect at;
		double rests = 0;
		bool there = false;
		bool look(const GuideStep &step, double dt);
	};

	void tapped();
	void begin(const Guide &guide);
	const GuideStep &step(int number) const;
	const GuideStep &step() const { return step(now.step); }
	int length() const;
	void check_guide_task();
	int lessonDue(); // in this town; 0 for none
	void keep(int guide);
	void teachWhatIsDue();
	void go(int step);
	void advance(int to); // what came before is done
	void tellStep() const;
	void noteDone();
	void complete();
	void watch(double dt);
	int following() const;
	bool comesNext(int number, double dt);
	bool learnsFirst(int number);
	void wait(double dt);
	void find(double dt);
	int whereHeIs() const;
	bool mayTryAgain();
	void giveUp();

	Info now;
	std::vector<int> pending; // urgent ones that have to wait
	int queued = 0; // for the next town
	int guideSkill = 0;
	NewEquip newEquip;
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
	std::vector<Subscription> subscriptions;
};
