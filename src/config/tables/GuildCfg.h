#pragma once
#include "config/Table.h"

struct GuildLevelRow {
	int id = 0; // guild level
	int max_member = 0;
	int upgrade_wealth = 0; // guild wealth needed to reach the next level
	std::vector<RewardEntry> welfare; // daily rewards for each member
	int donate_consume = 0; // contribution points that a member pays for the daily rewards
};

struct GuildBossRow {
	int lv = 0;
	int exp = 0; // experience that the boss needs to reach this level
	int call_consume = 0;
	std::vector<RewardEntry> rewards;
};

struct GuildWorshipRow {
	int id = 0;
	int currency_type = 0, currency_num = 0; // price of the worship; currency_type is a RewardType
	std::vector<RewardEntry> player_rewards;
	int player_donate = 0; // contribution points that the player gains
	int add_guild_wealth = 0;
};

struct GuildSkillRow {
	int id = 0;
	int skill_id = 0; // a UnionTechAddType
	std::string skill_name;
	int skill_lv = 0;
	std::string skill_desc = "0";
	// Guild level and guild wealth needed to raise the skill for the whole guild.
	int upgrade_required_lv = 0, upgrade_required_wealth = 0;
	int study_required_donate = 0; // contribution points that a member pays to learn the skill
	int buff_param = 0; // bonus of the skill in percent
};

struct GuildPlayMethodRow {
	int id = 0; // 1: worship, 2: guild boss, 3: city battle, 4: guild defence
	std::string name;
	int open_lv = 0; // guild level that opens the activity
	std::string bg_img;
};

class GuildCfg : public Table<GuildLevelRow> {
public:
	void load() override;
	const GuildLevelRow *getByLevel(int level) const { return get(level); }
	const GuildBossRow *getGuildBoss(int level) const { return findRow(guildboss, level); }
	const std::map<int, GuildWorshipRow> &getWorship() const { return worship; }
	// Level 0 returns the row with the skill's lowest level.
	const GuildSkillRow *getSkill(int skillId, int level) const;
	const std::map<int, GuildPlayMethodRow> &getPlayMethods() const { return playMethods; }

private:
	std::map<int, GuildBossRow> guildboss;
	std::map<int, GuildWorshipRow> worship;
	std::map<std::pair<int, int>, GuildSkillRow> skill; // by skill and level
	std::map<int, GuildPlayMethodRow> playMethods;
};
