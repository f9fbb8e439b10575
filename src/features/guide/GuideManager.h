#pragma once
#include "core/Event.h"
#include "features/guide/GuideTable.h"

// Leads the player through what is new. No guide runs yet.
class GuideManager {
public:
	struct Info {
		int guide = 0, step = 0;
	};
	Info getCurGuideInfo() const { return {}; } // 0 when none runs
	bool isCurGuideForce() const { return false; }		// the one that runs allows nothing else
	bool withIntroductionNode() const { return false; } // the lamp keeper speaks
	// Through something that isn't a task: nobody else may take the player aside.
	bool leadsAway() const { return getCurGuideInfo().guide && !isTaskGuide(getCurGuideInfo().guide); }

	void start();
	int get_guide_skill_id() const { return guideSkill; } // the one that the player has just learnt; 0 for none

	void showGuide(int /*guide*/) {}
	void close_cur_guide() {}
	void arriveInTown() {} // shows what is due there
	void beginFight() {}   // and in a barrier, where he learns to use what is new

private:
	int guideSkill = 0;
	Subscription learnt;
};
