#pragma once
#include "config/Table.h"

struct StoryStepRow {
	int step_id = 0;
	std::string action;
	std::vector<std::string> params;
	std::vector<std::string> dialogues; // spoken one after another
	int side = 0; // side of the speaker: 1 or 2, 0 for none
	std::string npcName, npcHalf; // empty for the hero
};

struct StoryRow {
	int scene_id = 0;
	int stage = 0; // StoryStage
	std::vector<int> steps;
};

// Steps by id, and the stories made of them.
class StoryCfg : public Table<StoryStepRow> {
public:
	void load() override;
	const StoryRow *getStoryByScene(int sceneId, int stage) const;
	const StoryStepRow *getStoryStepData(int stepId) const;
	const std::map<std::pair<int, int>, StoryRow> &stories() const { return storys; }

private:
	std::map<std::pair<int, int>, StoryRow> storys; // by scene and stage
};
