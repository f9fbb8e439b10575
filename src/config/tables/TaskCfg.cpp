/*
 * Loads the ordinary tasks and the everyday tasks into separate maps, and calculates the
 * experience for an everyday task from its base value and the hero's level.
 */
#include "config/tables/TaskCfg.h"
#include "core/Texts.h"
#include <cmath>

static TaskContent readContent(const std::string &text)
{
	// "finish_barrier{,}12{,}3" gives the kind "finish_barrier", a = 12 and b = 3. Missing parts
	// become 0 or an empty kind.
	const auto parts = split(text, "{,}");
	const auto number = [&](size_t index) { return index < parts.size() ? std::atoi(parts[index].c_str()) : 0; };
	return {parts.empty() ? "" : parts[0], number(1), number(2)};
}

template <class Fields> void fields(Fields &key, TaskRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("desc", row.desc);
	key("type", row.type);
	key("minLv", row.minLv);
	key("prev", row.prev);
	key("start_npc", row.start_npc);
	key("end_npc", row.end_npc);
	key("start_talk", row.start_talk);
	key("unfinished_talk", row.unfinished_talk);
	key("end_talk", row.end_talk);
	key("content", row.content, readContent);
	key("exp", row.exp);
	key("coin", row.coin);
	key("experience", row.experience);
	key("icon", row.icon);
}

template <class Fields> void fields(Fields &key, EverydayTaskRow &row)
{
	key.rowId(row.id);
	key("title", row.name);
	key("desc", row.desc);
	key("icon", row.icon);
	key("condition", row.condition);
	key("rewards", row.rewards, parseRewardsForAllCareers);
	key("base_exp", row.base_exp);
	key("function_id", row.function_id);
}

void TaskCfg::load()
{
	readMainFile("ini/base_task.ini");
	everydayTasks = readMap<EverydayTaskRow>("ini/base_everyday_task.ini");
}

int calcExp(int baseExp, int level)
{
	constexpr int FULL_EXP_LEVEL = 40; // below this level, heroes get only half of the experience
	constexpr int LEVEL_OFFSET = 15;
	// With a base of 10, level 40 brings 25 * 10 = 250, but level 39 only 24 * 0.5 * 10 = 120.
	if(level >= FULL_EXP_LEVEL)
		return (level - LEVEL_OFFSET) * baseExp;
	// The factor is at least 1, so levels up to 16 all bring the same amount.
	const double halfExp = std::max(1, level - LEVEL_OFFSET) * 0.5 * baseExp;
	// Level 18 with a base of 5 gives 7.5, which becomes 8.
	return int(std::floor(halfExp + 0.5)); // rounded
}
