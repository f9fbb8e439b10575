#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

// Create a guild.
struct CCMD40001 {
	static constexpr FromClient command{40001};
	std::string name;
};
using CreateGuild = CCMD40001;
struct SCMD40001 {
	static constexpr FromServer command{40001};
	uint8_t ret = 0;
	ObjId guild_id;
};
using GuildCreated = SCMD40001;

// Apply for membership in a guild.
struct CCMD40002 {
	static constexpr FromClient command{40002};
	ObjId guild_id;
};
using SendGuildApplication = CCMD40002;
struct SCMD40002 {
	static constexpr FromServer command{40002};
	uint8_t ret = 0;
	ObjId guild_id;
	std::string guild_name;
};
using GuildApplicationSent = SCMD40002;

// Withdraw an application for membership in a guild.
struct CCMD40003 {
	static constexpr FromClient command{40003};
	ObjId guild_id;
};
using WithdrawGuildApplication = CCMD40003;
struct SCMD40003 {
	static constexpr FromServer command{40003};
	uint8_t ret = 0;
	ObjId guild_id;
	std::string guild_name;
};
using GuildApplicationWithdrawn = SCMD40003;

// Accept a player's application for membership.
struct CCMD40004 {
	static constexpr FromClient command{40004};
	ObjId apply_id;
};
using AcceptGuildApplication = CCMD40004;
struct SCMD40004 {
	static constexpr FromServer command{40004};
	uint8_t ret = 0;
	ObjId apply_id;
};
using GuildApplicationAccepted = SCMD40004;

// Reject a player's application for membership.
struct CCMD40005 {
	static constexpr FromClient command{40005};
	ObjId apply_id;
};
using DeclineGuildApplication = CCMD40005;
struct SCMD40005 {
	static constexpr FromServer command{40005};
	uint8_t ret = 0;
	ObjId apply_id;
};
using GuildApplicationDeclined = SCMD40005;

// Expel a member from the guild.
struct CCMD40006 {
	static constexpr FromClient command{40006};
	ObjId member_id;
};
using KickGuildMember = CCMD40006;
struct SCMD40006 {
	static constexpr FromServer command{40006};
	uint8_t ret = 0;
	ObjId member_id;
};
using GuildMemberKicked = SCMD40006;

// Leave the guild.
struct CCMD40007 {
	static constexpr FromClient command{40007};
};
using LeaveGuild = CCMD40007;
struct SCMD40007 {
	static constexpr FromServer command{40007};
	uint8_t ret = 0;
};
using GuildLeft = SCMD40007;

// Dissolve the guild.
struct CCMD40008 {
	static constexpr FromClient command{40008};
};
using DisbandGuild = CCMD40008;
struct SCMD40008 {
	static constexpr FromServer command{40008};
	uint8_t ret = 0;
};
using GuildDisbanded = SCMD40008;

// Give a guild member another position.
struct CCMD40009 {
	static constexpr FromClient command{40009};
	ObjId member_id;
	uint8_t position = 0; // a GUILD_POSITION from 2 to 6
};
using AppointGuildMember = CCMD40009;
struct SCMD40009 {
	static constexpr FromServer command{40009};
	uint8_t ret = 0;
	ObjId member_id;
	uint8_t position = 0;
};
using GuildMemberAppointed = SCMD40009;

// Make another guild member the chief.
struct CCMD40010 {
	static constexpr FromClient command{40010};
	ObjId member_id;
};
using AppointGuildChief = CCMD40010;
struct SCMD40010 {
	static constexpr FromServer command{40010};
	uint8_t ret = 0;
	ObjId member_id;
};
using GuildChiefAppointed = SCMD40010;

// Change the guild bulletin.
struct CCMD40011 {
	static constexpr FromClient command{40011};
	std::string content;
};
using SetGuildBulletin = CCMD40011;
struct SCMD40011 {
	static constexpr FromServer command{40011};
	uint8_t ret = 0;
};
using GuildBulletinSet = SCMD40011;

