#pragma once
#include "engine/Signal.h"
#include "features/guide/NewEquipShow.h"

// Lessons with rules of their own. Each class remembers why the player needs its lesson, and asks GuideManager to show
// it at the right moment.

// Shows equipment that the player has gained, and puts it on.
class NewEquipLesson {
public:
	void start();
	void onArrivedInTown();
	void onGuideDone(int guide);
	const NewEquip &getGainedEquip() const { return gainedEquip; } // equipment that the player hasn't seen yet

private:
	NewEquip gainedEquip;
	Subscription gainSubscription;
};

// Points at the button of a new skill in the next fight.
class NewSkillLesson {
public:
	void start();
	void onFightStarted();
	void onGuideDone(int guide);
	int getSkill() const { return skill; } // 0 for none

private:
	int skill = 0;
	Subscription skillSubscription;
};

// Leads the player to the first trial. It is closed on some days. So the lesson is postponed, and the server is asked
// which trials are open today: now, and on each return to town.
class TrialLesson {
public:
	void start();
	void postpone();
	void onArrivedInTown();

private:
	void onOpenTrialsReceived();

	Subscription trialSubscription;
};
