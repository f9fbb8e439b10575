#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

// Report that an object starts walking or changes its speed, or receive such a report.
struct CCMD12001 {
	static constexpr FromClient command{12001};
	std::optional<ObjId> instance_id; // missing if it is the player's own hero
	int16_t x = 0;
	int16_t y = 0;
	int16_t speed_x = 0;
	int16_t speed_y = 0;
};
using ReportWalkVelocity = CCMD12001;
struct SCMD12001 {
	static constexpr FromServer command{12001};
	ObjId instance_id;
	int16_t x = 0;
	int16_t y = 0;
	int16_t speed_x = 0;
	int16_t speed_y = 0;
};
using WalkVelocityChanged = SCMD12001;

struct DATA_SCENE_SELF {
	int16_t x = 0;
	int16_t y = 0;
};

struct DATA_SCENE_USER {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t lv = 0;
	int16_t x = 0;
	int16_t y = 0;
	int16_t speed_x = 0;
	int16_t speed_y = 0;
	int mount_id = 0;
	int wing_id = 0;
	int title_id = 0;
	int jade_stone_suite_id = 0;
	int shining_weapon = 0;
	uint8_t vip = 0;
	std::optional<DATA_BATTLE_ATTR> battle_attr;
};

struct DATA_MON_INIT_CONFIG {
	std::optional<std::string> orient; // "left" or "right"
	std::optional<std::string> state; // number of a MonsterInitState, as text
	std::optional<std::string> state_param;
};

struct DATA_SCENE_MON {
	ObjId instance_id;
	int mid = 0; // row of the monster in the design table
	int16_t x = 0;
	int16_t y = 0;
	uint8_t dir = 0; // 0: left, otherwise: right
	int16_t speed_x = 0;
	int16_t speed_y = 0;
	std::optional<DATA_BATTLE_ATTR> battle_attr;
	std::optional<DATA_MON_INIT_CONFIG> mon_init_config;
};

// Enter a scene. The reply contains all players and monsters there.
struct CCMD12002 {
	static constexpr FromClient command{12002};
	ObjId scene_id;
};
using EnterScene = CCMD12002;
struct SCMD12002 {
	static constexpr FromServer command{12002};
	uint8_t ret = 0;
	ObjId scene; // scene % 1000000000 is the row of the scene in the design table
	std::optional<DATA_SCENE_SELF> self;
	std::vector<DATA_SCENE_USER> roles;
	std::vector<DATA_SCENE_MON> mons;
};
using SceneEntered = SCMD12002;

// Another player has entered the current scene.
struct SCMD12003 {
	static constexpr FromServer command{12003};
	DATA_SCENE_USER user;
};
using PlayerEnteredScene = SCMD12003;

// An object has left the scene. Sent to the clients and to the battle host, which simulates battles for the game
// server.
struct CCMD12004 {
	static constexpr FromClient command{12004};
	ObjId instance_id;
};
using RemoveFromScene = CCMD12004;
struct SCMD12004 {
	static constexpr FromServer command{12004};
	ObjId scene;
	ObjId instance_id;
};
using ObjectLeftScene = SCMD12004;

// Leave the dungeon.
struct CCMD12005 {
	static constexpr FromClient command{12005};
};
using LeaveDungeon = CCMD12005;

struct DATA_MAP_AREA {
	int16_t x = 0;
	int16_t y = 0;
	int16_t width = 0;
	int16_t height = 0;
};

// Add a monster to the scene. Sent to the clients and to the battle host.
struct CCMD12006 {
	static constexpr FromClient command{12006};
	DATA_SCENE_MON mon;
};
using AddMonsterToScene = CCMD12006;
struct SCMD12006 {
	static constexpr FromServer command{12006};
	ObjId scene_id;
	DATA_SCENE_MON mon;
	std::optional<DATA_MAP_AREA> area;
	std::optional<DATA_MON_INIT_CONFIG> mon_init_config;
};
using MonsterAddedToScene = SCMD12006;

// Make an object walk to a point. Sent to the clients and to the battle host.
struct CCMD12007 {
	static constexpr FromClient command{12007};
	ObjId instance_id;
	int16_t x = 0;
	int16_t y = 0;
};
using OrderWalk = CCMD12007;
struct SCMD12007 {
	static constexpr FromServer command{12007};
	ObjId scene_id;
	ObjId instance_id;
	int16_t x = 0;
	int16_t y = 0;
};
using WalkOrdered = SCMD12007;

// Report that an object stops walking, or receive such a report.
struct CCMD12008 {
	static constexpr FromClient command{12008};
	std::optional<ObjId> instance_id; // missing if it is the player's own hero
	int16_t x = 0;
	int16_t y = 0;
};
using ReportWalkStopped = CCMD12008;
struct SCMD12008 {
	static constexpr FromServer command{12008};
	ObjId instance_id;
	int16_t x = 0;
	int16_t y = 0;
};
using WalkStopped = SCMD12008;