// Donate coins to the guild.
struct CCMD40012 {
	static constexpr FromClient command{40012};
	int coin = 0;
};
using DonateCoinsToGuild = CCMD40012;
struct SCMD40012 {
	static constexpr FromServer command{40012};
	uint8_t ret = 0;
	int coin = 0;
	int add_wealth = 0;
};
using CoinsDonatedToGuild = SCMD40012;

// Donate gold to the guild.
struct CCMD40013 {
	static constexpr FromClient command{40013};
	int gold = 0;
};
using DonateGoldToGuild = CCMD40013;
struct SCMD40013 {
	static constexpr FromServer command{40013};
	uint8_t ret = 0;
	int gold = 0;
	int add_wealth = 0;
};
using GoldDonatedToGuild = SCMD40013;

// Raise the guild's level.
struct CCMD40014 {
	static constexpr FromClient command{40014};
};
using UpgradeGuild = CCMD40014;
struct SCMD40014 {
	static constexpr FromServer command{40014};
	uint8_t ret = 0;
	int wealth = 0;
};
using GuildUpgraded = SCMD40014;

// Impeach the guild chief, who has been absent for a long time.
struct CCMD40015 {
	static constexpr FromClient command{40015};
};
using ImpeachGuildChief = CCMD40015;
struct SCMD40015 {
	static constexpr FromServer command{40015};
	uint8_t ret = 0;
};
using GuildChiefImpeached = SCMD40015;

// Take the daily reward of the guild.
struct CCMD40016 {
	static constexpr FromClient command{40016};
};
using ClaimGuildDailyReward = CCMD40016;
struct SCMD40016 {
	static constexpr FromServer command{40016};
	uint8_t ret = 0;
	int current_donate = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using GuildDailyRewardClaimed = SCMD40016;

// Raise the level of a guild technology for all members.
struct CCMD40017 {
	static constexpr FromClient command{40017};
	int skill_id = 0;
};
using UpgradeGuildTechnology = CCMD40017;
struct SCMD40017 {
	static constexpr FromServer command{40017};
	uint8_t ret = 0;
	int skill_id = 0;
	uint8_t skill_lv = 0;
	int wealth = 0;
};
using GuildTechnologyUpgraded = SCMD40017;

// Learn a guild technology for the player's own hero.
struct CCMD40018 {
	static constexpr FromClient command{40018};
	int skill_id = 0;
};
using LearnGuildTechnology = CCMD40018;
struct SCMD40018 {
	static constexpr FromServer command{40018};
	uint8_t ret = 0;
	int skill_id = 0;
	uint8_t skill_lv = 0;
	int skill_remain_time = 0;
	int donate = 0;
};
using GuildTechnologyLearned = SCMD40018;

// Request the number of players who want to join the guild.
struct CCMD40019 {
	static constexpr FromClient command{40019};
};
using RequestGuildApplicationCount = CCMD40019;
struct SCMD40019 {
	static constexpr FromServer command{40019};
	uint8_t num = 0;
};
using GuildApplicationCount = SCMD40019;

// Send a mail to all members of the guild.
struct CCMD40021 {
	static constexpr FromClient command{40021};
	std::string title;
	std::string content;
};
using SendGuildMail = CCMD40021;
struct SCMD40021 {
	static constexpr FromServer command{40021};
	uint8_t ret = 0;
};
using GuildMailSent = SCMD40021;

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
	uint8_t apply_state = 0; // 2 if the player has applied for membership, otherwise 1
};

// Search for guilds by name.
struct CCMD40029 {
	static constexpr FromClient command{40029};
	std::string mapping_str;
};
using FindGuilds = CCMD40029;
struct SCMD40029 {
	static constexpr FromServer command{40029};
	std::vector<DATA_GUILD_INFO> guild_infos;
};
using GuildsFound = SCMD40029;

// Request a page of the guild list.
struct CCMD40030 {
	static constexpr FromClient command{40030};
	int16_t page = 0;
};
using RequestGuildList = CCMD40030;
struct SCMD40030 {
	static constexpr FromServer command{40030};
	int16_t page = 0;
	int16_t total_page = 0;
	std::vector<DATA_GUILD_INFO> guild_infos;
};
using GuildList = SCMD40030;

