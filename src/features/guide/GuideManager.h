#pragma once
#include "core/Event.h"
#include "features/guide/GuideId.h"
#include "features/guide/GuideQueue.h"
#include "features/guide/GuideRun.h"
#include "features/guide/SpecialLessons.h"

struct DueGuide;

// Starts the guides. Only one guide runs at a time. An urgent guide replaces a guide that isn't urgent; otherwise it
// waits until the current guide has ended or the player is in town. A guide that isn't urgent never waits: it is
// dropped if it can't start at once. `GuideQueue` chooses the next guide, and `GuideRun` leads the player through the
// current one.
class GuideManager {
public:
	struct Info {
		int guide = 0, step = 0;
	};

	void start(); // subscribes to the events that start guides

	Info getCurGuideInfo() const { return {run.getGuideId(), run.getStepNumber()}; } // zeros if no guide runs
	bool isCurGuideForce() const { return run.isForced(); } // the current guide blocks everything else
	bool withIntroductionNode() const { return run.isLampKeeperSpeaking(); }
	// Whether the current guide teaches a feature, not a task. During such a guide, NPCs open no dialogs, the hero
	// doesn't walk to the next task, and announcements with NOT_IN_LESSONS in Turns.cpp have to wait.
	bool isTeachingFeature() const { return run.isTeachingFeature(); }
	int get_guide_skill_id() const { return newSkillLesson.getSkill(); } // the new skill; 0 for none
	const NewEquip &getNewEquip() const { return newEquipLesson.getGainedEquip(); }

	// Starts the guide, unless the player has finished it before, or another guide of the same or higher urgency runs.
	void showGuide(int guide);
	void showGuideWhenFree(int guide); // waits until the player is free in town
	void finishStep(int guide, int step);
	void close_cur_guide() { run.stop(); } // the guide isn't done, and nothing follows
	void leaveScene() { run.interrupt(); } // an urgent guide starts again when the player is back in town
	void onArrivedInTown(); // starts the guide that is due
	void onFightStarted(); // starts the guides for new skills
	// Returns the area that the finger points at. It is empty if there is none.
	Rect getHighlightedArea() const { return run.getHighlightedArea(); }

private:
	void showGuideOfFunction(int function);
	void check_guide_task();
	void leadThroughTask(DueGuide due);
	bool canReplaceCurrentGuide(const Guide &newGuide) const;
	void enqueueNextGuide(); // as soon as the player is free in town
	void startNextGuide();

	void onGuideEnded(const GuideEnd &end);
	void onGuideDone(const Guide &guide);
	void continueAfter(const Guide &completedGuide, bool wasLastStepSkipped);
	void showFollowUpGuideAtOnce(int guide);
	void enqueueNextGuideAfter(const Guide &completedGuide);

	GuideQueue queue;
	NewEquipLesson newEquipLesson;
	NewSkillLesson newSkillLesson;
	TrialLesson trialLesson;
	GuideRun run{[this](const GuideEnd &end) { onGuideEnded(end); }};
	std::vector<Subscription> subscriptions;
};
