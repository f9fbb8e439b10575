#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

struct DATA_ARENA_DEFENDER {
	int rank = 0;
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t level = 0;
	int power = 0;
	int win_times = 0;
};

struct DATA_ARENA_REPORT {
	int time = 0;
	ObjId defender_id;
	std::string defender_name;
	uint8_t fight_flag = 0; // 1 if the player was the challenger
	uint8_t fight_result = 0; // 1 if the player won
	int old_rank = 0;
	int new_rank = 0;
};

// Request the state of the arena: rank, opponents and reports.
struct CCMD23000 {
	static constexpr FromClient command{23000};
};
using RequestArenaState = CCMD23000;
struct SCMD23000 {
	static constexpr FromServer command{23000};
	int rank = 0;
	int win_times = 0;
	int win_streak = 0;
	int remain_fight_times = 0;
	int remain_buy_times = 0;
	int buy_gold = 0;
	std::vector<DATA_ARENA_DEFENDER> arena_defenders;
	std::vector<DATA_ARENA_REPORT> arena_reports;
	int arena_point = 0;
	int remain_cd = 0;
};
using ArenaState = SCMD23000;

// Challenge the player who holds an arena rank.
struct CCMD23001 {
	static constexpr FromClient command{23001};
	int rank = 0;
};
using ChallengeArenaOpponent = CCMD23001;
struct SCMD23001 {
	static constexpr FromServer command{23001};
	uint8_t ret = 0;
	int cipher_key = 0; // key that the client sends back with the result
	int rank = 0;
	ObjId defender_id;
	std::string defender_name;
	uint8_t defender_career = 0;
	uint8_t defender_gender = 0;
	int16_t defender_level = 0;
	int defender_wing_id = 0;
	int defender_mount_id = 0;
	int defender_shining_weapon_id = 0;
	DATA_BATTLE_ATTR defender_battle_attr;
	std::vector<DATA_SKILL_INFO> defender_skill_infos;
};
using ArenaOpponentChallenged = SCMD23001;

// Report the result of an arena fight.
struct CCMD23002 {
	static constexpr FromClient command{23002};
	int cipher_key = 0;
	uint8_t result = 0; // 1: won, 2: lost
};
using ReportArenaFight = CCMD23002;
struct SCMD23002 {
	static constexpr FromServer command{23002};
	uint8_t result = 0; // 1 if the player won
	std::vector<DATA_REWARD_ITEM> reward_items;
	int rank = 0;
};
using ArenaFightResult = SCMD23002;

// Request the state of the reward for the arena rank.
struct CCMD23003 {
	static constexpr FromClient command{23003};
};
using RequestArenaRankReward = CCMD23003;
struct SCMD23003 {
	static constexpr FromServer command{23003};
	int rank = 0;
	uint8_t reward_state = 0; // 1: can be taken, 2: taken, otherwise: no reward
};
using ArenaRankReward = SCMD23003;