// Request the state of the player's guild.
struct CCMD40031 {
	static constexpr FromClient command{40031};
};
using RequestGuildState = CCMD40031;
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
	uint8_t today_reward_take = 0; // 1 if already taken
	std::vector<DATA_REWARD_ITEM> guild_battle_welfare;
	uint8_t guild_boss_option = 0;
};
using GuildState = SCMD40031;

struct DATA_GUILD_MEMBER {
	ObjId id;
	std::string name;
	int16_t lv = 0;
	uint8_t position = 0; // a GUILD_POSITION from 1 to 6
	int daily_donate = 0;
	int total_donate = 0;
	int current_donate = 0;
	int power = 0;
	int last_login_time = 0; // seconds since the last login, 0 if the member is online
};

// Request the members of the guild.
struct CCMD40032 {
	static constexpr FromClient command{40032};
};
using RequestGuildMembers = CCMD40032;
struct SCMD40032 {
	static constexpr FromServer command{40032};
	std::vector<DATA_GUILD_MEMBER> guild_members;
};
using GuildMembers = SCMD40032;

struct DATA_GUILD_SKILL_ITEM {
	int skill_id = 0;
	uint8_t skill_lv = 0;
};

struct DATA_GUILD_MEMBER_SKILL_ITEM {
	int skill_id = 0;
	uint8_t skill_lv = 0;
	int skill_remain_time = 0;
};

// Request the guild's technologies and those that the player has learnt.
struct CCMD40033 {
	static constexpr FromClient command{40033};
};
using RequestGuildTechnologies = CCMD40033;
struct SCMD40033 {
	static constexpr FromServer command{40033};
	std::vector<DATA_GUILD_SKILL_ITEM> guild_skills;
	std::vector<DATA_GUILD_MEMBER_SKILL_ITEM> player_skills;
};
using GuildTechnologies = SCMD40033;

struct DATA_GUILD_APPLY_ITEM {
	ObjId apply_id;
	std::string player_name;
	int career = 0;
	int gender = 0;
	int lv = 0;
	int power = 0;
	int apply_time = 0;
};

// Request the players who want to join the guild.
struct CCMD40034 {
	static constexpr FromClient command{40034};
};
using RequestGuildApplications = CCMD40034;
struct SCMD40034 {
	static constexpr FromServer command{40034};
	std::vector<DATA_GUILD_APPLY_ITEM> guild_apply_items;
};
using GuildApplications = SCMD40034;

// Worship in the guild, which costs money and brings donation points.
struct CCMD40038 {
	static constexpr FromClient command{40038};
	uint8_t worship_type = 0;
};
using WorshipInGuild = CCMD40038;
struct SCMD40038 {
	static constexpr FromServer command{40038};
	uint8_t ret = 0;
};
using WorshippedInGuild = SCMD40038;

// Choose who can join the guild.
struct CCMD40040 {
	static constexpr FromClient command{40040};
	uint8_t apply_type = 0; // 0: the guild must approve new members, 1: all players can join, 2: closed
};
using SetGuildAdmission = CCMD40040;
struct SCMD40040 {
	static constexpr FromServer command{40040};
	uint8_t ret = 0;
};
using GuildAdmissionSet = SCMD40040;

// Request whether the daily reward of the guild can be taken.
struct CCMD40041 {
	static constexpr FromClient command{40041};
};
struct SCMD40041 {
	static constexpr FromServer command{40041};
	uint8_t flag = 0;
};
using GuildDailyRewardState = SCMD40041;

// Request the state of the guild boss.
struct CCMD40100 {
	static constexpr FromClient command{40100};
};
using RequestGuildBossState = CCMD40100;
struct SCMD40100 {
	static constexpr FromServer command{40100};
	uint8_t game_status = 0; // 0: closed, 1: the boss can be called, 2: the boss was called
	int boss_lv = 0;
	int boss_exp = 0;
};
using GuildBossState = SCMD40100;

