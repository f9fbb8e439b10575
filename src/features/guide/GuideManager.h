#pragma once
#include "core/Event.h"
#include "features/guide/GuideId.h"
#include "features/guide/GuideRun.h"
#include "features/guide/NewEquipShow.h"

// Knows what the player is to be taught next, a guide at a time: what begins one, what has to wait until he is in town
// or another is over, and what follows. `GuideRun` leads him through the one that runs.
class GuideManager {
public:
	struct Info {
		int guide = 0, step = 0;
	};

	void start(); // hears what begins guides

	Info getCurGuideInfo() const { return {run.guide(), run.number()}; } // 0 when none runs
	bool isCurGuideForce() const { return run.isForced(); } // the one that runs allows nothing else
	bool withIntroductionNode() const { return run.speaks(); }
	// Through something that isn't a task: nobody else may take the player aside.
	bool leadsAway() const { return run.leadsAway(); }
	int get_guide_skill_id() const { return guideSkill; } // the one that the player has just learnt; 0 for none
	const NewEquip &getNewEquip() const { return newEquip; } // that he hasn't put on yet

	void showGuide(int guide); // unless another runs that is as urgent, or he knows it
	void finishStep(int guide, int step);
	void close_cur_guide() { run.stop(); }
	void leaveScene(); // an urgent one comes again in the next town
	void arriveInTown(); // shows what is due there
	void beginFight(); // and in a barrier, where he learns to use what is new
	Rect hole() const { return run.hole(); } // where the finger points; empty for nowhere

private:
	void check_guide_task();
	void keep(int guide);
	void teachWhatIsDue();
	void awaitTurn();
	void awaitGate();
	void gatesTold();
	int lessonDue(); // in this town; 0 for none
	void onEnd(GuideEnd end);
	void complete();
	void giveUp();
	void learnFirst(int earlier); // and this one later
	void noteDone();

	std::vector<int> pending; // urgent ones that have to wait
	int queued = 0; // for the next town
	int guideSkill = 0;
	NewEquip newEquip;
	GuideRun run{[this](GuideEnd end) { onEnd(end); }};
	std::vector<Subscription> subscriptions;
};