// Report that an object casts a skill, or receive such a report.
struct CCMD12009 {
	static constexpr FromClient command{12009};
	std::optional<ObjId> instance_id; // missing if it is the player's own hero
	uint8_t dir = 0; // 0: left, otherwise: right
	int skill_id = 0;
	int16_t skill_lv = 0;
	uint8_t posture_index = 0; // number of the move within the skill's combo
};
using ReportSkillMoveLaunched = CCMD12009;
struct SCMD12009 {
	static constexpr FromServer command{12009};
	ObjId scene_id;
	ObjId instance_id;
	uint8_t dir = 0; // 0: left, otherwise: right
	int skill_id = 0;
	int16_t skill_lv = 0;
	uint8_t posture_index = 0; // number of the move within the skill's combo
};
using SkillMoveLaunched = SCMD12009;

// The battle host, which simulates battles for the game server, reports damage to a monster.
struct SCMD12010 {
	static constexpr FromServer command{12010};
	ObjId player_id;
	int mon_id = 0; // the low 32 bits of the monster's id
	int hurt = 0;
};
using MonsterHurt = SCMD12010;

// The battle host reports a death.
struct SCMD12011 {
	static constexpr FromServer command{12011};
	uint8_t instance_type = 0; // an ObjType
	ObjId instance_id;
	uint8_t killer_instance_type = 0; // an ObjType
	ObjId killer_instance_id;
};
using FighterDied = SCMD12011;

// The hit points of an object have changed. Sent to the clients and to the battle host.
struct CCMD12012 {
	static constexpr FromClient command{12012};
	ObjId instance_id;
	int64_t hp = 0;
	int64_t hp_lim = 0;
};
using SetFighterLife = CCMD12012;
struct SCMD12012 {
	static constexpr FromServer command{12012};
	uint8_t instance_type = 0; // an ObjType
	ObjId instance_id;
	int64_t hp = 0;
	int64_t hp_lim = 0;
};
using FighterLifeChanged = SCMD12012;

// Go to the next dungeon of a battle that the server controls.
struct CCMD12013 {
	static constexpr FromClient command{12013};
};
using EnterNextDungeon = CCMD12013;

// Go to the next area of a battle that the server controls.
struct CCMD12014 {
	static constexpr FromClient command{12014};
};
using EnterNextArea = CCMD12014;

// A monster has summoned another one.
struct SCMD12015 {
	static constexpr FromServer command{12015};
	ObjId scene_id;
	int originator_id = 0; // the low 32 bits of the summoning monster's id
	DATA_SCENE_MON mon_info;
	DATA_MAP_AREA area;
};
using MonsterSummoned = SCMD12015;

// All monsters of the current area are defeated.
struct SCMD12016 {
	static constexpr FromServer command{12016};
	ObjId scene_id;
};
using AreaCleared = SCMD12016;

// An object is knocked into the air.
struct SCMD12017 {
	static constexpr FromServer command{12017};
	ObjId scene_id;
	ObjId instance_id;
	int16_t x = 0;
	int16_t y = 0;
	int16_t time = 0; // in whole seconds
	int16_t height = 0;
	int16_t move = 0;
	uint8_t dir = 0; // 0: left, 1: right
};
using FighterThrownUp = SCMD12017;

// An object is pushed back.
struct SCMD12018 {
	static constexpr FromServer command{12018};
	ObjId instance_id;
	int src_obj_id = 0; // the low 32 bits of the attacker's id
	int16_t x = 0;
	int16_t y = 0;
	int16_t distX = 0;
	int16_t distY = 0;
	int16_t time = 0; // in whole seconds
};
using FighterPushedBack = SCMD12018;

// A monster jumps into the scene.
struct SCMD12019 {
	static constexpr FromServer command{12019};
	ObjId scene_id;
	ObjId instance_id;
	int16_t x = 0;
	int16_t y = 0;
	int16_t jump_to_x = 0;
	int16_t jump_to_y = 0;
};
using MonsterJumpedIn = SCMD12019;

// Report the new level of a skill that grows while the player taps rapidly, or receive such a report.
struct CCMD12020 {
	static constexpr FromClient command{12020};
	ObjId player_id;
	uint8_t level = 0;
};
using ReportTappedSkillLevel = CCMD12020;
struct SCMD12020 {
	static constexpr FromServer command{12020};
	ObjId player_id;
	uint8_t level = 0;
};
using TappedSkillLevel = SCMD12020;

// The player has loaded the scene and is ready to fight.
struct CCMD12021 {
	static constexpr FromClient command{12021};
};
using ReportSceneLoaded = CCMD12021;
struct SCMD12021 {
	static constexpr FromServer command{12021};
	uint8_t flag = 0; // 1 if the fight can start now; otherwise AllPlayersLoaded announces the start later
};
using FightReadiness = SCMD12021;

