#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

// Stop receiving changes of the list of team rooms.
struct CCMD24000 {
	static constexpr FromClient command{24000};
	uint8_t sys_type = 0; // a TeamSysType
};
using UnsubscribeFromTeamRooms = CCMD24000;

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

// Request the list of team rooms.
struct CCMD24001 {
	static constexpr FromClient command{24001};
	uint8_t sys_type = 0; // a TeamSysType
};
using RequestTeamRooms = CCMD24001;
struct SCMD24001 {
	static constexpr FromServer command{24001};
	uint8_t sys_type = 0; // a TeamSysType
	std::vector<DATA_TEAM_INFO_BRIEF> team_infos;
};
using TeamRoomList = SCMD24001;

// A team room was added to the list, has changed, or was removed.
struct SCMD24002 {
	static constexpr FromServer command{24002};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t flag = 0; // 1: added, 2: changed, otherwise: removed
	DATA_TEAM_INFO_BRIEF team_info;
};
using TeamRoomListChanged = SCMD24002;

struct DATA_TEAM_MEMBER {
	ObjId player_id; // 0 if the place is empty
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

// The player's team room has changed.
struct SCMD24003 {
	static constexpr FromServer command{24003};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t flag = 0; // 1: a member joined, 2: a member's ready state changed, 3: a member left, 4: the dungeon changed
	std::optional<int> barrier_id;
	std::optional<DATA_TEAM_MEMBER> member;
	std::optional<ObjId> member_id;
	std::optional<uint8_t> ready_state;
	std::optional<ObjId> new_leader_id;
};
using OwnTeamRoomChanged = SCMD24003;

struct DATA_TEAM_INFO_DETAIL {
	int id = 0;
	ObjId leader_id;
	uint8_t state = 0;
	std::vector<DATA_TEAM_MEMBER> team_members;
	int barrier_id = 0;
};

// Create a team room.
struct CCMD24004 {
	static constexpr FromClient command{24004};
	uint8_t sys_type = 0; // a TeamSysType
	int barrier_id = 0;
	uint8_t need_gold = 0; // 1 for a golden match of 3v3, which costs gold
	std::optional<uint8_t> reward_multi; // factor for the rewards of the abyss: 1 or 5
};
using CreateTeamRoom = CCMD24004;
struct SCMD24004 {
	static constexpr FromServer command{24004};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};
using TeamRoomCreated = SCMD24004;

// Choose another dungeon for the team room. This client neither sends nor handles this message.
struct CCMD24005 {
	static constexpr FromClient command{24005};
	uint8_t sys_type = 0; // a TeamSysType
	int barrier_id = 0;
};
struct SCMD24005 {
	static constexpr FromServer command{24005};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
};

// Join a team room.
struct CCMD24006 {
	static constexpr FromClient command{24006};
	uint8_t sys_type = 0; // a TeamSysType
	int team_id = 0;
};
using JoinTeamRoom = CCMD24006;
struct SCMD24006 {
	static constexpr FromServer command{24006};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};
using TeamRoomJoined = SCMD24006;

// Join a team room that the server chooses.
struct CCMD24007 {
	static constexpr FromClient command{24007};
	uint8_t sys_type = 0; // a TeamSysType
	int barrier_id = 0;
};
struct SCMD24007 {
	static constexpr FromServer command{24007};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};
using AssignedTeamRoomJoined = SCMD24007;

// Leave the team room.
struct CCMD24008 {
	static constexpr FromClient command{24008};
	uint8_t sys_type = 0; // a TeamSysType
};
using LeaveTeamRoom = CCMD24008;
struct SCMD24008 {
	static constexpr FromServer command{24008};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
};
using TeamRoomLeft = SCMD24008;

// Dissolve the team room. Only its leader can do this.
struct CCMD24009 {
	static constexpr FromClient command{24009};
	uint8_t sys_type = 0; // a TeamSysType
};
using DisbandTeamRoom = CCMD24009;
struct SCMD24009 {
	static constexpr FromServer command{24009};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
};
using TeamRoomDisbanded = SCMD24009;

// Tell the other members of the team room whether the player is ready.
struct CCMD24010 {
	static constexpr FromClient command{24010};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t state = 0;
};
using SetTeamReadyState = CCMD24010;
struct SCMD24010 {
	static constexpr FromServer command{24010};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
	uint8_t ready_state = 0;
};
using TeamReadyStateSet = SCMD24010;

// Remove a member from the team room. Only its leader can do this.
struct CCMD24011 {
	static constexpr FromClient command{24011};
	uint8_t sys_type = 0; // a TeamSysType
	ObjId player_id;
};
using KickTeamMember = CCMD24011;
struct SCMD24011 {
	static constexpr FromServer command{24011};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
};
using TeamMemberKicked = SCMD24011;

// The player was removed from the team room, or its leader has closed it.
struct SCMD24012 {
	static constexpr FromServer command{24012};
	uint8_t sys_type = 0; // a TeamSysType
	int team_id = 0;
	uint8_t reason = 0;
	std::string leader_name;
};
using RemovedFromTeamRoom = SCMD24012;

// Start the fight of the team. Only its leader can do this.
struct CCMD24015 {
	static constexpr FromClient command{24015};
	uint8_t sys_type = 0; // a TeamSysType
};
using StartTeamFight = CCMD24015;
struct SCMD24015 {
	static constexpr FromServer command{24015};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
};
using TeamFightStarted = SCMD24015;

// A teammate has left the fight in the team dungeon.
struct SCMD24016 {
	static constexpr FromServer command{24016};
	std::string player_name;
};
using TeammateLeftDungeon = SCMD24016;

// Start to search for teammates for a team dungeon.
struct CCMD24017 {
	static constexpr FromClient command{24017};
	uint8_t sys_type = 0; // a TeamSysType
	std::vector<int> barrier_id_list;
};
using StartTeamDungeonMatching = CCMD24017;
struct SCMD24017 {
	static constexpr FromServer command{24017};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
};
using TeamDungeonMatchingStarted = SCMD24017;

// Stop searching for teammates for a team dungeon.
struct CCMD24018 {
	static constexpr FromClient command{24018};
	uint8_t sys_type = 0; // a TeamSysType
};
using StopTeamDungeonMatching = CCMD24018;
struct SCMD24018 {
	static constexpr FromServer command{24018};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
};
using TeamDungeonMatchingStopped = SCMD24018;

// The server has found teammates for a team dungeon and put the player into their room.
struct SCMD24019 {
	static constexpr FromServer command{24019};
	uint8_t sys_type = 0; // a TeamSysType
	DATA_TEAM_INFO_DETAIL team_info;
};
using TeamDungeonMatched = SCMD24019;

struct DATA_TEAM_RANK_ITEM {
	uint8_t rank = 0;
	std::string player_name;
	int hurt = 0;
	int hurt_rate = 0; // share of the total damage, in hundredths of a percent
};

// The ranking by damage during the fight in a team dungeon.
struct SCMD24020 {
	static constexpr FromServer command{24020};
	int16_t rank = 0;
	int hurt = 0;
	int hurt_rate = 0;
	std::vector<DATA_TEAM_RANK_ITEM> rank_list;
};
using TeamDungeonDamageRanking = SCMD24020;

// Request the players who can be invited to the team room.
struct CCMD24021 {
	static constexpr FromClient command{24021};
	uint8_t sys_type = 0; // a TeamSysType
	int barrier_id = 0;
};
using RequestInvitableTeammates = CCMD24021;
struct SCMD24021 {
	static constexpr FromServer command{24021};
	uint8_t sys_type = 0; // a TeamSysType
	std::vector<DATA_FRIEND_INFO> friends;
	std::vector<DATA_FRIEND_INFO> guild_members;
};
using InvitableTeammates = SCMD24021;

// Invite certain players to the team room, or all players.
struct CCMD24022 {
	static constexpr FromClient command{24022};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t invite_type = 0; // an InviteType
	int barrier_id = 0;
	std::vector<ObjId> player_id_list;
};
using InviteTeammates = CCMD24022;
struct SCMD24022 {
	static constexpr FromServer command{24022};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
	uint8_t invite_type = 0;
};
using TeammatesInvited = SCMD24022;

// Another player invites the player to a team room.
struct SCMD24023 {
	static constexpr FromServer command{24023};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t invite_type = 0;
	ObjId inviter_id;
	std::string inviter_name;
	int team_id = 0;
	int barrier_id = 0;
	int16_t gold = 0; // price of a golden match, 0 for a normal match
};
using TeamInvitation = SCMD24023;

// Accept an invitation to a team room.
struct CCMD24024 {
	static constexpr FromClient command{24024};
	uint8_t sys_type = 0; // a TeamSysType
	int team_id = 0;
};
using AcceptTeamInvitation = CCMD24024;
struct SCMD24024 {
	static constexpr FromServer command{24024};
	uint8_t sys_type = 0; // a TeamSysType
	uint8_t ret = 0;
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};
using TeamInvitationAccepted = SCMD24024;

// The current state of the player's room for a team dungeon.
struct SCMD24025 {
	static constexpr FromServer command{24025};
	uint8_t sys_type = 0; // a TeamSysType
	DATA_TEAM_INFO_DETAIL team_info;
};
using TeamDungeonRoomState = SCMD24025;

// Request the current state of the player's room for the abyss.
struct CCMD24026 {
	static constexpr FromClient command{24026};
	uint8_t sys_type = 0; // a TeamSysType
	int team_id = 0;
};
struct SCMD24026 {
	static constexpr FromServer command{24026};
	uint8_t sys_type = 0; // a TeamSysType
	std::optional<DATA_TEAM_INFO_DETAIL> team_info;
};
using AbyssRoomState = SCMD24026;

// The player's team has won a team dungeon.
struct SCMD24100 {
	static constexpr FromServer command{24100};
	int barrier_id = 0;
};
using TeamDungeonWon = SCMD24100;

// Start to sweep a team dungeon.
struct CCMD24101 {
	static constexpr FromClient command{24101};
	int barrier_id = 0;
	int16_t num = 0;
};
using StartTeamDungeonSweep = CCMD24101;
struct SCMD24101 {
	static constexpr FromServer command{24101};
	uint8_t ret = 0;
};
using TeamDungeonSweepStarted = SCMD24101;

// One run of a team dungeon's sweep is complete.
struct SCMD24102 {
	static constexpr FromServer command{24102};
	int barrier_id = 0;
	int16_t sweep_remain_num = 0;
	int16_t remain_times = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using TeamDungeonRunSwept = SCMD24102;

// Stop the sweep of a team dungeon.
struct CCMD24103 {
	static constexpr FromClient command{24103};
};
using StopTeamDungeonSweep = CCMD24103;
struct SCMD24103 {
	static constexpr FromServer command{24103};
	uint8_t ret = 0;
};
using TeamDungeonSweepStopped = SCMD24103;

// Teammates of the last team dungeon who are not friends of the player yet.
struct SCMD24104 {
	static constexpr FromServer command{24104};
	int barrier_id = 0;
	std::vector<DATA_FRIEND_INFO> friend_infos;
};
using TeammatesToBefriend = SCMD24104;

// The player's team has lost a team dungeon.
struct SCMD24105 {
	static constexpr FromServer command{24105};
};
using TeamDungeonLost = SCMD24105;

struct DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO {
	int barrier_id = 0;
	uint8_t remain_times = 0;
};

// Request how often the player can still enter each team dungeon.
struct CCMD24106 {
	static constexpr FromClient command{24106};
};
using RequestTeamDungeonEntries = CCMD24106;
struct SCMD24106 {
	static constexpr FromServer command{24106};
	std::vector<DATA_TEAM_DUNGEON_REMAIN_TIMES_INFO> info_list;
};
using TeamDungeonEntries = SCMD24106;

// Request the player's state in the 3v3 battles.
struct CCMD24150 {
	static constexpr FromClient command{24150};
};
using RequestFlagBattleState = CCMD24150;
struct SCMD24150 {
	static constexpr FromServer command{24150};
	uint8_t position_lv = 0;
	int exp = 0;
	int exp_limit = 0;
	uint8_t remain_fight_times = 0;
	int next_reward_time = 0;
};
using FlagBattleState = SCMD24150;

// Start to search for a 3v3 battle that the player enters without a team.
struct CCMD24151 {
	static constexpr FromClient command{24151};
};
using StartSoloFlagMatching = CCMD24151;
struct SCMD24151 {
	static constexpr FromServer command{24151};
	uint8_t ret = 0;
};
using SoloFlagMatchingStarted = SCMD24151;

// Stop searching for a 3v3 battle that the player enters without a team.
struct CCMD24152 {
	static constexpr FromClient command{24152};
};
using StopSoloFlagMatching = CCMD24152;
struct SCMD24152 {
	static constexpr FromServer command{24152};
	uint8_t ret = 0;
};
using SoloFlagMatchingStopped = SCMD24152;

// Start to search for a 3v3 battle with the player's team.
struct CCMD24153 {
	static constexpr FromClient command{24153};
};
using StartTeamFlagMatching = CCMD24153;
struct SCMD24153 {
	static constexpr FromServer command{24153};
	uint8_t ret = 0;
};
using TeamFlagMatchingStarted = SCMD24153;

// Stop searching for a 3v3 battle with the player's team.
struct CCMD24154 {
	static constexpr FromClient command{24154};
};
using StopTeamFlagMatching = CCMD24154;
struct SCMD24154 {
	static constexpr FromServer command{24154};
	uint8_t ret = 0;
};
using TeamFlagMatchingStopped = SCMD24154;

// The server has found opponents for a 3v3 battle.
struct SCMD24155 {
	static constexpr FromServer command{24155};
	DATA_TEAM_INFO_DETAIL self_team_info;
	DATA_TEAM_INFO_DETAIL defender_team_info;
	uint8_t self_camp = 0;
	uint8_t defender_camp = 0;
};
using FlagBattleMatched = SCMD24155;

// Sent by the game server: tells the battle host the two teams of a 3v3 battle.
struct CCMD24156 {
	static constexpr FromClient command{24156};
	DATA_TEAM_INFO_DETAIL red_team_info;
	DATA_TEAM_INFO_DETAIL blue_team_info;
};
using SetFlagBattleTeams = CCMD24156;

// The time left in a 3v3 battle. This client ignores this message.
struct SCMD24157 {
	static constexpr FromServer command{24157};
	int remain_time = 0;
};

// Request the lamps and flags that the two camps guard in a 3v3 battle.
struct CCMD24158 {
	static constexpr FromClient command{24158};
};
using RequestFlagBattleTargets = CCMD24158;
struct SCMD24158 {
	static constexpr FromServer command{24158};
	ObjId camp_red_current_obj;
	ObjId camp_blue_current_obj;
	std::vector<ObjId> camp_red_objs;
	std::vector<ObjId> camp_blue_objs;
};
using FlagBattleTargets = SCMD24158;

// The kills and deaths of a fighter in the current 3v3 battle.
struct SCMD24159 {
	static constexpr FromServer command{24159};
	ObjId player_id;
	int total_kill = 0;
	int total_assist = 0;
	int total_bekilled = 0;
};
using FlagBattleFighterScore = SCMD24159;

struct DATA_TEAM_3V3_RESULT_ITEM {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t camp = 0; // a CampType
	int total_hurt_player = 0;
	int total_hurt_obj = 0;
	int total_kill = 0;
	int total_assist = 0;
	int total_bekilled = 0;
};

// Sent by the battle host to the game server: the result of a 3v3 battle.
struct SCMD24160 {
	static constexpr FromServer command{24160};
	uint8_t win_camp = 0;
	std::vector<DATA_TEAM_3V3_RESULT_ITEM> result_items;
};
using FlagBattleHostResult = SCMD24160;

// The result of a 3v3 battle for the player.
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
using FlagBattleResult = SCMD24161;

// Sent by the game server: tells the battle host to end the 3v3 battle now.
struct CCMD24162 {
	static constexpr FromClient command{24162};
};
using FinishFlagBattle = CCMD24162;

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

// Request the ranking of the 3v3 battles.
struct CCMD24163 {
	static constexpr FromClient command{24163};
};
using RequestFlagBattleRanking = CCMD24163;
struct SCMD24163 {
	static constexpr FromServer command{24163};
	std::vector<DATA_TEAM_3V3_RANK_ITEM> rank_items;
};
using FlagBattleRanking = SCMD24163;

// Invite the whole guild to the player's 3v3 team.
struct CCMD24164 {
	static constexpr FromClient command{24164};
};
using InviteGuildToFlagBattle = CCMD24164;
struct SCMD24164 {
	static constexpr FromServer command{24164};
	uint8_t ret = 0;
};
using GuildInvitedToFlagBattle = SCMD24164;

// Whether players can join 3v3 battles now.
struct SCMD24165 {
	static constexpr FromServer command{24165};
	uint8_t is_open = 0;
};
using FlagBattleOpen = SCMD24165;

// The run through the abyss is paused or continues.
struct SCMD24200 {
	static constexpr FromServer command{24200};
	uint8_t game_state = 0; // 1 if paused
};
using AbyssPauseChanged = SCMD24200;

// The result of a run through the abyss.
struct SCMD24201 {
	static constexpr FromServer command{24201};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using AbyssResult = SCMD24201;

// Request the seconds left in the pause of an abyss run.
struct CCMD24202 {
	static constexpr FromClient command{24202};
};
using RequestAbyssPauseTime = CCMD24202;
struct SCMD24202 {
	static constexpr FromServer command{24202};
	int left_time = 0;
};
using AbyssPauseTime = SCMD24202;

// Skills that the player has already used in this run through the abyss.
struct SCMD24203 {
	static constexpr FromServer command{24203};
	std::vector<int> used_skill_ids;
};
using AbyssSkillsUsed = SCMD24203;
