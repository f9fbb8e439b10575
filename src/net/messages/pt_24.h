#pragma once
#include "net/Message.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_12.h"

struct CCMD24000 {
	static constexpr FromClient command{24000};
	uint8_t sys_type = 0;
};

struct DATA_TEAM_INFO_BRIEF {
	int id = 0;
	std::string leader_name;
	int16_t leader_lv = 0;
	uint8_t leader_career = 0;
	uint8_t leader_gender = 0;
	uint8_t state = 0;
	uint8_t max_num = 0;
	uint8_t num = 0;
	int barrier_id = 0;
};

struct CCMD24001 {
	static constexpr FromClient command{24001};
	uint8_t sys_type = 0;
};
struct SCMD24001 {
	static constexpr FromServer command{24001};
	uint8_t sys_type = 0;
	std::vector<DATA_TEAM_INFO_BRIEF> team_infos;
};

struct SCMD24002 {
	static constexpr FromServer command{24002};
	uint8_t sys_type = 0;
	uint8_t flag = 0;
	DATA_TEAM_INFO_BRIEF team_info;
};

struct DATA_TEAM_MEMBER {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t lv = 0;
	int wing_id = 0;
	int title_id = 0;
	int jade_stone_suite_id = 0;
	int shining_weapon = 0;
	int power = 0;
	uint8_t ready = 0;
	DATA_BATTLE_ATTR battle_attr;
	std::vector<DATA_SKILL_INFO> skill_infos;
};

struct SCMD24003 {
	static constexpr FromServer command{24003};
	uint8_t sys_type = 0;
	uint8_t flag = 0;
	std::optional<int> barrier_id;
	std::optional<DATA_TEAM_MEMBER> member;
	std::optional<ObjId> member_id;
	std::optional<uint8_t> ready_state;
	std::optional<ObjId> new_leader_id;
};

struct DATA_TEAM_INFO_DETAIL {
	int id = 0;
	ObjId leader_id;
	uint8_t state = 0;
	std::vector<DATA_TEAM_MEMBER> team_members;
	int barrier_id = 0;
};

struct CCMD24004 {
	static constexpr FromClient command{24004};
	uint8_t sys_type = 0;
	int barrier_id = 0;
	uint8_t need_gold = 0;
	std::optional<uint8_t> reward_multi;
};
struct SCMD24004 {
	static constexpr FromServer command{24004};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};

struct CCMD24005 {
	static constexpr FromClient command{24005};
	uint8_t sys_type = 0;
	int barrier_id = 0;
};
struct SCMD24005 {
	static constexpr FromServer command{24005};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
};

struct CCMD24006 {
	static constexpr FromClient command{24006};
	uint8_t sys_type = 0;
	int team_id = 0;
};
struct SCMD24006 {
	static constexpr FromServer command{24006};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};

struct CCMD24007 {
	static constexpr FromClient command{24007};
	uint8_t sys_type = 0;
	int barrier_id = 0;
};
struct SCMD24007 {
	static constexpr FromServer command{24007};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};

struct CCMD24008 {
	static constexpr FromClient command{24008};
	uint8_t sys_type = 0;
};
struct SCMD24008 {
	static constexpr FromServer command{24008};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
};

struct CCMD24009 {
	static constexpr FromClient command{24009};
	uint8_t sys_type = 0;
};
struct SCMD24009 {
	static constexpr FromServer command{24009};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
};

struct CCMD24010 {
	static constexpr FromClient command{24010};
	uint8_t sys_type = 0;
	uint8_t state = 0;
};
struct SCMD24010 {
	static constexpr FromServer command{24010};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
	uint8_t ready_state = 0;
};

struct CCMD24011 {
	static constexpr FromClient command{24011};
	uint8_t sys_type = 0;
	ObjId player_id;
};
struct SCMD24011 {
	static constexpr FromServer command{24011};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
};

struct SCMD24012 {
	static constexpr FromServer command{24012};
	uint8_t sys_type = 0;
	int team_id = 0;
	uint8_t reason = 0;
	std::string leader_name;
};

struct CCMD24015 {
	static constexpr FromClient command{24015};
	uint8_t sys_type = 0;
};
struct SCMD24015 {
	static constexpr FromServer command{24015};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
};