// All players have entered the scene, so the fight can start.
struct SCMD12022 {
	static constexpr FromServer command{12022};
};
using AllPlayersLoaded = SCMD12022;

// A battle attribute of an object has changed.
struct SCMD12023 {
	static constexpr FromServer command{12023};
	ObjId scene_id;
	ObjId instance_id;
	int ba_type = 0; // a BattleAttribute
	int value = 0;
	int value_lim = 0;
};
using FighterAttributeChanged = SCMD12023;

// An item is dropped on the ground.
struct SCMD12024 {
	static constexpr FromServer command{12024};
	ObjId scene_id;
	ObjId instance_id;
	DATA_REWARD_ITEM reward_item;
	int16_t x = 0;
	int16_t y = 0;
};
using ItemDropped = SCMD12024;

// Pick up an item from the ground. The server tells all players who gets it.
struct CCMD12025 {
	static constexpr FromClient command{12025};
	ObjId player_id;
	ObjId instance_id;
};
using PickUpItem = CCMD12025;
struct SCMD12025 {
	static constexpr FromServer command{12025};
	ObjId instance_id;
	ObjId player_id; // player who gets the item, 0 if no player gets it
};
using ItemPickedUp = SCMD12025;

// Hide or show the other players.
struct CCMD12026 {
	static constexpr FromClient command{12026};
	uint8_t hide_others = 0;
};
using SetOtherPlayersHidden = CCMD12026;
struct SCMD12026 {
	static constexpr FromServer command{12026};
	uint8_t hide_others = 0;
	ObjId scene;
	std::vector<DATA_SCENE_USER> roles;
};
using OtherPlayersHidden = SCMD12026;

// A monster revives.
struct SCMD12027 {
	static constexpr FromServer command{12027};
	ObjId scene_id;
	DATA_SCENE_MON mon;
	std::optional<DATA_MAP_AREA> area;
	std::optional<DATA_MON_INIT_CONFIG> mon_init_config;
};
using MonsterRevived = SCMD12027;

struct DATA_CHAPTER_REWARD_STATE {
	uint8_t star = 0; // number of stars needed
	uint8_t reward_flag = 0; // 1 if already taken
	std::vector<DATA_REWARD_ITEM> rewards;
};

struct DATA_BARRIER_INFO {
	int barrier_id = 0;
	uint8_t order = 0;
	uint8_t enable = 0; // 1 if open
	uint8_t evaluation = 0; // a DungeonEvaluation
	uint8_t boss_reward_flag = 0; // 1 if already taken
	uint8_t remain_times = 0; // entries left today; only used for elite barriers
	uint8_t buy_times_cost = 0;
};

struct DATA_CHAPTER_INFO {
	int id = 0;
	std::vector<DATA_CHAPTER_REWARD_STATE> reward_states;
	std::vector<DATA_BARRIER_INFO> barrier_infos;
};

// Request the chapters of the campaign with their barriers (levels).
struct CCMD12500 {
	static constexpr FromClient command{12500};
	uint8_t type = 0;
};
struct SCMD12500 {
	static constexpr FromServer command{12500};
	int last_chapter_id = 0;
	std::vector<DATA_CHAPTER_INFO> chapter_infos;
	std::vector<int> series_reward_token; // ids of the series whose reward is already taken
};
using CampaignChapters = SCMD12500;

// Take the reward for defeating a barrier's boss for the first time.
struct CCMD12501 {
	static constexpr FromClient command{12501};
	int barrier_id = 0;
};
struct SCMD12501 {
	static constexpr FromServer command{12501};
	uint8_t ret = 0;
	int barrier_id = 0;
};
using BarrierBossRewardClaimed = SCMD12501;

