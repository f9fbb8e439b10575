#pragma once
#include "core/Event.h"
#include "features/guide/GuideId.h"
#include "features/guide/GuideRun.h"
#include "features/guide/NewEquipShow.h"

// Decides which guide the player gets next. One guide runs at a time. An urgent guide replaces one that isn't urgent,
// or waits until the current one has ended or the player is in town; others are dropped. `GuideRun` leads the player
// through the current guide.
class GuideManager {
public:
	struct Info {
		int guide = 0, step = 0;
	};

	void start(); // subscribes to the events that start guides

	Info getCurGuideInfo() const { return {run.guide(), run.number()}; } // 0 when none runs
	bool isCurGuideForce() const { return run.isForced(); } // the current guide blocks everything else
	bool withIntroductionNode() const { return run.speaks(); }
	// Whether the current guide teaches a feature, not a task. Meanwhile NPCs open no dialogs, the hero doesn't walk to
	// the next task, and the kinds marked UNLED in Turns.cpp wait.
	bool leadsAway() const { return run.leadsAway(); }
	int get_guide_skill_id() const { return guideSkill; } // the skill the player has just learnt; 0 for none
	const NewEquip &getNewEquip() const { return newEquip; } // new equipment that isn't worn yet

	void showGuide(int guide); // unless the player knows it already, or a guide of the same or higher urgency runs
	void finishStep(int guide, int step);
	void close_cur_guide() { run.stop(); }
	void leaveScene(); // stops the guide; an urgent one starts again in the next town
	void arriveInTown(); // starts the guide that is due
	void beginFight(); // starts the guides for new skills
	Rect hole() const { return run.hole(); } // the area the finger points at; empty for none

private:
	void check_guide_task();
	void keep(int guide);
	void teachWhatIsDue();
	void awaitTurn();
	void awaitGate();
	void gatesTold();
	int lessonDue(); // the guide to start in town; 0 for none
	void onEnd(GuideEnd end);
	void complete();
	void giveUp();
	void learnFirst(int earlier); // runs the earlier guide now, the current one later
	void noteDone();

	std::vector<int> pending; // urgent guides that have to wait
	int queued = 0; // follow-up guide for the next visit to town; 0 for none
	int guideSkill = 0;
	NewEquip newEquip;
	GuideRun run{[this](GuideEnd end) { onEnd(end); }};
	std::vector<Subscription> subscriptions;
};
