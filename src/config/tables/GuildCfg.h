#pragma once
#include "config/Table.h"

struct GuildLevelRow {
	int id = 0; // guild level
	int max_member = 0;
	int upgrade_wealth = 0; // wealth needed to leave this level
	std::vector<RewardEntry> welfare; // daily rewards of a member
	int donate_consume = 0; // contribution that a member pays for the welfare
};

struct GuildBossRow {
	int lv = 0;
	int exp = 0; // experience needed to reach this level
	int call_consume = 0;
	std::vector<RewardEntry> rewards;
};

struct GuildWorshipRow {
	int id = 0;
	int currency_type = 0, currency_num = 0; // RewardType
	std::vector<RewardEntry> player_rewards;
	int player_donate = 0; // contribution gained
	int add_guild_wealth = 0; // wealth gained
};

struct GuildSkillRow {
	int id = 0;
	int skill_id = 0; // UnionTechAddType
	std::string skill_name;
	int skill_lv = 0;
	std::string skill_desc = "0";
	int upgrade_required_lv = 0, upgrade_required_wealth = 0; // needed to upgrade the skill for the guild
	int study_required_donate = 0; // contribution that a member pays to study the skill
	int buff_param = 0; // the bonus in per cent
};

struct GuildPlayMethodRow {
	int id = 0; // 1 worship, 2 boss, 3 guild battle, 4 savage assault
	std::string name;
	int open_lv = 0; // guild level
	std::string bg_img;
};

class GuildCfg : public Table<GuildLevelRow> {
public:
	void load() override;
	const GuildLevelRow *getByLevel(int level) const { return get(level); }
	const GuildBossRow *getGuildBoss(int level) const { return findRow(guildboss, level); }
	const std::map<int, GuildWorshipRow> &getWorship() const { return worship; }
	const GuildSkillRow *getSkill(int skillId, int level) const; // level 0 returns the lowest level of the skill
	const std::map<int, GuildPlayMethodRow> &getPlayMethods() const { return playMethods; }

private:
	std::map<int, GuildBossRow> guildboss;
	std::map<int, GuildWorshipRow> worship;
	std::map<std::pair<int, int>, GuildSkillRow> skill; // by skill and level
	std::map<int, GuildPlayMethodRow> playMethods;
};