// Take a chapter's reward for collecting stars.
struct CCMD12502 {
	static constexpr FromClient command{12502};
	int chapter_id = 0;
	uint8_t star = 0;
};
using ClaimChapterStarReward = CCMD12502;
struct SCMD12502 {
	static constexpr FromServer command{12502};
	uint8_t ret = 0;
	int chapter_id = 0;
	uint8_t star = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using ChapterStarRewardClaimed = SCMD12502;

// Report that the player has won a barrier.
struct CCMD12503 {
	static constexpr FromClient command{12503};
	int barrier_id = 0;
	uint8_t evaluation = 0; // a DungeonEvaluation
	std::vector<DATA_REWARD_ITEM> reward_items;
	int battle_used_time = 0; // seconds
};
using ReportBarrierWon = CCMD12503;
struct SCMD12503 {
	static constexpr FromServer command{12503};
	uint8_t ret = 0;
	int barrier_id = 0;
	uint8_t evaluation = 0;
};
using BarrierWon = SCMD12503;

// Start to sweep a barrier: the server plays it automatically.
struct CCMD12504 {
	static constexpr FromClient command{12504};
	int barrier_id = 0;
	int16_t num = 0;
	uint8_t auto_coin_draw = 0; // 1 to draw a reward card after each run, too
};
using StartBarrierSweep = CCMD12504;
struct SCMD12504 {
	static constexpr FromServer command{12504};
	uint8_t ret = 0;
};
using BarrierSweepStarted = SCMD12504;

// One run of a barrier's sweep is complete. Without rewards, the sweep has stopped early.
struct SCMD12505 {
	static constexpr FromServer command{12505};
	int16_t remain_num = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
	int remain_tools = 0;
};
using BarrierSweepProgress = SCMD12505;

// Cancel the sweep of a barrier.
struct CCMD12506 {
	static constexpr FromClient command{12506};
};
using StopBarrierSweep = CCMD12506;
struct SCMD12506 {
	static constexpr FromServer command{12506};
	uint8_t ret = 0;
};
using BarrierSweepStopped = SCMD12506;

// The number of entries left today to an elite barrier has changed.
struct SCMD12507 {
	static constexpr FromServer command{12507};
	int barrier_id = 0;
	int16_t remain_times = 0;
};
using EliteBarrierEntriesChanged = SCMD12507;

// Unused: this client neither sends nor handles this message.
struct CCMD12508 {
	static constexpr FromClient command{12508};
};
struct SCMD12508 {
	static constexpr FromServer command{12508};
	uint8_t gold = 0;
};

// Unused: this client neither sends nor handles this message.
struct CCMD12509 {
	static constexpr FromClient command{12509};
};
struct SCMD12509 {
	static constexpr FromServer command{12509};
	uint8_t ret = 0;
	uint8_t num = 0;
	uint8_t gold = 0;
};

// Unused: this client neither sends nor handles this message.
struct CCMD12510 {
	static constexpr FromClient command{12510};
};
struct SCMD12510 {
	static constexpr FromServer command{12510};
	uint8_t ret = 0;
	uint8_t num = 0;
};

// Draw one reward card after winning a barrier.
struct CCMD12511 {
	static constexpr FromClient command{12511};
	uint8_t is_free = 0; // 1: free, 0: for gold
	uint8_t position = 0;
};
using DrawBarrierCard = CCMD12511;
struct SCMD12511 {
	static constexpr FromServer command{12511};
	uint8_t ret = 0;
	uint8_t is_free = 0;
	uint8_t position = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using BarrierCardDrawn = SCMD12511;

struct DATA_BARRIER_CARD {
	uint8_t position = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Use all free draws of reward cards at once.
struct CCMD12512 {
	static constexpr FromClient command{12512};
};
using DrawFreeBarrierCards = CCMD12512;
struct SCMD12512 {
	static constexpr FromServer command{12512};
	std::vector<DATA_BARRIER_CARD> datas;
};
using FreeBarrierCardsDrawn = SCMD12512;

// Take the reward for completing a series of barriers.
struct CCMD12513 {
	static constexpr FromClient command{12513};
	int serie_id = 0;
};
using ClaimBarrierSeriesReward = CCMD12513;
struct SCMD12513 {
	static constexpr FromServer command{12513};
	uint8_t ret = 0;
	int serie_id = 0;
};
using BarrierSeriesRewardClaimed = SCMD12513;

// Buy more entries to an elite barrier.
struct CCMD12514 {
	static constexpr FromClient command{12514};
	int barrier_id = 0;
};
using BuyEliteBarrierEntries = CCMD12514;
struct SCMD12514 {
	static constexpr FromServer command{12514};
	uint8_t ret = 0;
	int barrier_id = 0;
	uint8_t buy_times_cost = 0;
};
using EliteBarrierEntriesBought = SCMD12514;

// A new barrier is open.
struct SCMD12515 {
	static constexpr FromServer command{12515};
	int barrier_id = 0;
};
using BarrierUnlocked = SCMD12515;

// Report the rewards earned in a quick-time event.
struct CCMD12516 {
	static constexpr FromClient command{12516};
	int mon_id = 0;
	int coin = 0;
	int experience = 0;
	int coin_num = 0;
	int experience_num = 0;
};
using ReportQuickTimeRewards = CCMD12516;
struct SCMD12516 {
	static constexpr FromServer command{12516};
	uint8_t ret = 0;
};
using QuickTimeRewardsAccepted = SCMD12516;

// Request the rewards of a barrier after winning its last dungeon.
struct CCMD12518 {
	static constexpr FromClient command{12518};
	int barrier_id = 0;
	std::vector<DATA_REWARD_ITEM> extra_reward_items;
};
using RequestBarrierRewards = CCMD12518;
struct SCMD12518 {
	static constexpr FromServer command{12518};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
	std::vector<DATA_REWARD_ITEM> extra_reward_items;
};
using BarrierRewards = SCMD12518;

struct DATA_GUARD_ITEM {
	int16_t level = 0; // number of this guard level, and also the hero level that opens it
	uint8_t max_fight_times = 0;
	uint8_t remain_fight_times = 0;
	uint8_t passed_max_wave = 0;
	uint8_t max_wave = 0;
	int16_t buy_cost = 0;
	int remain_cd = 0; // seconds
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Request the levels of the guarded lamp, a mode in which the player protects a lamp from monsters.
struct CCMD12521 {
	static constexpr FromClient command{12521};
};
using RequestGuardedLampLevels = CCMD12521;
struct SCMD12521 {
	static constexpr FromServer command{12521};
	std::vector<DATA_GUARD_ITEM> guard_items;
};
using GuardedLampLevels = SCMD12521;

// Start a level of the guarded lamp.
struct CCMD12522 {
	static constexpr FromClient command{12522};
	int16_t level = 0;
};
using EnterGuardedLampLevel = CCMD12522;
struct SCMD12522 {
	static constexpr FromServer command{12522};
	uint8_t ret = 0;
};
using GuardedLampLevelEntered = SCMD12522;

// Report that a wave of the guarded lamp is defeated.
struct CCMD12523 {
	static constexpr FromClient command{12523};
	uint8_t wave = 0;
};
using ReportGuardedLampWave = CCMD12523;
struct SCMD12523 {
	static constexpr FromServer command{12523};
	uint8_t ret = 0;
	uint8_t wave = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
	std::vector<DATA_REWARD_ITEM> acc_reward_items;
};
using GuardedLampWaveWon = SCMD12523;

// Sweep a level of the guarded lamp.
struct CCMD12524 {
	static constexpr FromClient command{12524};
	int16_t level = 0;
};
using SweepGuardedLampLevel = CCMD12524;
struct SCMD12524 {
	static constexpr FromServer command{12524};
	uint8_t ret = 0;
	int16_t level = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
	int remain_cd = 0; // seconds
};
using GuardedLampLevelSwept = SCMD12524;

// Buy one more fight in a level of the guarded lamp.
struct CCMD12525 {
	static constexpr FromClient command{12525};
	int16_t level = 0;
};
using BuyGuardedLampFight = CCMD12525;
struct SCMD12525 {
	static constexpr FromServer command{12525};
	uint8_t ret = 0;
	int16_t level = 0;
	int16_t buy_cost = 0;
};
using GuardedLampFightBought = SCMD12525;

// Clear the cooldown of a level of the guarded lamp.
struct CCMD12526 {
	static constexpr FromClient command{12526};
	int16_t level = 0;
};
using ClearGuardedLampCooldown = CCMD12526;
struct SCMD12526 {
	static constexpr FromServer command{12526};
	uint8_t ret = 0;
	int16_t level = 0;
};
using GuardedLampCooldownCleared = SCMD12526;

// Request the state of the runner game: its tokens, prices and cooldown.
struct CCMD12529 {
	static constexpr FromClient command{12529};
};
using RequestRunnerState = CCMD12529;
struct SCMD12529 {
	static constexpr FromServer command{12529};
	int16_t token = 0;
	uint8_t buy_remain_times = 0;
	int16_t buy_token_cost = 0;
	std::vector<int16_t> reborn_gold_list; // price in gold of the first revival, the second and so on
	int remain_cd = 0; // seconds
};
using RunnerState = SCMD12529;

// Start a course of the runner game.
struct CCMD12530 {
	static constexpr FromClient command{12530};
	uint8_t level = 0;
};
using EnterRunnerCourse = CCMD12530;
struct SCMD12530 {
	static constexpr FromServer command{12530};
	uint8_t ret = 0;
	int cipher_key = 0; // key that the client sends back with the result
	int max_score = 0;
};
using RunnerCourseEntered = SCMD12530;

// Revive on a course of the runner game.
struct CCMD12531 {
	static constexpr FromClient command{12531};
	int cipher_key = 0;
};
using ReviveRunner = CCMD12531;
struct SCMD12531 {
	static constexpr FromServer command{12531};
	uint8_t ret = 0;
};
using RunnerRevived = SCMD12531;

// Report the result of a runner course.
struct CCMD12533 {
	static constexpr FromClient command{12533};
	int score = 0;
	int distance = 0;
	int cipher_key = 0;
};
using ReportRunnerResult = CCMD12533;
struct SCMD12533 {
	static constexpr FromServer command{12533};
	uint8_t ret = 0;
};
using RunnerResultAccepted = SCMD12533;

// Buy a token, which pays for one more run in the runner game.
struct CCMD12534 {
	static constexpr FromClient command{12534};
};
using BuyRunnerToken = CCMD12534;
struct SCMD12534 {
	static constexpr FromServer command{12534};
	uint8_t ret = 0;
	int16_t token = 0;
	int16_t buy_token_cost = 0;
	int remain_cd = 0; // seconds
};
using RunnerTokenBought = SCMD12534;

// Clear the cooldown of the runner game.
struct CCMD12535 {
	static constexpr FromClient command{12535};
};
using ClearRunnerCooldown = CCMD12535;
struct SCMD12535 {
	static constexpr FromServer command{12535};
	uint8_t ret = 0;
};
using RunnerCooldownCleared = SCMD12535;

struct DATA_TOWER_RANK {
	int rank = 0;
	ObjId player_id;
	std::string player_name;
	uint8_t player_career = 0;
	int player_lv = 0;
	int max_barrier = 0;
};

// Request the state of the tower.
struct CCMD12541 {
	static constexpr FromClient command{12541};
};
using RequestTowerState = CCMD12541;
struct SCMD12541 {
	static constexpr FromServer command{12541};
	int16_t cur_barrier = 0;
	int16_t max_barrier = 0;
	int16_t remain_reset_times = 0;
	int64_t my_power = 0;
	uint8_t sweep_status = 0; // 1 while a sweep is running
	int16_t sweep_remain_time = 0; // seconds left on the current floor
	uint8_t has_reward = 0; // 1 if rewards of a sweep can be taken
	std::vector<DATA_REWARD_ITEM> total_rewards;
	std::vector<DATA_TOWER_RANK> rank;
	int my_rank = 0;
};
using TowerState = SCMD12541;

// Reset the tower to its first floor.
struct CCMD12542 {
	static constexpr FromClient command{12542};
};
using ResetTower = CCMD12542;
struct SCMD12542 {
	static constexpr FromServer command{12542};
	uint8_t ret = 0;
};
using TowerReset = SCMD12542;

// Enter a tower floor.
struct CCMD12543 {
	static constexpr FromClient command{12543};
	int16_t barrier_id = 0;
};
using EnterTowerFloor = CCMD12543;
struct SCMD12543 {
	static constexpr FromServer command{12543};
	uint8_t ret = 0;
};
using TowerFloorEntered = SCMD12543;

// Report that the player has won a floor of the tower.
struct CCMD12544 {
	static constexpr FromClient command{12544};
};
using ReportTowerFloorWon = CCMD12544;
struct SCMD12544 {
	static constexpr FromServer command{12544};
	uint8_t ret = 0;
};
using TowerFloorWon = SCMD12544;

// Unused: this client neither sends nor handles this message.
struct CCMD12545 {
	static constexpr FromClient command{12545};
};
struct SCMD12545 {
	static constexpr FromServer command{12545};
	uint8_t ret = 0;
};

// Start to sweep the tower, which takes some time for each floor.
struct CCMD12546 {
	static constexpr FromClient command{12546};
};
using StartTowerSweep = CCMD12546;
struct SCMD12546 {
	static constexpr FromServer command{12546};
	uint8_t ret = 0;
};
using TowerSweepStarted = SCMD12546;

// Take the rewards of a tower sweep.
struct CCMD12547 {
	static constexpr FromClient command{12547};
};
using ClaimTowerSweepRewards = CCMD12547;
struct SCMD12547 {
	static constexpr FromServer command{12547};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using TowerSweepRewardsClaimed = SCMD12547;

// The tower sweep has ended.
struct SCMD12548 {
	static constexpr FromServer command{12548};
	uint8_t ret = 0; // 1 if the sweep has ended; not an error code as in other messages
	int16_t cur_barrier = 0;
};
using TowerSweepEnded = SCMD12548;

// Stop the tower sweep.
struct CCMD12549 {
	static constexpr FromClient command{12549};
};
using StopTowerSweep = CCMD12549;
struct SCMD12549 {
	static constexpr FromServer command{12549};
	uint8_t ret = 0;
	int16_t cur_barrier = 0;
};
using TowerSweepStopped = SCMD12549;

// Unused: this client ignores this message.
struct SCMD12550 {
	static constexpr FromServer command{12550};
};

// The percentage of players who have reached fewer floors of the tower.
struct SCMD12551 {
	static constexpr FromServer command{12551};
	int16_t beyond = 0;
};
using TowerPercentSurpassed = SCMD12551;

// Finish the tower sweep at once.
struct CCMD12552 {
	static constexpr FromClient command{12552};
};
using SweepTowerAtOnce = CCMD12552;
struct SCMD12552 {
	static constexpr FromServer command{12552};
	uint8_t ret = 0;
	int16_t cur_barrier = 0;
};
using TowerSweptAtOnce = SCMD12552;

// Request the number of sweep items left.
struct CCMD12554 {
	static constexpr FromClient command{12554};
};
using RequestSweepTokenCount = CCMD12554;
struct SCMD12554 {
	static constexpr FromServer command{12554};
	int tools_num = 0;
};
using SweepTokenCount = SCMD12554;

// Report that the player has lost a barrier.
struct CCMD12560 {
	static constexpr FromClient command{12560};
	int barrier_id = 0;
};
using ReportBarrierLost = CCMD12560;

// The trials. TIAN_LU: beat the boss in time, QI_LING: keep a figure alive, PI_XIE: finish the run, WU_SHEN: survive
// until the time is up.
namespace TrialType {
enum Value : uint8_t { TIAN_LU = 1, QI_LING, PI_XIE, WU_SHEN };
}

struct DATA_TRIAL_BARRIER_INFO {
	TrialType::Value type{};
	uint8_t state = 0; // 1 if open
	int cd = 0; // seconds
	uint8_t enter_times = 0; // entries left today
	uint8_t total_enter_times = 0;
};

// Request the state of the trials.
struct CCMD12570 {
	static constexpr FromClient command{12570};
};
using RequestTrials = CCMD12570;
struct SCMD12570 {
	static constexpr FromServer command{12570};
	std::vector<DATA_TRIAL_BARRIER_INFO> trial_barriers;
};
using TrialList = SCMD12570;

// Enter a dungeon of a trial.
struct CCMD12571 {
	static constexpr FromClient command{12571};
	int id = 0;
};
using EnterTrialDungeon = CCMD12571;
struct SCMD12571 {
	static constexpr FromServer command{12571};
	uint8_t ret = 0;
	int dungeon_id = 0;
	int cipher_key = 0; // key that the client sends back with the result
	std::vector<DATA_REWARD_ITEM> rewards;
};
using TrialDungeonEntered = SCMD12571;

// Report the result of a trial.
struct CCMD12572 {
	static constexpr FromClient command{12572};
	uint8_t result = 0; // 1: won, 0: lost
	int cipher_key = 0;
};
using ReportTrialResult = CCMD12572;
struct SCMD12572 {
	static constexpr FromServer command{12572};
	uint8_t ret = 0;
	uint8_t result = 0; // 1: won, 0: lost
	TrialType::Value type{};
	int cd = 0; // seconds
};
using TrialResultAccepted = SCMD12572;

// Clear a trial's cooldown.
struct CCMD12573 {
	static constexpr FromClient command{12573};
	TrialType::Value type{};
};
using ClearTrialCooldown = CCMD12573;
struct SCMD12573 {
	static constexpr FromServer command{12573};
	uint8_t ret = 0;
	TrialType::Value type{};
};
using TrialCooldownCleared = SCMD12573;

// Request the price of sweeping a trial.
struct CCMD12574 {
	static constexpr FromClient command{12574};
	TrialType::Value type{};
};
using RequestTrialSweepPrice = CCMD12574;
struct SCMD12574 {
	static constexpr FromServer command{12574};
	int target_dungeon_id = 0;
	uint8_t times = 0;
	int cost = 0;
};
using TrialSweepPrice = SCMD12574;

// Sweep a trial.
struct CCMD12575 {
	static constexpr FromClient command{12575};
	TrialType::Value type{};
};
using SweepTrial = CCMD12575;
struct SCMD12575 {
	static constexpr FromServer command{12575};
	uint8_t ret = 0;
	TrialType::Value type{};
	std::vector<DATA_REWARD_ITEM> rewards;
};
using TrialSwept = SCMD12575;

struct DATA_EXPEDITION_HP_INFO {
	int id = 0; // row in the table of generals, or in the table of monsters for a defender
	int64_t hp = 0;
	int cd = 0; // cooldown of a general's special skill, in seconds
};

// The state of a barrier's reward box in the expedition. REWARD_STATE_REWARD_TOKEN means that the reward was taken.
namespace ExpeditionReward {
enum Value : uint8_t { REWARD_STATE_NO_REWARD, REWARD_STATE_REWARD_AVAILABLE, REWARD_STATE_REWARD_TOKEN };
}

struct DATA_EXPEDITION_BARRIER_INFO {
	int barrier_id = 0;
	std::vector<DATA_EXPEDITION_HP_INFO> defender_hp_info;
	ExpeditionReward::Value reward_state{};
	std::vector<DATA_REWARD_ITEM> rand_rewards;
	uint8_t first_pass_reward_taken = 0;
};

// Request the state of the expedition.
struct CCMD12580 {
	static constexpr FromClient command{12580};
};
using RequestExpeditionProgress = CCMD12580;
struct SCMD12580 {
	static constexpr FromServer command{12580};
	uint8_t reset_times = 0; // resets left
	std::vector<DATA_EXPEDITION_HP_INFO> general_hp_info;
	std::vector<DATA_EXPEDITION_BARRIER_INFO> barrier_info;
	std::vector<int> default_attackers;
	int max_sweep_barrier = 0;
};
using ExpeditionProgress = SCMD12580;

// Reset the expedition.
struct CCMD12581 {
	static constexpr FromClient command{12581};
};
using ResetExpedition = CCMD12581;
struct SCMD12581 {
	static constexpr FromServer command{12581};
	uint8_t ret = 0;
	int max_sweep_barrier = 0;
};
using ExpeditionReset = SCMD12581;

struct DATA_EXPEDITION_BATTLE_INFO {
	int id = 0; // row in the table of generals, or in the table of monsters for a defender
	int cd = 0; // cooldown of a general's special skill, in seconds
	DATA_BATTLE_ATTR ba;
};

// Challenge an expedition barrier.
struct CCMD12582 {
	static constexpr FromClient command{12582};
	int barrier_id = 0;
	std::vector<int> general_list;
};
using ChallengeExpeditionBarrier = CCMD12582;
struct SCMD12582 {
	static constexpr FromServer command{12582};
	uint8_t ret = 0;
	std::vector<DATA_EXPEDITION_BATTLE_INFO> general_battle_info;
	std::vector<DATA_EXPEDITION_BATTLE_INFO> defender_battle_info;
	std::vector<DATA_REWARD_ITEM> rand_rewards;
};
using ExpeditionBarrierChallenged = SCMD12582;

// Report the hit points of all fighters after an expedition fight.
struct CCMD12583 {
	static constexpr FromClient command{12583};
	std::vector<DATA_EXPEDITION_HP_INFO> general_hp_info;
	std::vector<DATA_EXPEDITION_HP_INFO> defender_hp_info;
};
using ReportExpeditionFight = CCMD12583;

// Take the reward box of an expedition barrier.
struct CCMD12584 {
	static constexpr FromClient command{12584};
	int barrier_id = 0;
};
using ClaimExpeditionBox = CCMD12584;
struct SCMD12584 {
	static constexpr FromServer command{12584};
	uint8_t ret = 0;
	int barrier_id = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using ExpeditionBoxClaimed = SCMD12584;

// Sweep the expedition.
struct CCMD12585 {
	static constexpr FromClient command{12585};
};
using SweepExpedition = CCMD12585;
struct SCMD12585 {
	static constexpr FromServer command{12585};
	uint8_t ret = 0;
};
using ExpeditionSwept = SCMD12585;

// Request all players and monsters in the scene of a battle host, which simulates battles for the game server.
struct CCMD12600 {
	static constexpr FromClient command{12600};
	int16_t line = 0; // line (channel) of the game server, 0 for all lines
};
using RequestBattleSnapshot = CCMD12600;
struct SCMD12600 {
	static constexpr FromServer command{12600};
	uint8_t ret = 0;
	std::vector<DATA_SCENE_USER> roles;
	std::vector<DATA_SCENE_MON> mons;
};
using BattleSnapshot = SCMD12600;

// Tell the battle host to create its scene.
struct CCMD12601 {
	static constexpr FromClient command{12601};
	ObjId scene_id;
};
using CreateBattleScene = CCMD12601;
struct SCMD12601 {
	static constexpr FromServer command{12601};
	uint8_t ret = 0;
};

// Tell the battle host that a player joins its scene.
struct CCMD12602 {
	static constexpr FromClient command{12602};
	DATA_SCENE_USER player;
	int16_t line = 0;
};
using AddPlayerToScene = CCMD12602;
struct SCMD12602 {
	static constexpr FromServer command{12602};
	uint8_t ret = 0;
};

// The battle host reports that the players have won the dungeon.
struct SCMD12603 {
	static constexpr FromServer command{12603};
};
using HostedDungeonWon = SCMD12603;

// The battle host reports that all monsters of the area are defeated.
struct SCMD12604 {
	static constexpr FromServer command{12604};
};
using HostedAreaCleared = SCMD12604;

// Let the battle host's AI control a player, with these skills.
struct CCMD12605 {
	static constexpr FromClient command{12605};
	ObjId player_id;
	std::vector<DATA_SKILL_INFO> skill_infos;
};
using HandPlayerToAI = CCMD12605;

// Pause or resume the battle host.
struct CCMD12606 {
	static constexpr FromClient command{12606};
	uint8_t flag = 0; // 1: pause, otherwise: resume
};
using SetBattlePaused = CCMD12606;

// Tell the battle host to switch the monsters' AI on or off.
struct CCMD12607 {
	static constexpr FromClient command{12607};
	uint8_t flag = 0; // 1: on, otherwise: off
};
using SetMonstersActive = CCMD12607;
