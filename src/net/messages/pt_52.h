#pragma once
#include "net/Message.h"

struct DATA_WORLDBOSS_UI_DATA {
	uint8_t boss_lv = 0;
	int boss_id = 0;
	uint8_t hour = 0;
	uint8_t minute = 0;
	uint8_t is_open = 0;
	int16_t cd = 0; // seconds
};

// Request the levels in which the world boss appears, with their opening times.
struct CCMD52001 {
	static constexpr FromClient command{52001};
};
using RequestWorldBosses = CCMD52001;
struct SCMD52001 {
	static constexpr FromServer command{52001};
	std::vector<DATA_WORLDBOSS_UI_DATA> ui_data;
};
using WorldBosses = SCMD52001;

// Enter the fight against the world boss.
struct CCMD52002 {
	static constexpr FromClient command{52002};
	uint8_t boss_lv = 0;
};
using EnterWorldBossFight = CCMD52002;
struct SCMD52002 {
	static constexpr FromServer command{52002};
	uint8_t ret = 0;
	int boss_instance_id = 0;
	int64_t boss_hp = 0;
	int remain_start_time = 0;
	int remain_end_time = 0;
};
using WorldBossFightEntered = SCMD52002;

// Leave the fight against the world boss.
struct CCMD52003 {
	static constexpr FromClient command{52003};
};
using LeaveWorldBossFight = CCMD52003;

// Revive in the fight against the world boss.
struct CCMD52004 {
	static constexpr FromClient command{52004};
};
using ReviveAtWorldBoss = CCMD52004;
struct SCMD52004 {
	static constexpr FromServer command{52004};
	uint8_t ret = 0;
	int64_t hp = 0;
};
using RevivedAtWorldBoss = SCMD52004;

struct DATA_WORLDBOSS_RANK_BRIEF {
	int16_t rank = 0;
	std::string player_name;
	int hurt = 0;
	int hurt_rate = 0; // share of the total damage, in hundredths of a percent
};

// The ranking by damage during the fight against the world boss.
struct SCMD52005 {
	static constexpr FromServer command{52005};
	int16_t rank = 0;
	int hurt = 0;
	int hurt_rate = 0;
	std::vector<DATA_WORLDBOSS_RANK_BRIEF> rank_list;
	int64_t boss_hp = 0;
};
using WorldBossDamageRanking = SCMD52005;

struct DATA_WORLDBOSS_RANK_DETAIL {
	int16_t rank = 0;
	ObjId player_id;
	std::string player_name;
	int16_t player_lv = 0;
	uint8_t career = 0;
	int hurt = 0;
	int hurt_rate = 0; // share of the total damage, in hundredths of a percent
	int coin = 0;
	int goods_id = 0;
};

// Request the ranking of the players by their damage to a world boss.
struct CCMD52006 {
	static constexpr FromClient command{52006};
	int16_t boss_lv = 0;
};
using RequestWorldBossResult = CCMD52006;
struct SCMD52006 {
	static constexpr FromServer command{52006};
	std::vector<DATA_WORLDBOSS_RANK_DETAIL> rank_list;
	DATA_WORLDBOSS_RANK_DETAIL player_info;
	DATA_WORLDBOSS_RANK_DETAIL last_hit_info;
};
using WorldBossResult = SCMD52006;

// The server has revived the player in the fight against the world boss.
struct SCMD52007 {
	static constexpr FromServer command{52007};
	int64_t hp = 0;
};
using WorldBossRevivalGranted = SCMD52007;

// Whether the world boss can be fought.
struct SCMD52008 {
	static constexpr FromServer command{52008};
	uint8_t state = 0; // 1: the boss can be fought, 2: the fight is over
};
using WorldBossState = SCMD52008;