struct SCMD24016 {
	static constexpr FromServer command{24016};
	std::string player_name;
};

struct CCMD24017 {
	static constexpr FromClient command{24017};
	uint8_t sys_type = 0;
	std::vector<int> barrier_id_list;
};
struct SCMD24017 {
	static constexpr FromServer command{24017};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
};

struct CCMD24018 {
	static constexpr FromClient command{24018};
	uint8_t sys_type = 0;
};
struct SCMD24018 {
	static constexpr FromServer command{24018};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
};

struct SCMD24019 {
	static constexpr FromServer command{24019};
	uint8_t sys_type = 0;
	DATA_TEAM_INFO_DETAIL team_info;
};

struct DATA_TEAM_RANK_ITEM {
	uint8_t rank = 0;
	std::string player_name;
	int hurt = 0;
	int hurt_rate = 0;
};

struct SCMD24020 {
	static constexpr FromServer command{24020};
	int16_t rank = 0;
	int hurt = 0;
	int hurt_rate = 0;
	std::vector<DATA_TEAM_RANK_ITEM> rank_list;
};

struct CCMD24021 {
	static constexpr FromClient command{24021};
	uint8_t sys_type = 0;
	int barrier_id = 0;
};
struct SCMD24021 {
	static constexpr FromServer command{24021};
	uint8_t sys_type = 0;
	std::vector<DATA_FRIEND_INFO> friends;
	std::vector<DATA_FRIEND_INFO> guild_members;
};

struct CCMD24022 {
	static constexpr FromClient command{24022};
	uint8_t sys_type = 0;
	uint8_t invite_type = 0;
	int barrier_id = 0;
	std::vector<ObjId> player_id_list;
};
struct SCMD24022 {
	static constexpr FromServer command{24022};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
	uint8_t invite_type = 0;
};

struct SCMD24023 {
	static constexpr FromServer command{24023};
	uint8_t sys_type = 0;
	uint8_t invite_type = 0;
	ObjId inviter_id;
	std::string inviter_name;
	int team_id = 0;
	int barrier_id = 0;
	int16_t gold = 0;
};

struct CCMD24024 {
	static constexpr FromClient command{24024};
	uint8_t sys_type = 0;
	int team_id = 0;
};
struct SCMD24024 {
	static constexpr FromServer command{24024};
	uint8_t sys_type = 0;
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};

struct SCMD24025 {
	static constexpr FromServer command{24025};
	uint8_t sys_type = 0;
	DATA_TEAM_INFO_DETAIL team_info;
};

struct CCMD24026 {
	static constexpr FromClient command{24026};
	uint8_t sys_type = 0;
	int team_id = 0;
};
struct SCMD24026 {
	static constexpr FromServer command{24026};
	uint8_t sys_type = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};

struct SCMD24100 {
	static constexpr FromServer command{24100};
	int barrier_id = 0;
};

struct CCMD24101 {
	static constexpr FromClient command{24101};
	int barrier_id = 0;
	int16_t num = 0;
};
struct SCMD24101 {
	static constexpr FromServer command{24101};
	uint8_t ret = 0;
};

