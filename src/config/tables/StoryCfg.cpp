/*
 * Loads the cutscenes and their steps. A story holds only step ids, so a caller finds it by scene
 * and stage and then fetches each step with getStoryStepData.
 */
#include "config/tables/StoryCfg.h"
#include "core/Log.h"
#include "core/Texts.h"

template <class Fields> void fields(Fields &key, StoryStepRow &row)
{
	key("step_id", row.step_id);
	key("action", row.action);
	// Parameters are separated by ";", sentences by "#", so "a;b" gives two parameters.
	key("params", row.params, [](const std::string &text) { return split(text, ";"); });
	key("dialogues", row.dialogues, [](const std::string &text) { return split(text, "#"); });
	key("side", row.side);
	key("npcName", row.npcName);
	key("npcHalf", row.npcHalf);
}

template <class Fields> void fields(Fields &key, StoryRow &row)
{
	key("scene_id", row.scene_id);
	key("stage", row.stage);
	key("steps", row.steps);
}

void StoryCfg::load()
{
	// The step's key is its step_id field, as `fields` sets no row id.
	readMainFile("ini/storysteps.ini", &StoryStepRow::step_id);
	storys = readMapWithKeys<StoryRow>("ini/storys.ini", [](auto &row) { return std::pair(row.scene_id, row.stage); });
}

const StoryRow *StoryCfg::getStoryByScene(int sceneId, int stage) const
{
	return findRow(storys, {sceneId, stage});
}

const StoryStepRow *StoryCfg::getStoryStepData(int stepId) const
{
	const StoryStepRow *step = get(stepId);
	// Callers still get null after the warning.
	if(!step)
		ccwarn("story step %d is undefined", stepId);
	return step;
}