// Call the guild boss, so that members can fight it.
struct CCMD40101 {
	static constexpr FromClient command{40101};
};
using CallGuildBoss = CCMD40101;
struct SCMD40101 {
	static constexpr FromServer command{40101};
	uint8_t ret = 0;
	std::string caller;
};
using GuildBossCalled = SCMD40101;

// Enter the fight against the guild boss.
struct CCMD40102 {
	static constexpr FromClient command{40102};
	uint8_t type = 0;
};
using EnterGuildBossFight = CCMD40102;
struct SCMD40102 {
	static constexpr FromServer command{40102};
	uint8_t ret = 0;
	int prepare_time = 0;
	int remain_time = 0;
};
using GuildBossFightEntered = SCMD40102;

struct DATA_GUILDBOSS_RANK_BRIEF {
	int16_t rank = 0;
	std::string player_name;
	int hurt = 0;
	int hurt_rate = 0; // share of the total damage, in hundredths of a percent
};

// The ranking by damage during the fight against the guild boss.
struct SCMD40103 {
	static constexpr FromServer command{40103};
	int16_t rank = 0;
	int hurt = 0;
	int hurt_rate = 0;
	std::vector<DATA_GUILDBOSS_RANK_BRIEF> rank_list;
	int64_t boss_hp = 0;
};
using GuildBossDamageRanking = SCMD40103;

// The countdown of the fight against the guild boss has changed.
struct SCMD40104 {
	static constexpr FromServer command{40104};
	int prepare_time = 0;
	int remain_time = 0;
};
using GuildBossCountdown = SCMD40104;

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

// The final ranking of the fight against the guild boss.
struct SCMD40105 {
	static constexpr FromServer command{40105};
	std::vector<DATA_GUILDBOSS_RANK_DETAIL> rank_list;
	DATA_GUILDBOSS_RANK_DETAIL player_info;
};
using GuildBossResult = SCMD40105;

// Choose who can call the guild boss.
struct CCMD40106 {
	static constexpr FromClient command{40106};
	uint8_t option = 0; // 1: only the chief can call the boss, 2: the deputies can, too
};
using SetGuildBossCallers = CCMD40106;
struct SCMD40106 {
	static constexpr FromServer command{40106};
	uint8_t ret = 0;
};
using GuildBossCallersSet = SCMD40106;

struct DATA_GUILD_BATTLE_GUILD_ITEM {
	int16_t rank = 0;
	ObjId guild_id;
	std::string guild_name;
	int64_t guild_power = 0;
};

// Register the guild for the city battle.
struct CCMD40201 {
	static constexpr FromClient command{40201};
};
using RegisterForGuildBattle = CCMD40201;
struct SCMD40201 {
	static constexpr FromServer command{40201};
	uint8_t ret = 0;
	std::vector<DATA_GUILD_BATTLE_GUILD_ITEM> guild_items;
};
using RegisteredForGuildBattle = SCMD40201;

// Enter the city battle.
struct CCMD40202 {
	static constexpr FromClient command{40202};
};
using EnterGuildBattle = CCMD40202;
struct SCMD40202 {
	static constexpr FromServer command{40202};
	uint8_t ret = 0;
	uint8_t battle_state = 0; // a GUILD_BATTLE_STATE
	int qualify_boss_instance_id = 0;
	int64_t qualify_boss_hp = 0;
	int qualify_remain_start_time = 0;
	int qualify_remain_end_time = 0;
};
using GuildBattleEntered = SCMD40202;

struct DATA_GUILD_BATTLE_QUALIFY_MEMBER_RANK {
	int16_t rank = 0;
	std::string player_name;
	int hurt = 0;
	int hurt_rate = 0; // share of the total damage, in hundredths of a percent
};

// The ranking by damage in the qualifying round of the city battle.
struct SCMD40203 {
	static constexpr FromServer command{40203};
	int16_t rank = 0;
	int hurt = 0;
	int hurt_rate = 0;
	std::vector<DATA_GUILD_BATTLE_QUALIFY_MEMBER_RANK> rank_list;
	int64_t boss_hp = 0;
};
using GuildQualifyingDamageRanking = SCMD40203;