struct SCMD24102 {
	static constexpr FromServer command{24102};
	int barrier_id = 0;
	int16_t sweep_remain_num = 0;
	int16_t remain_times = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

struct CCMD24103 {
	static constexpr FromClient command{24103};
};
struct SCMD24103 {
	static constexpr FromServer command{24103};
	uint8_t ret = 0;
};

struct SCMD24104 {
	static constexpr FromServer command{24104};
	int barrier_id = 0;
	std::vector<DATA_FRIEND_INFO> friend_infos;
};

struct SCMD24105 {
	static constexpr FromServer command{24105};
};

struct DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO {
	int barrier_id = 0;
	uint8_t remain_times = 0;
};

struct CCMD24106 {
	static constexpr FromClient command{24106};
};
struct SCMD24106 {
	static constexpr FromServer command{24106};
	std::vector<DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO> info_list;
};

struct CCMD24150 {
	static constexpr FromClient command{24150};
};
struct SCMD24150 {
	static constexpr FromServer command{24150};
	uint8_t position_lv = 0;
	int exp = 0;
	int exp_limit = 0;
	uint8_t remain_fight_times = 0;
	int next_reward_time = 0;
};

struct CCMD24151 {
	static constexpr FromClient command{24151};
};
struct SCMD24151 {
	static constexpr FromServer command{24151};
	uint8_t ret = 0;
};

struct CCMD24152 {
	static constexpr FromClient command{24152};
};
struct SCMD24152 {
	static constexpr FromServer command{24152};
	uint8_t ret = 0;
};

struct CCMD24153 {
	static constexpr FromClient command{24153};
};
struct SCMD24153 {
	static constexpr FromServer command{24153};
	uint8_t ret = 0;
};

struct CCMD24154 {
	static constexpr FromClient command{24154};
};
struct SCMD24154 {
	static constexpr FromServer command{24154};
	uint8_t ret = 0;
};

struct SCMD24155 {
	static constexpr FromServer command{24155};
	DATA_TEAM_INFO_DETAIL self_team_info;
	DATA_TEAM_INFO_DETAIL defender_team_info;
	uint8_t self_camp = 0;
	uint8_t defender_camp = 0;
};

struct CCMD24156 {
	static constexpr FromClient command{24156};
	DATA_TEAM_INFO_DETAIL red_team_info;
	DATA_TEAM_INFO_DETAIL blue_team_info;
};

struct SCMD24157 {
	static constexpr FromServer command{24157};
	int remain_time = 0;
};

struct CCMD24158 {
	static constexpr FromClient command{24158};
};
struct SCMD24158 {
	static constexpr FromServer command{24158};
	ObjId camp_red_current_obj;
	ObjId camp_blue_current_obj;
	std::vector<ObjId> camp_red_objs;
	std::vector<ObjId> camp_blue_objs;
};

struct SCMD24159 {
	static constexpr FromServer command{24159};
	ObjId player_id;
	int total_kill = 0;
	int total_assist = 0;
	int total_bekilled = 0;
};

struct DATA_TEAM_3V3_RESULT_ITEM {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t camp = 0;
	int total_hurt_player = 0;
	int total_hurt_obj = 0;
	int total_kill = 0;
	int total_assist = 0;
	int total_bekilled = 0;
};

struct SCMD24160 {
	static constexpr FromServer command{24160};
	uint8_t win_camp = 0;
	std::vector<DATA_TEAM_3V3_RESULT_ITEM> result_items;
};

struct SCMD24161 {
	static constexpr FromServer command{24161};
	uint8_t result = 0;
	uint8_t remain_times = 0;
	uint8_t total_times = 0;
	int exp = 0;
	int experience = 0;
	uint8_t gold = 0;
	std::vector<DATA_TEAM_3V3_RESULT_ITEM> result_items;
	std::vector<DATA_TEAM_3V3_RESULT_ITEM> defender_result_items;
	uint8_t is_golden_match = 0;
};

struct CCMD24162 {
	static constexpr FromClient command{24162};
};

struct DATA_TEAM_3V3_RANK_ITEM {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t position_lv = 0;
	int exp = 0;
	int total_fight_times = 0;
	int total_win_times = 0;
};

struct CCMD24163 {
	static constexpr FromClient command{24163};
};
struct SCMD24163 {
	static constexpr FromServer command{24163};
	std::vector<DATA_TEAM_3V3_RANK_ITEM> rank_items;
};

struct CCMD24164 {
	static constexpr FromClient command{24164};
};
struct SCMD24164 {
	static constexpr FromServer command{24164};
	uint8_t ret = 0;
};

struct SCMD24165 {
	static constexpr FromServer command{24165};
	uint8_t is_open = 0;
};

struct SCMD24200 {
	static constexpr FromServer command{24200};
	uint8_t game_state = 0;
};

struct SCMD24201 {
	static constexpr FromServer command{24201};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};

struct CCMD24202 {
	static constexpr FromClient command{24202};
};
struct SCMD24202 {
	static constexpr FromServer command{24202};
	int left_time = 0;
};

struct SCMD24203 {
	static constexpr FromServer command{24203};
	std::vector<int> used_skill_ids;
};
