/*
 * Loads the growth targets and translates their kind from the name in the table to the number used
 * in messages. The number isn't stored, but looked up in KINDS at each call.
 */
#include "config/tables/TargetCfg.h"
#include <array>

// The kinds of targets. In messages, each kind is represented by its position in this list, counted from 1.
static constexpr std::array<std::string_view, 19> KINDS{"dungeon",
														"elite_dungeon",
														"team_dungeon",
														"talent_chapter_power",
														"skill_lv",
														"mount_level",
														"mount_train_lv",
														"mount_strengthen",
														"equip_quality",
														"equip_strengthen",
														"inlay_stone_quality",
														"weapon_forge",
														"weapon_stone_quality",
														"weapon_stone_lv",
														"attform_num",
														"attform_lv",
														"attform_lv_num",
														"add_friends",
														"tower"};

int TargetRow::typeNumber() const
{
	// "dungeon" at index 0 gives 1 and "tower" at index 18 gives 19, which leaves 0 for unknown
	// names. Inserting or reordering names would change the numbers in messages.
	const auto kind = std::ranges::find(KINDS, target_type);
	return kind == KINDS.end() ? 0 : static_cast<int>(kind - KINDS.begin()) + 1;
}

template <class Fields> void fields(Fields &key, TargetRow &row)
{
	key.rowId(row.id);
	key("target_type", row.target_type);
	key("phase", row.phase);
	key("title", row.title);
	key("content", row.content);
	key("tips", row.tips);
	key("condition", row.condition);
	key("rewards", row.rewards);
	key("function_id", row.function_id);
}

void TargetCfg::load()
{
	readMainFile("ini/base_target.ini");
}
