#pragma once
#include "config/Table.h"

struct StoryStepRow {
	int step_id = 0;
	std::string action;
	std::vector<std::string> params;
	std::vector<std::string> dialogues; // sentences that are spoken one after another
	int side = 0; // side of the screen on which the speaker appears: 1 or 2, 0 for none
	std::string npcName, npcHalf; // name and picture of the speaker; empty if the hero speaks
};

struct StoryRow {
	int scene_id = 0;
	int stage = 0; // a StoryStage
	std::vector<int> steps;
};

// The cutscenes of all scenes (StoryRow), and the steps of which they consist (StoryStepRow).
class StoryCfg : public Table<StoryStepRow> {
public:
	void load() override;
	const StoryRow *getStoryByScene(int sceneId, int stage) const;
	const StoryStepRow *getStoryStepData(int stepId) const;
	const std::map<std::pair<int, int>, StoryRow> &getAllStories() const { return storys; }

private:
	std::map<std::pair<int, int>, StoryRow> storys; // by scene and stage
};
