#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

namespace FacilityType {
enum Value : uint8_t { FACILITY_TYPE_FIELD = 1, FACILITY_TYPE_STABLE, FACILITY_TYPE_GRANARY };
}

namespace FacilityState {
enum Value : uint8_t {
	CAMP_FACILITY_STATE_NOT_OPENED,
	CAMP_FACILITY_STATE_NORMAL,
	CAMP_FACILITY_STATE_CD,
	CAMP_FACILITY_STATE_CLEAN_REQUIRED
};
}

struct DATA_CAMP_FACILITY {
	uint8_t id = 0; // number among the facilities of the same type, from 1
	FacilityType::Value type{};
	FacilityState::Value state{};
	int16_t cd = 0; // seconds
};

namespace VisitorType {
enum Value : uint8_t {
	VISITOR_TYPE_VAGRANT = 1,
	VISITOR_TYPE_OFFICE,
	VISITOR_TYPE_RECRUIT,
	VISITOR_TYPE_RIDER,
	VISITOR_TYPE_SOLDIER,
	VISITOR_TYPE_MERCHANT
};
}

struct DATA_CAMP_VISITOR {
	uint8_t id = 0;
	VisitorType::Value type{};
	uint8_t color = 0;
	uint8_t is_use_gold = 0; // 1 if the player paid gold to make the visitor arrive
};

// Request the state of the barracks.
struct CCMD45001 {
	static constexpr FromClient command{45001};
};
using RequestBarracksState = CCMD45001;
struct SCMD45001 {
	static constexpr FromServer command{45001};
	uint8_t ret = 0;
	uint8_t camp_lv = 0;
	int camp_exp = 0;
	int today_income = 0;
	int visitors_assigned_count = 0;
	uint8_t gold_refresh_count = 0;
	int next_refresh_time = 0;
	std::vector<DATA_CAMP_FACILITY> facilities;
	std::vector<DATA_CAMP_VISITOR> visitors;
	uint8_t is_auto = 0; // 1 if a manager runs the barracks
};
using BarracksState = SCMD45001;