struct DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK {
	int16_t rank = 0;
	ObjId guild_id;
	std::string guild_name;
	int total_hurt = 0;
	int duration = 0; // in seconds, -1 if the guild is still fighting
};

// The result of the qualifying round of the city battle.
struct SCMD40204 {
	static constexpr FromServer command{40204};
	std::vector<DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK> rank_list;
};
using GuildQualifyingResult = SCMD40204;

// Enter the hero mode of the city battle, which makes a defender of the city much stronger.
struct CCMD40205 {
	static constexpr FromClient command{40205};
};
using EnterGuildHeroMode = CCMD40205;
struct SCMD40205 {
	static constexpr FromServer command{40205};
	uint8_t ret = 0;
};
using GuildHeroModeEntered = SCMD40205;

// Stop waiting for a match in the city battle.
struct CCMD40207 {
	static constexpr FromClient command{40207};
};
using StopGuildBattleMatching = CCMD40207;
struct SCMD40207 {
	static constexpr FromServer command{40207};
	uint8_t ret = 0;
};
using GuildBattleMatchingStopped = SCMD40207;

struct DATA_GUILD_BATTLE_PLAYER {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t lv = 0;
	DATA_BATTLE_ATTR battle_attr;
};

// The next match in the city battle's final. The game server sends the first message to the battle host, the second
// to the players.
struct CCMD40208 {
	static constexpr FromClient command{40208};
	std::vector<ObjId> defender_player_id_list;
	std::vector<ObjId> attacker_player_id_list;
};
using SetGuildBattleSides = CCMD40208;
struct SCMD40208 {
	static constexpr FromServer command{40208};
	std::vector<DATA_GUILD_BATTLE_PLAYER> defender_player_list;
	std::vector<DATA_GUILD_BATTLE_PLAYER> attacker_player_list;
	int npc_id = 0;
	int remain_time = 0;
};
using GuildBattleMatchFound = SCMD40208;

// The player's score in the city battle.
struct SCMD40209 {
	static constexpr FromServer command{40209};
	int16_t score = 0;
	int16_t total_score = 0;
	int16_t win_streak = 0;
};
using GuildBattlePlayerScore = SCMD40209;

// The scores of both camps in the city battle.
struct SCMD40210 {
	static constexpr FromServer command{40210};
	int16_t defender_total_score = 0;
	int attacker_total_score = 0;
};
using GuildBattleCampScores = SCMD40210;

// The final scores of the city battle.
struct SCMD40211 {
	static constexpr FromServer command{40211};
	int16_t defender_total_score = 0;
	int attacker_total_score = 0;
};
using GuildBattleResult = SCMD40211;

// The result of the player's match in the city battle.
struct SCMD40212 {
	static constexpr FromServer command{40212};
	uint8_t result = 0; // 1 if the player won
	int16_t score = 0;
	int16_t total_score = 0;
	int16_t win_streak = 0;
	int16_t defender_total_score = 0;
	int attacker_total_score = 0;
};
using GuildBattleMatchResult = SCMD40212;

// Leave the final of the city battle.
struct CCMD40213 {
	static constexpr FromClient command{40213};
};
using LeaveGuildBattleFinal = CCMD40213;

struct DATA_GUILD_BATTLE_CITY_ITEM {
	uint8_t level = 0;
	uint8_t open_day = 0;
	std::string owner_guild_name;
};

// Request the cities of the city battle.
struct CCMD40221 {
	static constexpr FromClient command{40221};
};
using RequestGuildBattleCities = CCMD40221;
struct SCMD40221 {
	static constexpr FromServer command{40221};
	uint8_t open_city_level = 0;
	int16_t apply_cost = 0;
	std::vector<DATA_GUILD_BATTLE_CITY_ITEM> city_list;
};
using GuildBattleCities = SCMD40221;

// Request the details of one city in the city battle.
struct CCMD40222 {
	static constexpr FromClient command{40222};
	uint8_t level = 0;
};
using RequestGuildBattleCity = CCMD40222;
struct SCMD40222 {
	static constexpr FromServer command{40222};
	uint8_t level = 0;
	ObjId owner_guild_id;
	std::string owner_guild_name;
	int64_t owner_guild_power = 0;
	uint8_t guild_position = 0;
	uint8_t battle_state = 0; // a GUILD_BATTLE_STATE
	uint8_t can_enter_hero_mode = 0;
	std::vector<DATA_GUILD_BATTLE_GUILD_ITEM> guild_items;
};
using GuildBattleCity = SCMD40222;

