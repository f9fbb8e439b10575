#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

struct DATA_TASK_ITEM {
	int id = 0;
	uint8_t status = 0; // TaskStatus
	int16_t required_count = 0;
	int16_t finish_count = 0;
};

// The tasks.
struct CCMD30000 {
	static constexpr FromClient command{30000};
};
struct SCMD30000 {
	static constexpr FromServer command{30000};
	std::vector<DATA_TASK_ITEM> accepted_tasks;
	std::vector<DATA_TASK_ITEM> acceptable_tasks;
	DATA_TASK_ITEM next_main_task;
};

// Accept a task.
struct CCMD30001 {
	static constexpr FromClient command{30001};
	int id = 0;
};
struct SCMD30001 {
	static constexpr FromServer command{30001};
	uint8_t ret = 0;
	int id = 0;
};

// Deliver a task.
struct CCMD30002 {
	static constexpr FromClient command{30002};
	int id = 0;
};
struct SCMD30002 {
	static constexpr FromServer command{30002};
	uint8_t ret = 0;
	int id = 0;
};

struct DATA_DAILY_TASK_DATA {
	uint8_t type = 0; // 1 dungeon, 2 equipment, 3 character, 4 attack formation, 5 arena
	uint8_t quality = 0;
	uint8_t state = 0; // 1 unfinished, 2 deliverable, 3 delivered, 4 abandoned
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
	uint8_t state = 0; // 1 not reached, 2 can be taken, 3 taken
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Older board game: state; unused.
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

// Abandon the task of the current cell.
struct CCMD30012 {
	static constexpr FromClient command{30012};
};
struct SCMD30012 {
	static constexpr FromServer command{30012};
	uint8_t ret = 0;
};

// Deliver the task of the current cell.
struct CCMD30013 {
	static constexpr FromClient command{30013};
};
struct SCMD30013 {
	static constexpr FromServer command{30013};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Deliver the task of the current cell for gold.
struct CCMD30014 {
	static constexpr FromClient command{30014};
};
struct SCMD30014 {
	static constexpr FromServer command{30014};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Older board game: throw; unused.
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

// Older board game: buy dice; unused.
struct CCMD30016 {
	static constexpr FromClient command{30016};
};
struct SCMD30016 {
	static constexpr FromServer command{30016};
	uint8_t ret = 0;
	int16_t dice_num = 0;
	int16_t buy_dice_cost = 0;
};

// Progress of a cell's task.
struct SCMD30017 {
	static constexpr FromServer command{30017};
	uint8_t pos = 0;
	uint8_t state = 0;
	uint8_t finish_count = 0;
};

// Older board game: buy lucky dice; unused.
struct CCMD30019 {
	static constexpr FromClient command{30019};
};
struct SCMD30019 {
	static constexpr FromServer command{30019};
	uint8_t ret = 0;
	int16_t lucky_dice_num = 0;
};

// Unused.
struct SCMD30020 {
	static constexpr FromServer command{30020};
};

// Older board game: throw a lucky die; unused.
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

// Take a round's chest.
struct CCMD30022 {
	static constexpr FromClient command{30022};
	uint8_t round = 0;
};
struct SCMD30022 {
	static constexpr FromServer command{30022};
	uint8_t ret = 0;
	uint8_t round = 0;
};

// The normal dice left.
struct SCMD30023 {
	static constexpr FromServer command{30023};
	int16_t dice_num = 0;
};

struct DATA_RICH_CELL {
	uint8_t pos = 0;
	int value = 0; // 1 the box is taken
	std::string str; // owner of the city, "NA" for nobody
};

// The board game.
struct CCMD30111 {
	static constexpr FromClient command{30111};
};
struct SCMD30111 {
	static constexpr FromServer command{30111};
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	uint8_t double_dice = 0; // 1 the next throw counts double
	int16_t lucky_dice_num = 0;
	std::vector<DATA_RICH_CELL> cell_info;
	int16_t buy_dice_cost = 0;
	int16_t buy_lucky_dice_cost = 0;
	int rich_point = 0;
};

// Throw the normal dice.
struct CCMD30115 {
	static constexpr FromClient command{30115};
	uint8_t double_flag = 0; // 0 one die, 1 two
};
struct SCMD30115 {
	static constexpr FromServer command{30115};
	uint8_t ret = 0;
	uint8_t value = 0;
	uint8_t double_dice = 0; // 1 the next throw counts double
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	int16_t lucky_dice_num = 0;
	int next_round_flag = 0;
	uint8_t dice_change_flag = 0; // 1 the cell gave a die, 2 a lucky one
	std::vector<DATA_REWARD_ITEM> box_rewards;
	std::vector<DATA_RICH_CELL> cell_info;
	uint8_t is_crit = 0; // 1 more experience than usual
	int cell_exp = 0;
	int rich_point = 0;
	int add_rich_point = 0;
};

// Buy one normal die for gold.
struct CCMD30116 {
	static constexpr FromClient command{30116};
};
struct SCMD30116 {
	static constexpr FromServer command{30116};
	uint8_t ret = 0;
	int16_t dice_num = 0;
	int16_t buy_dice_cost = 0;
};

// Buy one lucky die for gold.
struct CCMD30119 {
	static constexpr FromClient command{30119};
};
struct SCMD30119 {
	static constexpr FromServer command{30119};
	uint8_t ret = 0;
	int16_t lucky_dice_num = 0;
};

// Throw a lucky die for the chosen number.
struct CCMD30121 {
	static constexpr FromClient command{30121};
	uint8_t value = 0; // 1 to 6
};
struct SCMD30121 {
	static constexpr FromServer command{30121};
	uint8_t ret = 0;
	uint8_t value = 0;
	uint8_t double_dice = 0; // 1 the next throw counts double
	int16_t round = 0;
	uint8_t pos = 0;
	int16_t dice_num = 0;
	int16_t lucky_dice_num = 0;
	int next_round_flag = 0;
	uint8_t dice_change_flag = 0; // 1 the cell gave a die, 2 a lucky one
	std::vector<DATA_REWARD_ITEM> box_rewards;
	std::vector<DATA_RICH_CELL> cell_info;
	uint8_t is_crit = 0; // 1 more experience than usual
	int cell_exp = 0;
	int rich_point = 0;
	int add_rich_point = 0;
};

// The city on whose cell the role stands.
struct CCMD30131 {
	static constexpr FromClient command{30131};
};
struct SCMD30131 {
	static constexpr FromServer command{30131};
	uint8_t ret = 0;
	int city_id = 0;
	std::string city_name;
	ObjId guild_id; // 0 when no guild holds it
	std::string guarder_name;
	ObjId guarder_id;
	std::string guild_name;
	int pass_money = 0;
	int guild_contribute = 0;
	uint8_t is_my_guild = 0;
};

// Pay the city's toll.
struct CCMD30132 {
	static constexpr FromClient command{30132};
};
struct SCMD30132 {
	static constexpr FromServer command{30132};
	uint8_t ret = 0;
	int value = 0;
};

// Take the guild donation of an own city.
struct CCMD30133 {
	static constexpr FromClient command{30133};
};
struct SCMD30133 {
	static constexpr FromServer command{30133};
	uint8_t ret = 0;
	int value = 0;
};

// Dice gamble: begin.
struct SCMD30134 {
	static constexpr FromServer command{30134};
};

struct DATA_RICH_GAMBLE_POINT {
	uint8_t times = 0;
	uint8_t point = 0;
};

// Dice gamble: bet on a side.
struct CCMD30135 {
	static constexpr FromClient command{30135};
	uint8_t select = 0; // 1 or 2
};
struct SCMD30135 {
	static constexpr FromServer command{30135};
	uint8_t ret = 0;
	uint8_t result = 0; // 1 won
	std::vector<DATA_RICH_GAMBLE_POINT> points;
	int coin = 0;
};

// A divination is due.
struct SCMD30136 {
	static constexpr FromServer command{30136};
};

// The rows of the divination.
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

// Divination.
struct CCMD30137 {
	static constexpr FromClient command{30137};
};
struct SCMD30137 {
	static constexpr FromServer command{30137};
	Divination::Value ret{};
	int value = 0;
	int rich_point = 0;
	int add_rich_point = 0;
};

// Result of the governor challenge.
struct CCMD30138 {
	static constexpr FromClient command{30138};
	int cipher_key = 0;
	uint8_t result = 0; // 1 won, 2 lost
};
struct SCMD30138 {
	static constexpr FromServer command{30138};
	uint8_t result = 0; // 1 won, 2 lost, 3 neither
	int pass_money = 0;
};

// Start the basin challenge.
struct CCMD30141 {
	static constexpr FromClient command{30141};
};
struct SCMD30141 {
	static constexpr FromServer command{30141};
	int cipher_key = 0; // to be sent back with the result
};

// Basin result.
struct CCMD30142 {
	static constexpr FromClient command{30142};
	int cipher_key = 0;
	int hurt = 0;
};
struct SCMD30142 {
	static constexpr FromServer command{30142};
	uint8_t result = 0;
	int reward_coin = 0;
};

struct DATA_MIRROR_RANK {
	int rank = 0;
	ObjId player_id;
	std::string player_name;
	uint8_t player_career = 0;
	int player_lv = 0;
	int percent = 0; // of the mirror's strength
	int duration = 0; // seconds
};

// The mirror challenge.
struct CCMD30144 {
	static constexpr FromClient command{30144};
};
struct SCMD30144 {
	static constexpr FromServer command{30144};
	uint8_t last_win = 0; // 0 no fight yet, 1 won, 2 lost
	int16_t last_percent = 0;
	int16_t last_duration = 0;
	std::vector<DATA_MIRROR_RANK> rank;
	int my_rank = 0; // above 0 when ranked
};

// Mirror result.
struct CCMD30145 {
	static constexpr FromClient command{30145};
	int cipher_key = 0;
	uint8_t result = 0; // 1 won, 2 lost
	int16_t percent = 0;
	int16_t duration = 0;
};
struct SCMD30145 {
	static constexpr FromServer command{30145};
	uint8_t result = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	std::vector<DATA_MIRROR_RANK> rank;
	int my_rank = 0;
};

// Fight the mirror.
struct CCMD30146 {
	static constexpr FromClient command{30146};
	int16_t percent = 0;
};
struct SCMD30146 {
	static constexpr FromServer command{30146};
	int cipher_key = 0; // to be sent back with the result
	ObjId mirror_id;
	std::string mirror_name;
	uint8_t mirror_career = 0;
	uint8_t mirror_gender = 0;
	int16_t mirror_level = 0;
	int mirror_wing_id = 0;
	DATA_BATTLE_ATTR mirror_battle_attr;
	std::vector<DATA_SKILL_INFO> mirror_skill_infos;
};

// Challenge the city's governor.
struct CCMD30147 {
	static constexpr FromClient command{30147};
	ObjId guarder_id;
};
struct SCMD30147 {
	static constexpr FromServer command{30147};
	int cipher_key = 0; // to be sent back with the result
	ObjId defender_id;
	std::string defender_name;
	uint8_t defender_career = 0;
	uint8_t defender_gender = 0;
	int16_t defender_level = 0;
	int defender_wing_id = 0;
	DATA_BATTLE_ATTR defender_battle_attr;
	std::vector<DATA_SKILL_INFO> defender_skill_infos;
};

// Go on without acting on the cell.
struct CCMD30148 {
	static constexpr FromClient command{30148};
};
struct SCMD30148 {
	static constexpr FromServer command{30148};
	uint8_t ret = 0;
};
