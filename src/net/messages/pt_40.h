#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

// Create a guild.
struct CCMD40001 {
	static constexpr FromClient command{40001};
	std::string name;
};
struct SCMD40001 {
	static constexpr FromServer command{40001};
	uint8_t ret = 0;
	ObjId guild_id;
};

// Apply to join a guild.
struct CCMD40002 {
	static constexpr FromClient command{40002};
	ObjId guild_id;
};
struct SCMD40002 {
	static constexpr FromServer command{40002};
	uint8_t ret = 0;
	ObjId guild_id;
	std::string guild_name;
};

// Withdraw an application.
struct CCMD40003 {
	static constexpr FromClient command{40003};
	ObjId guild_id;
};
struct SCMD40003 {
	static constexpr FromServer command{40003};
	uint8_t ret = 0;
	ObjId guild_id;
	std::string guild_name;
};

// Approve an application.
struct CCMD40004 {
	static constexpr FromClient command{40004};
	ObjId apply_id;
};
struct SCMD40004 {
	static constexpr FromServer command{40004};
	uint8_t ret = 0;
	ObjId apply_id;
};

// Reject an application.
struct CCMD40005 {
	static constexpr FromClient command{40005};
	ObjId apply_id;
};
struct SCMD40005 {
	static constexpr FromServer command{40005};
	uint8_t ret = 0;
	ObjId apply_id;
};

// Expel a member.
struct CCMD40006 {
	static constexpr FromClient command{40006};
	ObjId member_id;
};
struct SCMD40006 {
	static constexpr FromServer command{40006};
	uint8_t ret = 0;
	ObjId member_id;
};

// Leave the guild.
struct CCMD40007 {
	static constexpr FromClient command{40007};
};
struct SCMD40007 {
	static constexpr FromServer command{40007};
	uint8_t ret = 0;
};

// Dismiss the guild.
struct CCMD40008 {
	static constexpr FromClient command{40008};
};
struct SCMD40008 {
	static constexpr FromServer command{40008};
	uint8_t ret = 0;
};

// Appoint a member to a position.
struct CCMD40009 {
	static constexpr FromClient command{40009};
	ObjId member_id;
	uint8_t position = 0; // 2 to 6
};
struct SCMD40009 {
	static constexpr FromServer command{40009};
	uint8_t ret = 0;
	ObjId member_id;
	uint8_t position = 0;
};

// Hand the chief's position to a member.
struct CCMD40010 {
	static constexpr FromClient command{40010};
	ObjId member_id;
};
struct SCMD40010 {
	static constexpr FromServer command{40010};
	uint8_t ret = 0;
	ObjId member_id;
};

// Change the guild bulletin.
struct CCMD40011 {
	static constexpr FromClient command{40011};
	std::string content;
};
struct SCMD40011 {
	static constexpr FromServer command{40011};
	uint8_t ret = 0;
};

// Donate coins.
struct CCMD40012 {
	static constexpr FromClient command{40012};
	int coin = 0;
};
struct SCMD40012 {
	static constexpr FromServer command{40012};
	uint8_t ret = 0;
	int coin = 0;
	int add_wealth = 0;
};

// Donate gold.
struct CCMD40013 {
	static constexpr FromClient command{40013};
	int gold = 0;
};
struct SCMD40013 {
	static constexpr FromServer command{40013};
	uint8_t ret = 0;
	int gold = 0;
	int add_wealth = 0;
};

// Raise the guild's level.
struct CCMD40014 {
	static constexpr FromClient command{40014};
};
struct SCMD40014 {
	static constexpr FromServer command{40014};
	uint8_t ret = 0;
	int wealth = 0;
};

// Impeach the chief.
struct CCMD40015 {
	static constexpr FromClient command{40015};
};
struct SCMD40015 {
	static constexpr FromServer command{40015};
	uint8_t ret = 0;
};