// The current state of the city battle.
struct SCMD40223 {
	static constexpr FromServer command{40223};
	uint8_t battle_state = 0; // a GUILD_BATTLE_STATE
	uint8_t is_open = 0;
	uint8_t top_city_owner_career_gender = 0; // number of the picture for the owner's statue, 0 for no statue
	std::string top_city_owner_guild_name;
	int open_remain_time = 0;
};
using GuildBattleState = SCMD40223;

// Request the state of the guild defence.
struct CCMD40301 {
	static constexpr FromClient command{40301};
};
struct SCMD40301 {
	static constexpr FromServer command{40301};
	uint8_t level = 0;
	uint8_t state = 0;
	int next_state_sec = 0;
};
using SavageAssaultState = SCMD40301;

// Enter the fight of the guild defence.
struct CCMD40302 {
	static constexpr FromClient command{40302};
};
using EnterSavageAssault = CCMD40302;
struct SCMD40302 {
	static constexpr FromServer command{40302};
	uint8_t ret = 0;
	int token = 0;
	int coeff = 0; // the monsters' strength in percent
	int finish_wave = 0;
	int remain_prepare_sec = 0;
	int16_t remain_reborn_sec = 0;
};
using SavageAssaultEntered = SCMD40302;

// The fight of the guild defence starts.
struct SCMD40303 {
	static constexpr FromServer command{40303};
	int remain_play_sec = 0;
};
using SavageAssaultStarted = SCMD40303;

// Report the player's damage in the guild defence, every 7 seconds.
struct CCMD40304 {
	static constexpr FromClient command{40304};
	int token = 0;
	int64_t hurt = 0; // total damage since the run began
};
using ReportSavageAssaultDamage = CCMD40304;
struct SCMD40304 {
	static constexpr FromServer command{40304};
	uint8_t ret = 0;
};
using SavageAssaultDamageReported = SCMD40304;

struct DATA_INVADE_RANK_ITEM {
	int16_t rank = 0;
	ObjId guild_id;
	std::string guild_name;
	int16_t guild_lv = 0;
	int16_t guild_member_all = 0;
	int16_t guild_member_join = 0;
	int64_t total_hurt = 0;
};

// The guild ranking in the guild defence.
struct SCMD40305 {
	static constexpr FromServer command{40305};
	uint8_t last_msg = 0; // 1 if the run is over and this is the final ranking
	std::vector<DATA_INVADE_RANK_ITEM> guild_rank;
	DATA_INVADE_RANK_ITEM my_guild_rank;
};
using SavageAssaultRanking = SCMD40305;

// Report that a wave of the guild defence is defeated.
struct CCMD40306 {
	static constexpr FromClient command{40306};
	int token = 0;
	uint8_t wave = 0;
};
using ReportSavageAssaultWave = CCMD40306;
struct SCMD40306 {
	static constexpr FromServer command{40306};
	uint8_t ret = 0;
};
using SavageAssaultWaveReported = SCMD40306;

// Report that the player was defeated in the guild defence.
struct CCMD40307 {
	static constexpr FromClient command{40307};
	int token = 0;
};
using ReportSavageAssaultDefeat = CCMD40307;
struct SCMD40307 {
	static constexpr FromServer command{40307};
	uint8_t ret = 0;
	int16_t remain_reborn_sec = 0;
};
using SavageAssaultDefeatReported = SCMD40307;

// The player revives now in the guild defence.
struct SCMD40308 {
	static constexpr FromServer command{40308};
};
using RevivedInSavageAssault = SCMD40308;

// Whether the guild defence is open.
struct SCMD40309 {
	static constexpr FromServer command{40309};
	uint8_t is_open = 0; // 1 and 3 mean open, all other values closed
};
using SavageAssaultOpen = SCMD40309;
