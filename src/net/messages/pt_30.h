#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

struct DATA_TASK_ITEM {
	int id = 0;
	uint8_t status = 0; // a TaskStatus
	int16_t required_count = 0;
	int16_t finish_count = 0;
};

// Request the player's tasks.
struct CCMD30000 {
	static constexpr FromClient command{30000};
};
using RequestPlayerTasks = CCMD30000;
struct SCMD30000 {
	static constexpr FromServer command{30000};
	std::vector<DATA_TASK_ITEM> accepted_tasks;
	std::vector<DATA_TASK_ITEM> acceptable_tasks;
	DATA_TASK_ITEM next_main_task;
};
using PlayerTasks = SCMD30000;

// Accept a task.
struct CCMD30001 {
	static constexpr FromClient command{30001};
	int id = 0;
};
using AcceptTask = CCMD30001;
struct SCMD30001 {
	static constexpr FromServer command{30001};
	uint8_t ret = 0;
	int id = 0;
};
using TaskAccepted = SCMD30001;

// Deliver a finished task, which brings its rewards.
struct CCMD30002 {
	static constexpr FromClient command{30002};
	int id = 0;
};
using DeliverTask = CCMD30002;
struct SCMD30002 {
	static constexpr FromServer command{30002};
	uint8_t ret = 0;
	int id = 0;
};
using TaskDelivered = SCMD30002;

