/*
 * Loads the guild's levels, bosses, worship offers, skills and activities, each from its own file
 * into its own map. The guild levels are the main table, and the other maps are members that
 * load() fills. Skills are the special case: their key is a pair of skill and level, which
 * getSkill() relies on to find a skill's lowest level.
 */
#include "config/tables/GuildCfg.h"

// Keeps just the second number of the text, so "{3,15}" gives 15. A text with fewer than two
// numbers gives no bonus, which is 0.
static int readBonus(const std::string &text)
{
	const auto numbers = parseIntegers(text);
	return numbers.size() < 2 ? 0 : numbers[1];
}

template <class Fields> void fields(Fields &key, GuildLevelRow &row)
{
	key.rowId(row.id);
	key("max_member", row.max_member);
	key("upgrade_wealth", row.upgrade_wealth);
	key("welfare", row.welfare);
	key("donate_consume", row.donate_consume);
}

template <class Fields> void fields(Fields &key, GuildBossRow &row)
{
	key.rowId(row.lv);
	key("exp", row.exp);
	key("call_consume", row.call_consume);
	key("rewards", row.rewards);
}

template <class Fields> void fields(Fields &key, GuildWorshipRow &row)
{
	key.rowId(row.id);
	key("currency_type", row.currency_type);
	key("currency_num", row.currency_num);
	key("player_rewards", row.player_rewards);
	key("player_donate", row.player_donate);
	key("add_guild_wealth", row.add_guild_wealth);
}

template <class Fields> void fields(Fields &key, GuildSkillRow &row)
{
	key.rowId(row.id);
	key("skill_id", row.skill_id);
	key("skill_name", row.skill_name);
	key("skill_lv", row.skill_lv);
	key("skill_desc", row.skill_desc);
	key("upgrade_required_lv", row.upgrade_required_lv);
	key("upgrade_required_wealth", row.upgrade_required_wealth);
	key("study_required_donate", row.study_required_donate);
	key("buff_param", row.buff_param, readBonus);
}

template <class Fields> void fields(Fields &key, GuildPlayMethodRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("open_lv", row.open_lv);
	key("bg_img", row.bg_img);
}

void GuildCfg::load()
{
	readMainFile("ini/base_guild_config.ini");
	guildboss = readMap<GuildBossRow>("ini/base_guildboss.ini");
	worship = readMap<GuildWorshipRow>("ini/base_guild_worship.ini");
	// The row id says nothing about skill or level, so the key is built from two members of the
	// row. Pairs sort by skill first and then by level, which keeps the levels of one skill next
	// to each other.
	skill = readMapWithKeys<GuildSkillRow>("ini/base_guild_skill.ini",
										   [](auto &row) { return std::pair(row.skill_id, row.skill_lv); });
	playMethods = readMap<GuildPlayMethodRow>("ini/base_guild_play_method.ini");
}

const GuildSkillRow *GuildCfg::getSkill(int skillId, int level) const
{
	if(level != 0)
		return findRow(skill, {skillId, level});
	// At level 0, the skill isn't learned yet. Return its lowest level.
	const auto lowest = skill.lower_bound({skillId, 0});
	// The search gives the first key that isn't below {skillId, 0}, which may belong to another
	// skill. With the keys {3,1}, {3,2} and {4,1}, skill 3 finds {3,1}, but so does skill 2, and
	// skill 5 reaches the end. The end must be tested first because it can't be dereferenced.
	const bool exists = lowest != skill.end() && lowest->first.first == skillId;
	return exists ? &lowest->second : nullptr;
}