// Assign a visitor of the barracks to a facility.
struct CCMD45002 {
	static constexpr FromClient command{45002};
	uint8_t visitor_id = 0;
};
using AssignBarracksVisitor = CCMD45002;
struct SCMD45002 {
	static constexpr FromServer command{45002};
	uint8_t ret = 0;
	uint8_t visitor_id = 0;
	int camp_exp = 0;
	uint8_t facility_id = 0;
	int visitors_assigned_count = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using BarracksVisitorLeft = SCMD45002;

// A facility of the barracks has finished its work.
struct SCMD45003 {
	static constexpr FromServer command{45003};
	FacilityType::Value type{};
	uint8_t id = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using BarracksWorkFinished = SCMD45003;

// Clean a facility of the barracks.
struct CCMD45004 {
	static constexpr FromClient command{45004};
	FacilityType::Value type{};
	uint8_t id = 0;
};
using CleanBarracksFacility = CCMD45004;
struct SCMD45004 {
	static constexpr FromServer command{45004};
	uint8_t ret = 0;
	FacilityType::Value type{};
	uint8_t id = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using BarracksFacilityCleaned = SCMD45004;

// New visitors arrive at the barracks.
struct SCMD45005 {
	static constexpr FromServer command{45005};
	std::vector<DATA_CAMP_VISITOR> visitors;
	int next_refresh_time = 0;
};
using BarracksVisitorsArrived = SCMD45005;

// Unused: this client ignores this message.
struct SCMD45006 {
	static constexpr FromServer command{45006};
	std::vector<DATA_REWARD_ITEM> rewards;
};

// Pay gold to make new visitors arrive at the barracks now.
struct CCMD45007 {
	static constexpr FromClient command{45007};
};
using CallBarracksVisitors = CCMD45007;
struct SCMD45007 {
	static constexpr FromServer command{45007};
	uint8_t ret = 0;
	int new_visitor_num = 0;
};
using BarracksVisitorsCalled = SCMD45007;

// Employ a manager, who handles the visitors of the barracks automatically.
struct CCMD45008 {
	static constexpr FromClient command{45008};
};
using EmployBarracksManager = CCMD45008;
struct SCMD45008 {
	static constexpr FromServer command{45008};
	uint8_t ret = 0;
};
using BarracksManagerEmployed = SCMD45008;

// Raise the level of the barracks.
struct CCMD45009 {
	static constexpr FromClient command{45009};
};
using UpgradeBarracks = CCMD45009;
struct SCMD45009 {
	static constexpr FromServer command{45009};
	uint8_t ret = 0;
	std::vector<DATA_CAMP_FACILITY> facilities;
};
using BarracksUpgraded = SCMD45009;

struct DATA_DATA_POINT {
	uint8_t times = 0;
	uint8_t point = 0;
};

// Bet on a high or a low sum of three dice, against a soldier who visits the barracks.
struct CCMD45010 {
	static constexpr FromClient command{45010};
	uint8_t visitor_id = 0;
	uint8_t select = 0; // 1: high sum, 2: low sum
};
using PlayBarracksDice = CCMD45010;
struct SCMD45010 {
	static constexpr FromServer command{45010};
	uint8_t ret = 0;
	uint8_t result = 0; // 1 if the player won
	std::vector<DATA_DATA_POINT> points;
	int coin = 0;
};
using BarracksDicePlayed = SCMD45010;

// Leave the dice game with a soldier. This client neither sends nor handles this message.
struct CCMD45011 {
	static constexpr FromClient command{45011};
};
struct SCMD45011 {
	static constexpr FromServer command{45011};
	uint8_t ret = 0;
	int coin = 0;
};

// Invest with a merchant who visits the barracks.
struct CCMD45012 {
	static constexpr FromClient command{45012};
	uint8_t visitor_id = 0;
};
using MakeBarracksInvestment = CCMD45012;
struct SCMD45012 {
	static constexpr FromServer command{45012};
	uint8_t ret = 0;
};
using BarracksInvestmentMade = SCMD45012;

// Collect the profit of an investment with a merchant.
struct CCMD45013 {
	static constexpr FromClient command{45013};
	uint8_t visitor_id = 0;
};
using ClaimBarracksProfit = CCMD45013;
struct SCMD45013 {
	static constexpr FromServer command{45013};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using BarracksProfitClaimed = SCMD45013;

// Request the state of an investment with a merchant.
struct CCMD45014 {
	static constexpr FromClient command{45014};
	uint8_t visitor_id = 0;
};
using RequestBarracksInvestment = CCMD45014;
struct SCMD45014 {
	static constexpr FromServer command{45014};
	uint8_t visitor_id = 0;
	uint8_t has_invest = 0;
	int remain_time = 0;
	int due_income = 0;
};
using BarracksInvestment = SCMD45014;

struct DATA_CAMP_MANAGEMENT_INFO {
	int id = 0;
	VisitorType::Value type{};
	uint8_t color = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};

struct DATA_CAMP_MANAGEMENT_REWARD_BY_TYPE {
	VisitorType::Value type{};
	std::vector<DATA_REWARD_ITEM> rewards;
};

// Request what the manager of the barracks has done, and the rewards collected.
struct CCMD45015 {
	static constexpr FromClient command{45015};
};
using RequestBarracksManagerReport = CCMD45015;
struct SCMD45015 {
	static constexpr FromServer command{45015};
	uint8_t ret = 0; // 1 if a manager is employed; not an error code as in other messages
	int left_time = 0;
	std::vector<DATA_CAMP_MANAGEMENT_INFO> management_info;
	std::vector<DATA_CAMP_MANAGEMENT_REWARD_BY_TYPE> rewards_by_type;
};
using BarracksManagerReport = SCMD45015;

// Take the rewards that the manager of the barracks has collected.
struct CCMD45016 {
	static constexpr FromClient command{45016};
};
using ClaimBarracksManagerRewards = CCMD45016;
struct SCMD45016 {
	static constexpr FromServer command{45016};
	uint8_t ret = 0;
	int camp_exp = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using BarracksManagerRewardsClaimed = SCMD45016;

// Request the goods of the merchant in the barracks.
struct CCMD45017 {
	static constexpr FromClient command{45017};
};
using RequestBarracksGoods = CCMD45017;
struct SCMD45017 {
	static constexpr FromServer command{45017};
	std::vector<uint8_t> goods_list;
	std::vector<uint8_t> bought_list;
};
using BarracksGoods = SCMD45017;

// Buy from the merchant in the barracks.
struct CCMD45018 {
	static constexpr FromClient command{45018};
	uint8_t id = 0;
};
using BuyBarracksGoods = CCMD45018;
struct SCMD45018 {
	static constexpr FromServer command{45018};
	uint8_t ret = 0;
	int id = 0;
};
using BarracksGoodsBought = SCMD45018;

// Request how often the player has used the bank of the barracks.
struct CCMD45019 {
	static constexpr FromClient command{45019};
};
using RequestBankExchangeCount = CCMD45019;
struct SCMD45019 {
	static constexpr FromServer command{45019};
	int exchange_times = 0;
};
using BankExchangeCount = SCMD45019;

// Exchange gold for coins at the bank of the barracks.
struct CCMD45020 {
	static constexpr FromClient command{45020};
};
using ExchangeGoldAtBank = CCMD45020;
struct SCMD45020 {
	static constexpr FromServer command{45020};
	uint8_t ret = 0;
	int coin = 0;
	int mul = 0; // factor for the coins, above 1 for a critical exchange
};
using GoldExchangedAtBank = SCMD45020;

// Open a new facility of the barracks.
struct CCMD45021 {
	static constexpr FromClient command{45021};
	FacilityType::Value type{};
	uint8_t id = 0;
};
using UnlockBarracksFacility = CCMD45021;
struct SCMD45021 {
	static constexpr FromServer command{45021};
	uint8_t ret = 0;
	DATA_CAMP_FACILITY facility_info;
};
using BarracksFacilityUnlocked = SCMD45021;

// Request the number of visitors waiting in the barracks.
struct CCMD45022 {
	static constexpr FromClient command{45022};
};
using RequestBarracksVisitorCount = CCMD45022;
struct SCMD45022 {
	static constexpr FromServer command{45022};
	int visitor_num = 0;
};
using BarracksVisitorCount = SCMD45022;

struct DATA_CAMP_WAR_PLAYER_INFO {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t level = 0;
	int power = 0;
};

namespace ExploitState {
enum Value : uint8_t { EXPLOIT_STATE_IDLE, EXPLOIT_STATE_EXPLOITING, EXPLOIT_STATE_FIGHTING, EXPLOIT_STATE_FINISH };
}

struct DATA_CAMP_WAR_EXPLOIT_INFO {
	int resource_id = 0;
	ExploitState::Value exploit_state{};
	int exploit_left_time = 0;
	int protect_left_time = 0;
	std::vector<DATA_CAMP_WAR_PLAYER_INFO> assistors;
	std::vector<DATA_REWARD_ITEM> exploit_rewards;
};

struct DATA_CAMP_WAR_TARGET_INFO {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t level = 0;
	int power = 0;
	int resource_id = 0;
	std::vector<DATA_CAMP_WAR_PLAYER_INFO> assistors;
	std::vector<DATA_REWARD_ITEM> target_rewards;
	int attack_left_time = 0; // in seconds, -1 for no limit
};

// Request the player's state in the camp war.
struct CCMD45100 {
	static constexpr FromClient command{45100};
};
using RequestCampWarOverview = CCMD45100;
struct SCMD45100 {
	static constexpr FromServer command{45100};
	std::vector<DATA_CAMP_WAR_EXPLOIT_INFO> exploit_data;
	uint8_t assist_state = 0;
	std::optional<DATA_CAMP_WAR_PLAYER_INFO> assist_target;
	int search_cost = 0;
	std::optional<DATA_CAMP_WAR_TARGET_INFO> target_info;
	uint8_t command_card_num = 0;
	int command_card_recover_left_time = 0;
	int command_card_buy_times = 0;
	std::vector<DATA_REWARD_ITEM> rob_rewards;
};
using CampWarOverview = SCMD45100;

// Start to mine a vein in the camp war.
struct CCMD45101 {
	static constexpr FromClient command{45101};
	int resource_id = 0;
};
using StartVeinMining = CCMD45101;
struct SCMD45101 {
	static constexpr FromServer command{45101};
	uint8_t ret = 0;
	std::optional<DATA_CAMP_WAR_EXPLOIT_INFO> exploit_info;
};
using VeinMiningStarted = SCMD45101;

// Invite players to help defend a vein.
struct CCMD45102 {
	static constexpr FromClient command{45102};
	int resource_id = 0;
	std::vector<ObjId> players;
};
using InviteVeinHelpers = CCMD45102;
struct SCMD45102 {
	static constexpr FromServer command{45102};
	uint8_t ret = 0;
};
using VeinHelpersInvited = SCMD45102;

// Another player asks the player to help defend a vein.
struct SCMD45103 {
	static constexpr FromServer command{45103};
	ObjId player_id;
	std::string name;
	int resource_id = 0;
};
using VeinInvitation = SCMD45103;

// Accept or refuse an invitation to help defend a vein.
struct CCMD45104 {
	static constexpr FromClient command{45104};
	ObjId player_id;
	int resource_id = 0;
	uint8_t answer = 0; // 1: accept, otherwise: refuse
};
using AnswerVeinInvitation = CCMD45104;
struct SCMD45104 {
	static constexpr FromServer command{45104};
	uint8_t ret = 0;
	uint8_t assist_state = 0;
	std::optional<DATA_CAMP_WAR_PLAYER_INFO> assist_target;
};
using VeinInvitationAnswered = SCMD45104;

// Unused: this client ignores this message.
struct SCMD45105 {
	static constexpr FromServer command{45105};
	uint8_t answer = 0;
	DATA_CAMP_WAR_PLAYER_INFO assistor;
};

// Unused: this client ignores this message.
struct SCMD45106 {
	static constexpr FromServer command{45106};
	std::vector<DATA_REWARD_ITEM> exploit_rewards;
};

// Start a robbery: attack the current target of the camp war.
struct CCMD45107 {
	static constexpr FromClient command{45107};
};
using StartRobbery = CCMD45107;
struct SCMD45107 {
	static constexpr FromServer command{45107};
	uint8_t ret = 0;
	int cipher_key = 0; // key that the client sends back with the result
};
using RobberyStarted = SCMD45107;

// The result of a robbery, from the attacker's point of view.
namespace RobberyResult {
enum Value : uint8_t { RESULT_WIN = 1, RESULT_LOSE };
}

// Report the result of a robbery.
struct CCMD45108 {
	static constexpr FromClient command{45108};
	int cipher_key = 0;
	RobberyResult::Value result{};
};
using ReportRobbery = CCMD45108;
struct SCMD45108 {
	static constexpr FromServer command{45108};
	RobberyResult::Value result{};
	std::vector<DATA_REWARD_ITEM> rob_rewards;
	uint8_t command_card_num = 0;
};
using RobberyReported = SCMD45108;

struct DATA_DEFENSE_LOG {
	int id = 0;
	RobberyResult::Value result{};
	std::string enemy_name;
	std::string enemy_guild_name;
	int attack_time = 0; // seconds since the attack
	std::vector<DATA_REWARD_ITEM> rob_rewards;
	uint8_t reward_state = 0;
};

// Unused: this client ignores this message.
struct SCMD45109 {
	static constexpr FromServer command{45109};
	std::vector<DATA_DEFENSE_LOG> defense_logs;
	std::vector<DATA_REWARD_ITEM> exploit_rewards;
};

// Take the rewards from mining a vein.
struct CCMD45110 {
	static constexpr FromClient command{45110};
	int resource_id = 0;
};
using ClaimVeinYield = CCMD45110;
struct SCMD45110 {
	static constexpr FromServer command{45110};
	uint8_t ret = 0;
	int resource_id = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using VeinYieldClaimed = SCMD45110;

// Take the rewards of the robberies.
struct CCMD45111 {
	static constexpr FromClient command{45111};
};
using ClaimRobberyLoot = CCMD45111;
struct SCMD45111 {
	static constexpr FromServer command{45111};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using RobberyLootClaimed = SCMD45111;

// The reply contains the number of command cards left. This client handles it, but never sends the request.
struct CCMD45112 {
	static constexpr FromClient command{45112};
	int defense_log_id = 0;
};
struct SCMD45112 {
	static constexpr FromServer command{45112};
	uint8_t ret = 0;
	int defense_log_id = 0;
	uint8_t command_card_num = 0;
};
using CommandCardsLeft = SCMD45112;

// Go to the next area during a robbery.
struct CCMD45113 {
	static constexpr FromClient command{45113};
	int cipher_key = 0;
};
using EnterNextRobberyArea = CCMD45113;

// Search for another player to rob.
struct CCMD45114 {
	static constexpr FromClient command{45114};
};
using FindRobberyTarget = CCMD45114;
struct SCMD45114 {
	static constexpr FromServer command{45114};
	uint8_t ret = 0;
	int search_cost = 0;
	std::optional<DATA_CAMP_WAR_TARGET_INFO> target_info;
};
using RobberyTargetFound = SCMD45114;

// Buy a command card, which a robbery costs.
struct CCMD45115 {
	static constexpr FromClient command{45115};
};
using BuyCommandCard = CCMD45115;
struct SCMD45115 {
	static constexpr FromServer command{45115};
	uint8_t ret = 0;
	uint8_t command_card_num = 0;
	int command_card_buy_times = 0;
};
using CommandCardBought = SCMD45115;

struct DATA_CAMP_WAR_DEFENDER_INFO {
	ObjId defender_id;
	std::string defender_name;
	uint8_t defender_career = 0;
	uint8_t defender_gender = 0;
	int16_t defender_level = 0;
	int defender_wing_id = 0;
	DATA_BATTLE_ATTR defender_battle_attr;
	std::vector<DATA_SKILL_INFO> defender_skill_infos;
};

// The defenders in a robbery.
struct SCMD45116 {
	static constexpr FromServer command{45116};
	std::vector<DATA_CAMP_WAR_DEFENDER_INFO> defenders;
};
using RobberyDefenders = SCMD45116;

// The number of command cards, and the seconds until the next one is regained.
struct SCMD45117 {
	static constexpr FromServer command{45117};
	uint8_t command_card_num = 0;
	int command_card_recover_left_time = 0;
};
using CommandCardRegained = SCMD45117;

// Request the players who can be invited to help defend a vein.
struct CCMD45118 {
	static constexpr FromClient command{45118};
};
using RequestVeinHelperCandidates = CCMD45118;
struct SCMD45118 {
	static constexpr FromServer command{45118};
	std::vector<DATA_FRIEND_INFO> friends;
	std::vector<DATA_FRIEND_INFO> guild_members;
};
using VeinHelperCandidates = SCMD45118;

// The state of mining at a vein has changed.
struct SCMD45119 {
	static constexpr FromServer command{45119};
	int resource_id = 0;
	std::optional<DATA_CAMP_WAR_EXPLOIT_INFO> exploit_info;
};
using VeinMiningChanged = SCMD45119;

// Request the log of attacks on the player's veins.
struct CCMD45120 {
	static constexpr FromClient command{45120};
};
using RequestVeinAttackLog = CCMD45120;
struct SCMD45120 {
	static constexpr FromServer command{45120};
	std::vector<DATA_DEFENSE_LOG> defense_logs;
	uint8_t unread_num = 0;
};
using VeinAttackLog = SCMD45120;

// The target that the player can rob has changed. It is empty if there is none.
struct SCMD45121 {
	static constexpr FromServer command{45121};
	std::optional<DATA_CAMP_WAR_TARGET_INFO> target_info;
};
using RobberyTargetChanged = SCMD45121;