struct DATA_DAILY_TASK_DATA {
	uint8_t type = 0; // 1: dungeon, 2: equipment, 3: character, 4: attack formation, 5: arena
	uint8_t quality = 0;
	uint8_t state = 0; // 1: unfinished, 2: can be delivered, 3: delivered, 4: abandoned
	int barrier_id = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

struct DATA_DAILY_TASK_CELL {
	uint8_t pos = 0;
	uint8_t is_hitted = 0;
	uint8_t cell_type = 0;
	std::optional<uint8_t> box_quality;
	std::optional<DATA_DAILY_TASK_DATA> task_data;
};

struct DATA_DAILY_TASK_ROUND_REWARD {
	uint8_t round = 0;
	uint8_t state = 0; // 1: not reached, 2: can be taken, 3: taken
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Request the state of an older version of the board game. This client neither sends nor handles this message.
struct CCMD30011 {
	static constexpr FromClient command{30011};
};
struct SCMD30011 {
	static constexpr FromServer command{30011};
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	int16_t lucky_dice_num = 0;
	std::vector<DATA_DAILY_TASK_CELL> cell_info;
	std::vector<DATA_DAILY_TASK_ROUND_REWARD> round_reward_info;
	int16_t buy_dice_cost = 0;
	int16_t buy_lucky_dice_cost = 0;
};

// Abandon the task of the current cell of the board game.
struct CCMD30012 {
	static constexpr FromClient command{30012};
};
struct SCMD30012 {
	static constexpr FromServer command{30012};
	uint8_t ret = 0;
};
using BoardTaskAbandoned = SCMD30012;

// Deliver the task of the current cell of the board game.
struct CCMD30013 {
	static constexpr FromClient command{30013};
};
struct SCMD30013 {
	static constexpr FromServer command{30013};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using BoardTaskDelivered = SCMD30013;

// Pay gold to finish the task of the current cell of the board game.
struct CCMD30014 {
	static constexpr FromClient command{30014};
};
struct SCMD30014 {
	static constexpr FromServer command{30014};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using BoardTaskFinished = SCMD30014;

// Throw dice in an older version of the board game. This client neither sends nor handles this message.
struct CCMD30015 {
	static constexpr FromClient command{30015};
	uint8_t double_flag = 0;
};
struct SCMD30015 {
	static constexpr FromServer command{30015};
	uint8_t ret = 0;
	uint8_t value = 0;
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	int16_t lucky_dice_num = 0;
	int next_round_flag = 0;
	uint8_t dice_change_flag = 0;
	uint8_t random_event = 0;
	std::vector<DATA_REWARD_ITEM> box_rewards;
	std::optional<DATA_DAILY_TASK_DATA> trigger_task_data;
	std::vector<DATA_DAILY_TASK_CELL> new_cell_info;
	uint8_t is_crit = 0;
	int cell_exp = 0;
};

// Buy dice in an older version of the board game. This client neither sends nor handles this message.
struct CCMD30016 {
	static constexpr FromClient command{30016};
};
struct SCMD30016 {
	static constexpr FromServer command{30016};
	uint8_t ret = 0;
	int16_t dice_num = 0;
	int16_t buy_dice_cost = 0;
};

// The progress of a task in the board game.
struct SCMD30017 {
	static constexpr FromServer command{30017};
	uint8_t pos = 0;
	uint8_t state = 0;
	uint8_t finish_count = 0;
};

// Buy lucky dice in an older version of the board game. This client neither sends nor handles this message.
struct CCMD30019 {
	static constexpr FromClient command{30019};
};
struct SCMD30019 {
	static constexpr FromServer command{30019};
	uint8_t ret = 0;
	int16_t lucky_dice_num = 0;
};

// Unused: this client ignores this message.
struct SCMD30020 {
	static constexpr FromServer command{30020};
};

// Throw a lucky die in an older version of the board game. This client neither sends nor handles this message.
struct CCMD30021 {
	static constexpr FromClient command{30021};
	uint8_t value = 0;
};
struct SCMD30021 {
	static constexpr FromServer command{30021};
	uint8_t ret = 0;
	uint8_t value = 0;
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	int16_t lucky_dice_num = 0;
	int next_round_flag = 0;
	uint8_t dice_change_flag = 0;
	uint8_t random_event = 0;
	std::vector<DATA_REWARD_ITEM> box_rewards;
	std::optional<DATA_DAILY_TASK_DATA> trigger_task_data;
	std::vector<DATA_DAILY_TASK_CELL> new_cell_info;
	uint8_t is_crit = 0;
	int cell_exp = 0;
};

// Take the reward for completing a round of the board game.
struct CCMD30022 {
	static constexpr FromClient command{30022};
	uint8_t round = 0;
};
struct SCMD30022 {
	static constexpr FromServer command{30022};
	uint8_t ret = 0;
	uint8_t round = 0;
};
using BoardRoundRewardClaimed = SCMD30022;

// The number of normal dice left in the board game.
struct SCMD30023 {
	static constexpr FromServer command{30023};
	int16_t dice_num = 0;
};
using BoardDiceCount = SCMD30023;

struct DATA_RICH_CELL {
	uint8_t pos = 0;
	int value = 0; // 1 if the player has already taken the cell's box
	std::string str; // name of the city's owner, "NA" for no owner
};

// Request the state of the board game.
struct CCMD30111 {
	static constexpr FromClient command{30111};
};
using RequestBoardGameState = CCMD30111;
struct SCMD30111 {
	static constexpr FromServer command{30111};
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	uint8_t double_dice = 0; // 1 if the next throw counts double
	int16_t lucky_dice_num = 0;
	std::vector<DATA_RICH_CELL> cell_info;
	int16_t buy_dice_cost = 0;
	int16_t buy_lucky_dice_cost = 0;
	int rich_point = 0;
};
using BoardGameState = SCMD30111;

// Throw normal dice in the board game.
struct CCMD30115 {
	static constexpr FromClient command{30115};
	uint8_t double_flag = 0; // 0: one die, 1: two dice
};
using ThrowBoardDice = CCMD30115;
struct SCMD30115 {
	static constexpr FromServer command{30115};
	uint8_t ret = 0;
	uint8_t value = 0;
	uint8_t double_dice = 0; // 1 if the next throw counts double
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	int16_t lucky_dice_num = 0;
	int next_round_flag = 0;
	uint8_t dice_change_flag = 0; // 1 if the cell gave a normal die, 2 if it gave a lucky die
	std::vector<DATA_REWARD_ITEM> box_rewards;
	std::vector<DATA_RICH_CELL> cell_info;
	uint8_t is_crit = 0; // 1 if the cell gives more experience than usual
	int cell_exp = 0;
	int rich_point = 0;
	int add_rich_point = 0;
};
using BoardDiceThrown = SCMD30115;

// Buy one normal die for the board game.
struct CCMD30116 {
	static constexpr FromClient command{30116};
};
using BuyBoardDie = CCMD30116;
struct SCMD30116 {
	static constexpr FromServer command{30116};
	uint8_t ret = 0;
	int16_t dice_num = 0;
	int16_t buy_dice_cost = 0;
};
using BoardDieBought = SCMD30116;

// Buy one lucky die for the board game.
struct CCMD30119 {
	static constexpr FromClient command{30119};
};
using BuyLuckyDie = CCMD30119;
struct SCMD30119 {
	static constexpr FromServer command{30119};
	uint8_t ret = 0;
	int16_t lucky_dice_num = 0;
};
using LuckyDieBought = SCMD30119;

// Throw a lucky die in the board game. It shows the number that the player has chosen.
struct CCMD30121 {
	static constexpr FromClient command{30121};
	uint8_t value = 0; // chosen number, from 1 to 6
};
using ThrowLuckyDie = CCMD30121;
struct SCMD30121 {
	static constexpr FromServer command{30121};
	uint8_t ret = 0;
	uint8_t value = 0;
	uint8_t double_dice = 0; // 1 if the next throw counts double
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	int16_t lucky_dice_num = 0;
	int next_round_flag = 0;
	uint8_t dice_change_flag = 0; // 1 if the cell gave a normal die, 2 if it gave a lucky die
	std::vector<DATA_REWARD_ITEM> box_rewards;
	std::vector<DATA_RICH_CELL> cell_info;
	uint8_t is_crit = 0; // 1 if the cell gives more experience than usual
	int cell_exp = 0;
	int rich_point = 0;
	int add_rich_point = 0;
};
using LuckyDieThrown = SCMD30121;

// Request the city on the current cell of the board game.
struct CCMD30131 {
	static constexpr FromClient command{30131};
};
using RequestBoardCity = CCMD30131;
struct SCMD30131 {
	static constexpr FromServer command{30131};
	uint8_t ret = 0;
	int city_id = 0;
	std::string city_name;
	ObjId guild_id; // 0 if no guild owns the city
	std::string guarder_name;
	ObjId guarder_id;
	std::string guild_name;
	int pass_money = 0;
	int guild_contribute = 0;
	uint8_t is_my_guild = 0;
};
using BoardCity = SCMD30131;

// Pay the toll of the city on the current cell of the board game.
struct CCMD30132 {
	static constexpr FromClient command{30132};
};
using PayBoardToll = CCMD30132;
struct SCMD30132 {
	static constexpr FromServer command{30132};
	uint8_t ret = 0;
	int value = 0;
};
using BoardTollPaid = SCMD30132;

// Take donation points from a city of the board game that the player's guild owns.
struct CCMD30133 {
	static constexpr FromClient command{30133};
};
using ClaimBoardDonationPoints = CCMD30133;
struct SCMD30133 {
	static constexpr FromServer command{30133};
	uint8_t ret = 0;
	int value = 0;
};
using BoardDonationPointsClaimed = SCMD30133;

// The cell of the board game offers a bet on dice.
struct SCMD30134 {
	static constexpr FromServer command{30134};
};
using BoardBetOffered = SCMD30134;

struct DATA_RICH_GAMBLE_POINT {
	uint8_t times = 0;
	uint8_t point = 0;
};

// Bet on a high or a low sum of three dice in the board game.
struct CCMD30135 {
	static constexpr FromClient command{30135};
	uint8_t select = 0; // 1: high sum, 2: low sum
};
using PlaceBoardBet = CCMD30135;
struct SCMD30135 {
	static constexpr FromServer command{30135};
	uint8_t ret = 0;
	uint8_t result = 0; // 1 if the player won
	std::vector<DATA_RICH_GAMBLE_POINT> points;
	int coin = 0;
};
using BoardBetPlaced = SCMD30135;

// The cell of the board game offers a divination.
struct SCMD30136 {
	static constexpr FromServer command{30136};
};
using BoardDivinationOffered = SCMD30136;

// The possible results of a divination. They are also the ids in the table of RichDivineRow.
namespace Divination {
enum Value : uint8_t {
	GET_EXPERIENCE = 1,
	GET_VITALITY,
	DICE_VALUE_DOUBLE,
	DICE_NUM_MINUS_ONE,
	GET_COIN,
	MOVE_TO_BEGINNING,
	LUCKY_DICE_PLUS_ONE,
	GET_RICH_POINTS
};
}

// Draw a lot for the divination on the current cell of the board game.
struct CCMD30137 {
	static constexpr FromClient command{30137};
};
using DrawBoardDivination = CCMD30137;
struct SCMD30137 {
	static constexpr FromServer command{30137};
	Divination::Value ret{};
	int value = 0;
	int rich_point = 0;
	int add_rich_point = 0;
};
using BoardDivinationDrawn = SCMD30137;

// Report the result of the fight against a city's governor in the board game.
struct CCMD30138 {
	static constexpr FromClient command{30138};
	int cipher_key = 0;
	uint8_t result = 0; // 1: won, 2: lost
};
using ReportGovernorDuel = CCMD30138;
struct SCMD30138 {
	static constexpr FromServer command{30138};
	uint8_t result = 0; // 1: won, 2: lost and paid the toll, 3: lost with too few coins for the toll
	int pass_money = 0;
};
using GovernorDuelResult = SCMD30138;

// Start the fight against the treasure basin on the current cell of the board game.
struct CCMD30141 {
	static constexpr FromClient command{30141};
};
using StartBasinFight = CCMD30141;
struct SCMD30141 {
	static constexpr FromServer command{30141};
	int cipher_key = 0; // key that the client sends back with the result
};
using BasinFightStarted = SCMD30141;

// Report the damage to the board game's treasure basin, which determines the reward.
struct CCMD30142 {
	static constexpr FromClient command{30142};
	int cipher_key = 0;
	int hurt = 0;
};
using ReportBasinFight = CCMD30142;
struct SCMD30142 {
	static constexpr FromServer command{30142};
	uint8_t result = 0;
	int reward_coin = 0;
};
using BasinFightResult = SCMD30142;

struct DATA_MIRROR_RANK {
	int rank = 0;
	ObjId player_id;
	std::string player_name;
	uint8_t player_career = 0;
	int player_lv = 0;
	int percent = 0; // strength of the defeated mirror, in percent
	int duration = 0; // seconds
};

// Request the state of the mirror challenge, a fight against a copy of the player's hero.
struct CCMD30144 {
	static constexpr FromClient command{30144};
};
using RequestMirrorDuelState = CCMD30144;
struct SCMD30144 {
	static constexpr FromServer command{30144};
	uint8_t last_win = 0; // 0: no fight yet, 1: won, 2: lost
	int16_t last_percent = 0;
	int16_t last_duration = 0;
	std::vector<DATA_MIRROR_RANK> rank;
	int my_rank = 0; // 0 if the player isn't ranked
};
using MirrorDuelState = SCMD30144;

// Report the result of a mirror challenge.
struct CCMD30145 {
	static constexpr FromClient command{30145};
	int cipher_key = 0;
	uint8_t result = 0; // 1: won, 2: lost
	int16_t percent = 0;
	int16_t duration = 0;
};
using ReportMirrorDuel = CCMD30145;
struct SCMD30145 {
	static constexpr FromServer command{30145};
	uint8_t result = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	std::vector<DATA_MIRROR_RANK> rank;
	int my_rank = 0;
};
using MirrorDuelResult = SCMD30145;

// Start a mirror challenge.
struct CCMD30146 {
	static constexpr FromClient command{30146};
	int16_t percent = 0;
};
using StartMirrorDuel = CCMD30146;
struct SCMD30146 {
	static constexpr FromServer command{30146};
	int cipher_key = 0; // key that the client sends back with the result
	ObjId mirror_id;
	std::string mirror_name;
	uint8_t mirror_career = 0;
	uint8_t mirror_gender = 0;
	int16_t mirror_level = 0;
	int mirror_wing_id = 0;
	DATA_BATTLE_ATTR mirror_battle_attr;
	std::vector<DATA_SKILL_INFO> mirror_skill_infos;
};
using MirrorDuelStarted = SCMD30146;

// Start the fight against the governor of the city on the current cell of the board game.
struct CCMD30147 {
	static constexpr FromClient command{30147};
	ObjId guarder_id;
};
using StartGovernorDuel = CCMD30147;
struct SCMD30147 {
	static constexpr FromServer command{30147};
	int cipher_key = 0; // key that the client sends back with the result
	ObjId defender_id;
	std::string defender_name;
	uint8_t defender_career = 0;
	uint8_t defender_gender = 0;
	int16_t defender_level = 0;
	int defender_wing_id = 0;
	DATA_BATTLE_ATTR defender_battle_attr;
	std::vector<DATA_SKILL_INFO> defender_skill_infos;
};
using GovernorDuelStarted = SCMD30147;

// Continue the board game without using the current cell.
struct CCMD30148 {
	static constexpr FromClient command{30148};
};
using SkipBoardCell = CCMD30148;
struct SCMD30148 {
	static constexpr FromServer command{30148};
	uint8_t ret = 0;
};
using BoardCellSkipped = SCMD30148;