// Take the reward for the arena rank.
struct CCMD23004 {
	static constexpr FromClient command{23004};
};
using ClaimArenaRankReward = CCMD23004;
struct SCMD23004 {
	static constexpr FromServer command{23004};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using ArenaRankRewardClaimed = SCMD23004;

// Buy one more arena challenge.
struct CCMD23005 {
	static constexpr FromClient command{23005};
};
using BuyArenaChallenge = CCMD23005;
struct SCMD23005 {
	static constexpr FromServer command{23005};
	uint8_t ret = 0;
	int remain_buy_times = 0;
	int buy_gold = 0;
};
using ArenaChallengeBought = SCMD23005;

struct DATA_ARENA_ADMIRE_INFO {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int admire_times = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Request the arena's best players, whom the player can worship for rewards.
struct CCMD23006 {
	static constexpr FromClient command{23006};
};
using RequestArenaChampions = CCMD23006;
struct SCMD23006 {
	static constexpr FromServer command{23006};
	int16_t admire_inspire_cost = 0;
	std::vector<DATA_REWARD_ITEM> admired_rewards;
	std::vector<DATA_ARENA_ADMIRE_INFO> admire_infos;
	uint8_t admire_flag = 0;
};
using ArenaChampions = SCMD23006;

// Worship one of the arena's best players.
struct CCMD23007 {
	static constexpr FromClient command{23007};
	ObjId player_id;
};
using WorshipArenaChampion = CCMD23007;
struct SCMD23007 {
	static constexpr FromServer command{23007};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using ArenaChampionWorshipped = SCMD23007;

// Hold a celebration at an empty shrine of the arena.
struct CCMD23008 {
	static constexpr FromClient command{23008};
};
using HoldArenaCelebration = CCMD23008;
struct SCMD23008 {
	static constexpr FromServer command{23008};
	uint8_t ret = 0;
};
using ArenaCelebrationHeld = SCMD23008;

// News of the arena for the player: unread reports and available rewards. The client marks them with badges.
struct SCMD23009 {
	static constexpr FromServer command{23009};
	uint8_t admire_flag = 0; // 1 if the player can worship another player
	uint8_t unread_report_num = 0;
	uint8_t reward_flag = 0; // 1 if a reward can be taken
};
using ArenaNews = SCMD23009;

// The player has read the arena reports.
struct CCMD23010 {
	static constexpr FromClient command{23010};
};
using MarkArenaReportsRead = CCMD23010;

// Clear the cooldown between arena challenges.
struct CCMD23011 {
	static constexpr FromClient command{23011};
};
using ClearArenaCooldown = CCMD23011;
struct SCMD23011 {
	static constexpr FromServer command{23011};
	uint8_t ret = 0;
};
using ArenaCooldownCleared = SCMD23011;

// Replace the list of arena opponents by a new one.
struct CCMD23012 {
	static constexpr FromClient command{23012};
};
using RefreshArenaOpponents = CCMD23012;
struct SCMD23012 {
	static constexpr FromServer command{23012};
	uint8_t ret = 0;
	std::vector<DATA_ARENA_DEFENDER> arena_defenders;
};
using ArenaOpponentsRefreshed = SCMD23012;

struct DATA_PVP_REPORT {
	int time = 0;
	ObjId defender_id;
	std::string defender_name;
	uint8_t fight_result = 0; // 1 if the player won
};

// Request the player's state in the matched duels.
struct CCMD23100 {
	static constexpr FromClient command{23100};
};
using RequestMatchedDuelState = CCMD23100;
struct SCMD23100 {
	static constexpr FromServer command{23100};
	uint8_t position_lv = 0;
	int exp = 0;
	int exp_limit = 0;
	int total_fight_times = 0;
	int win_times = 0;
	int win_streak = 0;
	int16_t remain_fight_times = 0;
	int16_t remain_buy_times = 0;
	int buy_gold = 0;
	uint8_t next_reward_position_lv = 0;
	int system_time = 0;
	std::vector<DATA_PVP_REPORT> pvp_reports;
	std::string server_name;
	uint8_t hp_mult = 0; // factor for the hit points of the player's hero
	int16_t factor_five_gold = 0;
	int16_t factor_ten_gold = 0;
};
using MatchedDuelState = SCMD23100;

// Start to search for an opponent for a matched duel.
struct CCMD23101 {
	static constexpr FromClient command{23101};
	uint8_t reward_factor = 0; // 1: normal rewards, 2 and 3: more rewards, for gold
};
using StartDuelMatching = CCMD23101;
struct SCMD23101 {
	static constexpr FromServer command{23101};
	uint8_t ret = 0;
};
using DuelMatchingStarted = SCMD23101;

// Stop searching for an opponent for a matched duel.
struct CCMD23102 {
	static constexpr FromClient command{23102};
};
using StopDuelMatching = CCMD23102;
struct SCMD23102 {
	static constexpr FromServer command{23102};
};
using DuelMatchingStopped = SCMD23102;

struct DATA_PVP_DEFENDER {
	ObjId id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t level = 0;
	std::string server_name;
	int total_fight_times = 0;
	int win_times = 0;
	uint8_t position_lv = 0;
	uint8_t is_robot = 0; // 1 if the opponent is a robot; then this client simulates the fight
	DATA_BATTLE_ATTR battle_attr;
	std::vector<DATA_SKILL_INFO> skill_infos;
	int16_t x = 0;
	int16_t y = 0;
};

// The server has found an opponent for a matched duel.
struct SCMD23103 {
	static constexpr FromServer command{23103};
	DATA_PVP_DEFENDER defender;
	int16_t remain_time = 0;
	uint8_t dir = 0; // the player's hero faces right if 1, otherwise left
};
using MatchedDuelOpponentFound = SCMD23103;

// The result of a matched duel.
struct SCMD23104 {
	static constexpr FromServer command{23104};
	uint8_t fight_result = 0; // 1 if the player won
	uint8_t reward_factor = 0;
	int base_exp = 0;
	int extra_base_exp = 0;
	int16_t daily_win_streak = 0;
	int win_streak_exp = 0;
	int total_exp = 0;
	int total_spirit = 0;
	uint8_t position_lv = 0;
	int pvp_exp = 0;
	uint8_t is_upgrade = 0;
	uint8_t is_extra_reward_timeslot = 0;
};
using MatchedDuelResult = SCMD23104;

// The seconds left in a matched duel.
struct SCMD23105 {
	static constexpr FromServer command{23105};
	int16_t remain_time = 0;
};
using MatchedDuelTimeLeft = SCMD23105;

// Buy one more matched duel.
struct CCMD23106 {
	static constexpr FromClient command{23106};
};
using BuyMatchedDuel = CCMD23106;
struct SCMD23106 {
	static constexpr FromServer command{23106};
	uint8_t ret = 0;
	int16_t remain_buy_times = 0;
	int16_t remain_fight_times = 0;
	int buy_gold = 0;
};
using MatchedDuelBought = SCMD23106;

// Report the hit points of a fighter after a hit, in a matched duel against a robot.
struct CCMD23107 {
	static constexpr FromClient command{23107};
	ObjId player_id;
	int64_t hp = 0;
};
using ReportMatchedDuelLife = CCMD23107;

// Whether matched duels bring extra rewards at this time of the day.
struct SCMD23108 {
	static constexpr FromServer command{23108};
	uint8_t is_extra_reward_timeslot = 0;
};
using MatchedDuelBonusActive = SCMD23108;

struct DATA_RING_DEFENDER {
	int rank = 0;
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t level = 0;
	int power = 0;
	int wing_id = 0;
	int jade_stone_suite_id = 0;
	int shining_weapon = 0;
	int win_times = 0;
};

struct DATA_RING_REPORT {
	int time = 0;
	ObjId defender_id;
	std::string defender_name;
	uint8_t fight_flag = 0; // 1 if the player was the challenger
	uint8_t fight_result = 0; // 1 if the player won
	int old_rank = 0;
	int new_rank = 0;
};

// Request the state of the ring: rank, opponents and reports.
struct CCMD23200 {
	static constexpr FromClient command{23200};
};
using RequestRingState = CCMD23200;
struct SCMD23200 {
	static constexpr FromServer command{23200};
	int rank = 0;
	int win_times = 0;
	int win_streak = 0;
	int cd = 0;
	int arena_point = 0;
	int remain_fight_times = 0;
	int remain_buy_times = 0;
	int buy_gold = 0;
	int refresh_defender_times = 0;
	std::vector<DATA_RING_DEFENDER> ring_defenders;
	std::vector<DATA_RING_REPORT> ring_reports;
};
using RingState = SCMD23200;

// Challenge an opponent in the ring.
struct CCMD23201 {
	static constexpr FromClient command{23201};
	ObjId player_id;
};
using ChallengeRingOpponent = CCMD23201;
struct SCMD23201 {
	static constexpr FromServer command{23201};
	uint8_t ret = 0;
	int cipher_key = 0; // key that the client sends back with the result
	int rank = 0;
	ObjId defender_id;
	std::string defender_name;
	uint8_t defender_career = 0;
	uint8_t defender_gender = 0;
	int16_t defender_level = 0;
	int defender_wing_id = 0;
	int defender_shining_weapon_id = 0;
	DATA_BATTLE_ATTR defender_battle_attr;
	std::vector<DATA_SKILL_INFO> defender_skill_infos;
};
using RingOpponentChallenged = SCMD23201;

// Report the result of a ring fight.
struct CCMD23202 {
	static constexpr FromClient command{23202};
	int cipher_key = 0;
	uint8_t result = 0; // 1: won, 2: lost
};
using ReportRingFight = CCMD23202;
struct SCMD23202 {
	static constexpr FromServer command{23202};
	uint8_t result = 0; // 1 if the player won
	std::vector<DATA_REWARD_ITEM> reward_items;
	int rank = 0;
	int cd = 0;
};
using RingFightResult = SCMD23202;

// Request the state of the reward for the ring rank.
struct CCMD23203 {
	static constexpr FromClient command{23203};
};
using RequestRingRankReward = CCMD23203;
struct SCMD23203 {
	static constexpr FromServer command{23203};
	int rank = 0;
	uint8_t reward_state = 0; // 1: can be taken, 2: taken, otherwise: no reward
};
using RingRankReward = SCMD23203;

// Take the reward for the ring rank.
struct CCMD23204 {
	static constexpr FromClient command{23204};
};
using ClaimRingRankReward = CCMD23204;
struct SCMD23204 {
	static constexpr FromServer command{23204};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using RingRankRewardClaimed = SCMD23204;

// Buy one more ring challenge.
struct CCMD23205 {
	static constexpr FromClient command{23205};
};
using BuyRingChallenge = CCMD23205;
struct SCMD23205 {
	static constexpr FromServer command{23205};
	uint8_t ret = 0;
	int remain_buy_times = 0;
	int buy_gold = 0;
};
using RingChallengeBought = SCMD23205;

// News of the ring for the player: unread reports and available rewards. The client marks the rewards with badges.
struct SCMD23206 {
	static constexpr FromServer command{23206};
	uint8_t unread_report_num = 0;
	uint8_t reward_flag = 0; // 1 if a reward can be taken
};
using RingNews = SCMD23206;

// Request new opponents in the ring, which arrive with RingOpponents.
struct CCMD23207 {
	static constexpr FromClient command{23207};
};
using RefreshRingOpponents = CCMD23207;
struct SCMD23207 {
	static constexpr FromServer command{23207};
	uint8_t ret = 0;
	int refresh_defender_times = 0;
};
using RingOpponentsRefreshed = SCMD23207;

// The new opponents in the ring.
struct SCMD23208 {
	static constexpr FromServer command{23208};
	std::vector<DATA_RING_DEFENDER> ring_defenders;
};
using RingOpponents = SCMD23208;

// Clear the cooldown between ring challenges.
struct CCMD23209 {
	static constexpr FromClient command{23209};
};
using ClearRingCooldown = CCMD23209;
struct SCMD23209 {
	static constexpr FromServer command{23209};
	uint8_t ret = 0;
};
using RingCooldownCleared = SCMD23209;

// The player has read the ring reports.
struct CCMD23210 {
	static constexpr FromClient command{23210};
};
using MarkRingReportsRead = CCMD23210;

struct DATA_QIECUO_DEFENDER {
	ObjId id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t level = 0;
	std::string server_name;
	DATA_BATTLE_ATTR battle_attr;
	std::vector<DATA_SKILL_INFO> skill_infos;
	int16_t x = 0;
	int16_t y = 0;
};

// A friendly duel starts.
struct SCMD23703 {
	static constexpr FromServer command{23703};
	DATA_QIECUO_DEFENDER defender;
	int16_t remain_time = 0;
	uint8_t dir = 0; // the player's hero faces right if 1, otherwise left
};
using FriendlyDuelStarted = SCMD23703;

// The result of a friendly duel.
struct SCMD23704 {
	static constexpr FromServer command{23704};
	uint8_t fight_result = 0; // 1 if the player won
};
using FriendlyDuelResult = SCMD23704;

// The seconds left in a friendly duel.
struct SCMD23705 {
	static constexpr FromServer command{23705};
	int16_t remain_time = 0;
};
using FriendlyDuelTimeLeft = SCMD23705;