// Take the daily welfare.
struct CCMD40016 {
	static constexpr FromClient command{40016};
};
struct SCMD40016 {
	static constexpr FromServer command{40016};
	uint8_t ret = 0;
	int current_donate = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Raise a guild technology.
struct CCMD40017 {
	static constexpr FromClient command{40017};
	int skill_id = 0;
};
struct SCMD40017 {
	static constexpr FromServer command{40017};
	uint8_t ret = 0;
	int skill_id = 0;
	uint8_t skill_lv = 0;
	int wealth = 0;
};

// Study a guild technology for oneself.
struct CCMD40018 {
	static constexpr FromClient command{40018};
	int skill_id = 0;
};
struct SCMD40018 {
	static constexpr FromServer command{40018};
	uint8_t ret = 0;
	int skill_id = 0;
	uint8_t skill_lv = 0;
	int skill_remain_time = 0;
	int donate = 0;
};

// How many applications wait.
struct CCMD40019 {
	static constexpr FromClient command{40019};
};
struct SCMD40019 {
	static constexpr FromServer command{40019};
	uint8_t num = 0;
};

// Send a mail to all members.
struct CCMD40021 {
	static constexpr FromClient command{40021};
	std::string title;
	std::string content;
};
struct SCMD40021 {
	static constexpr FromServer command{40021};
	uint8_t ret = 0;
};

struct DATA_GUILD_INFO {
	int16_t rank = 0;
	ObjId guild_id;
	std::string guild_name;
	ObjId chief_id;
	std::string chief_name;
	uint8_t chief_career = 0;
	uint8_t chief_gender = 0;
	int16_t chief_lv = 0;
	uint8_t chief_vip = 0;
	uint8_t lv = 0;
	int16_t num_current = 0;
	int16_t num_limit = 0;
	int64_t power = 0;
	std::string inner_bulletin;
	uint8_t apply_state = 0; // 1 none, 2 applied
};

// Search guilds.
struct CCMD40029 {
	static constexpr FromClient command{40029};
	std::string mapping_str;
};
struct SCMD40029 {
	static constexpr FromServer command{40029};
	std::vector<DATA_GUILD_INFO> guild_infos;
};

// A page of the guild list.
struct CCMD40030 {
	static constexpr FromClient command{40030};
	int16_t page = 0;
};
struct SCMD40030 {
	static constexpr FromServer command{40030};
	int16_t page = 0;
	int16_t total_page = 0;
	std::vector<DATA_GUILD_INFO> guild_infos;
};

// The player's guild.
struct CCMD40031 {
	static constexpr FromClient command{40031};
};
struct SCMD40031 {
	static constexpr FromServer command{40031};
	uint8_t ret = 0;
	ObjId guild_id;
	uint8_t guild_lv = 0;
	int16_t guild_rank = 0;
	std::string guild_name;
	std::string chief_name;
	int16_t num_current = 0;
	int16_t num_limit = 0;
	int wealth = 0;
	int power = 0;
	std::string inner_bulletin;
	int daily_donate = 0;
	int total_donate = 0;
	int current_donate = 0;
	int remain_donate_coin = 0;
	int remain_donate_gold = 0;
	int remain_worship_times = 0;
	uint8_t today_reward_take = 0; // 1 taken
	std::vector<DATA_REWARD_ITEM> guild_battle_welfare;
	uint8_t guild_boss_option = 0;
};

struct DATA_GUILD_MEMBER {
	ObjId id;
	std::string name;
	int16_t lv = 0;
	uint8_t position = 0; // 1 to 6, GUILD_POSITION
	int daily_donate = 0;
	int total_donate = 0;
	int current_donate = 0;
	int power = 0;
	int last_login_time = 0; // seconds ago, 0 online
};

// The members.
struct CCMD40032 {
	static constexpr FromClient command{40032};
};
struct SCMD40032 {
	static constexpr FromServer command{40032};
	std::vector<DATA_GUILD_MEMBER> guild_members;
};

struct DATA_GUILD_SKILL_ITEM {
	int skill_id = 0;
	uint8_t skill_lv = 0;
};

struct DATA_GUILD_MEMBER_SKILL_ITEM {
	int skill_id = 0;
	uint8_t skill_lv = 0;
	int skill_remain_time = 0;
};

// The guild's technologies.
struct CCMD40033 {
	static constexpr FromClient command{40033};
};
struct SCMD40033 {
	static constexpr FromServer command{40033};
	std::vector<DATA_GUILD_SKILL_ITEM> guild_skills;
	std::vector<DATA_GUILD_MEMBER_SKILL_ITEM> player_skills;
};

struct DATA_GUILD_APPLY_ITEM {
	ObjId apply_id;
	std::string player_name;
	int career = 0;
	int gender = 0;
	int lv = 0;
	int power = 0;
	int apply_time = 0;
};

// Applications.
struct CCMD40034 {
	static constexpr FromClient command{40034};
};
struct SCMD40034 {
	static constexpr FromServer command{40034};
	std::vector<DATA_GUILD_APPLY_ITEM> guild_apply_items;
};

// Worship.
struct CCMD40038 {
	static constexpr FromClient command{40038};
	uint8_t worship_type = 0;
};
struct SCMD40038 {
	static constexpr FromServer command{40038};
	uint8_t ret = 0;
};

// Set the guild's join rule.
struct CCMD40040 {
	static constexpr FromClient command{40040};
	uint8_t apply_type = 0; // 0 on approval, 1 open, 2 closed
};
struct SCMD40040 {
	static constexpr FromServer command{40040};
	uint8_t ret = 0;
};

// Whether the daily welfare can be taken.
struct CCMD40041 {
	static constexpr FromClient command{40041};
};
struct SCMD40041 {
	static constexpr FromServer command{40041};
	uint8_t flag = 0;
};

// Guild boss: state.
struct CCMD40100 {
	static constexpr FromClient command{40100};
};
struct SCMD40100 {
	static constexpr FromServer command{40100};
	uint8_t game_status = 0; // 0 closed, 1 can be called, 2 called
	int boss_lv = 0;
	int boss_exp = 0;
};

// Guild boss: call it.
struct CCMD40101 {
	static constexpr FromClient command{40101};
};
struct SCMD40101 {
	static constexpr FromServer command{40101};
	uint8_t ret = 0;
	std::string caller;
};

// Guild boss: enter.
struct CCMD40102 {
	static constexpr FromClient command{40102};
	uint8_t type = 0;
};
struct SCMD40102 {
	static constexpr FromServer command{40102};
	uint8_t ret = 0;
	int prepare_time = 0;
	int remain_time = 0;
};

struct DATA_GUILDBOSS_RANK_BRIEF {
	int16_t rank = 0;
	std::string player_name;
	int hurt = 0;
	int hurt_rate = 0; // in hundredths of a percent
};

// Guild boss: ranking during the fight.
struct SCMD40103 {
	static constexpr FromServer command{40103};
	int16_t rank = 0;
	int hurt = 0;
	int hurt_rate = 0;
	std::vector<DATA_GUILDBOSS_RANK_BRIEF> rank_list;
	int64_t boss_hp = 0;
};

// Guild boss: new countdown.
struct SCMD40104 {
	static constexpr FromServer command{40104};
	int prepare_time = 0;
	int remain_time = 0;
};

struct DATA_GUILDBOSS_RANK_DETAIL {
	int16_t rank = 0;
	ObjId player_id;
	std::string player_name;
	int16_t player_lv = 0;
	uint8_t career = 0;
	int hurt = 0;
	int coin = 0;
	int guild_donate = 0;
	int goods_id = 0;
};

// Guild boss: final ranking.
struct SCMD40105 {
	static constexpr FromServer command{40105};
	std::vector<DATA_GUILDBOSS_RANK_DETAIL> rank_list;
	DATA_GUILDBOSS_RANK_DETAIL player_info;
};

// Guild boss: the setting for calling it.
struct CCMD40106 {
	static constexpr FromClient command{40106};
	uint8_t option = 0; // 1 or 2
};
struct SCMD40106 {
	static constexpr FromServer command{40106};
	uint8_t ret = 0;
};

struct DATA_GUILD_BATTLE_GUILD_ITEM {
	int16_t rank = 0;
	ObjId guild_id;
	std::string guild_name;
	int64_t guild_power = 0;
};

// City battle: the guild applies.
struct CCMD40201 {
	static constexpr FromClient command{40201};
};
struct SCMD40201 {
	static constexpr FromServer command{40201};
	uint8_t ret = 0;
	std::vector<DATA_GUILD_BATTLE_GUILD_ITEM> guild_items;
};

// City battle: enter.
struct CCMD40202 {
	static constexpr FromClient command{40202};
};
struct SCMD40202 {
	static constexpr FromServer command{40202};
	uint8_t ret = 0;
	uint8_t battle_state = 0; // GUILD_BATTLE_STATE
	int qualify_boss_instance_id = 0;
	int64_t qualify_boss_hp = 0;
	int qualify_remain_start_time = 0;
	int qualify_remain_end_time = 0;
};

struct DATA_GUILD_BATTLE_QUALIFY_MEMBER_RANK {
	int16_t rank = 0;
	std::string player_name;
	int hurt = 0;
	int hurt_rate = 0; // in hundredths of a percent
};

// City battle: ranking during the qualifying round.
struct SCMD40203 {
	static constexpr FromServer command{40203};
	int16_t rank = 0;
	int hurt = 0;
	int hurt_rate = 0;
	std::vector<DATA_GUILD_BATTLE_QUALIFY_MEMBER_RANK> rank_list;
	int64_t boss_hp = 0;
};

struct DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK {
	int16_t rank = 0;
	ObjId guild_id;
	std::string guild_name;
	int total_hurt = 0;
	int duration = 0; // seconds, -1 still fighting
};

// City battle: result of the qualifying round.
struct SCMD40204 {
	static constexpr FromServer command{40204};
	std::vector<DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK> rank_list;
};

// City battle: enter hero mode.
struct CCMD40205 {
	static constexpr FromClient command{40205};
};
struct SCMD40205 {
	static constexpr FromServer command{40205};
	uint8_t ret = 0;
};

// City battle: stop waiting for a match.
struct CCMD40207 {
	static constexpr FromClient command{40207};
};
struct SCMD40207 {
	static constexpr FromServer command{40207};
	uint8_t ret = 0;
};

struct DATA_GUILD_BATTLE_PLAYER {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t lv = 0;
	DATA_BATTLE_ATTR battle_attr;
};

// City battle: a match of the final.
struct CCMD40208 {
	static constexpr FromClient command{40208};
	std::vector<ObjId> defender_player_id_list;
	std::vector<ObjId> attacker_player_id_list;
};
struct SCMD40208 {
	static constexpr FromServer command{40208};
	std::vector<DATA_GUILD_BATTLE_PLAYER> defender_player_list;
	std::vector<DATA_GUILD_BATTLE_PLAYER> attacker_player_list;
	int npc_id = 0;
	int remain_time = 0;
};

// City battle: the player's score.
struct SCMD40209 {
	static constexpr FromServer command{40209};
	int16_t score = 0;
	int16_t total_score = 0;
	int16_t win_streak = 0;
};

// City battle: scores of the camps.
struct SCMD40210 {
	static constexpr FromServer command{40210};
	int16_t defender_total_score = 0;
	int attacker_total_score = 0;
};

// City battle: final result.
struct SCMD40211 {
	static constexpr FromServer command{40211};
	int16_t defender_total_score = 0;
	int attacker_total_score = 0;
};

// City battle: result of the player's match.
struct SCMD40212 {
	static constexpr FromServer command{40212};
	uint8_t result = 0; // 1 won
	int16_t score = 0;
	int16_t total_score = 0;
	int16_t win_streak = 0;
	int16_t defender_total_score = 0;
	int attacker_total_score = 0;
};

// City battle: leave the final.
struct CCMD40213 {
	static constexpr FromClient command{40213};
};

struct DATA_GUILD_BATTLE_CITY_ITEM {
	uint8_t level = 0;
	uint8_t open_day = 0;
	std::string owner_guild_name;
};

// City battle: the cities.
struct CCMD40221 {
	static constexpr FromClient command{40221};
};
struct SCMD40221 {
	static constexpr FromServer command{40221};
	uint8_t open_city_level = 0;
	int16_t apply_cost = 0;
	std::vector<DATA_GUILD_BATTLE_CITY_ITEM> city_list;
};

// City battle: one city.
struct CCMD40222 {
	static constexpr FromClient command{40222};
	uint8_t level = 0;
};
struct SCMD40222 {
	static constexpr FromServer command{40222};
	uint8_t level = 0;
	ObjId owner_guild_id;
	std::string owner_guild_name;
	int64_t owner_guild_power = 0;
	uint8_t guild_position = 0;
	uint8_t battle_state = 0; // GUILD_BATTLE_STATE
	uint8_t can_enter_hero_mode = 0;
	std::vector<DATA_GUILD_BATTLE_GUILD_ITEM> guild_items;
};

// City battle: its state now.
struct SCMD40223 {
	static constexpr FromServer command{40223};
	uint8_t battle_state = 0; // GUILD_BATTLE_STATE
	uint8_t is_open = 0;
	uint8_t top_city_owner_career_gender = 0; // the number of the statue's picture, 0 for none
	std::string top_city_owner_guild_name;
	int open_remain_time = 0;
};

// Savage assault: entry.
struct CCMD40301 {
	static constexpr FromClient command{40301};
};
struct SCMD40301 {
	static constexpr FromServer command{40301};
	uint8_t level = 0;
	uint8_t state = 0;
	int next_state_sec = 0;
};

// Savage assault: enter.
struct CCMD40302 {
	static constexpr FromClient command{40302};
};
struct SCMD40302 {
	static constexpr FromServer command{40302};
	uint8_t ret = 0;
	int token = 0;
	int coeff = 0; // the monsters' strength in percent
	int finish_wave = 0;
	int remain_prepare_sec = 0;
	int16_t remain_reborn_sec = 0;
};

// Savage assault: begin.
struct SCMD40303 {
	static constexpr FromServer command{40303};
	int remain_play_sec = 0;
};

// Savage assault: damage so far, every 7 seconds.
struct CCMD40304 {
	static constexpr FromClient command{40304};
	int token = 0;
	int64_t hurt = 0; // since the run began
};
struct SCMD40304 {
	static constexpr FromServer command{40304};
	uint8_t ret = 0;
};

struct DATA_INVADE_RANK_ITEM {
	int16_t rank = 0;
	ObjId guild_id;
	std::string guild_name;
	int16_t guild_lv = 0;
	int16_t guild_member_all = 0;
	int16_t guild_member_join = 0;
	int64_t total_hurt = 0;
};

// Savage assault: guild ranking.
struct SCMD40305 {
	static constexpr FromServer command{40305};
	uint8_t last_msg = 0; // 1 the run is over
	std::vector<DATA_INVADE_RANK_ITEM> guild_rank;
	DATA_INVADE_RANK_ITEM my_guild_rank;
};

// Savage assault: a wave is cleared.
struct CCMD40306 {
	static constexpr FromClient command{40306};
	int token = 0;
	uint8_t wave = 0;
};
struct SCMD40306 {
	static constexpr FromServer command{40306};
	uint8_t ret = 0;
};

// Savage assault: the player died.
struct CCMD40307 {
	static constexpr FromClient command{40307};
	int token = 0;
};
struct SCMD40307 {
	static constexpr FromServer command{40307};
	uint8_t ret = 0;
	int16_t remain_reborn_sec = 0;
};

// Savage assault: revive now.
struct SCMD40308 {
	static constexpr FromServer command{40308};
};

// Savage assault: whether it is open.
struct SCMD40309 {
	static constexpr FromServer command{40309};
	uint8_t is_open = 0; // 1 or 3 open
};
