#pragma once
#include "net/Message.h"

// Records that several pt_NN.h files share, and the messages for the player's own role. Nearly every file needs these.
// All other messages are in the pt_NN.h files, so that a change there recompiles only the files that use them.

struct DATA_BATTLE_ATTR {
	int64_t hp = 0;
	int64_t hpLim = 0;
	int force = 0;
	int forceLim = 0;
	int ext_attack = 0;
	int int_attack = 0;
	int total_defence = 0;
	int int_defence = 0;
	int hit = 0;
	int dodge = 0;
	int crit = 0;
	int tenacity = 0;
	int ap = 0;
	int block = 0;
	int blessing = 0;
	int total_attack = 0;
	int accuracy = 0;
	int cursing = 0;
	int power = 0;
};

struct DATA_REWARD_ITEM {
	uint8_t type = 0; // a RewardType
	int num = 0; // amount; 0 for a drop in battle that restores all hit points or all force
	int goods_id = 0; // 0 for currencies; for some drops in battle the id of a weapon, monster or skill
};

struct DATA_SKILL_INFO {
	int id = 0;
	uint8_t level = 0;
	uint8_t activated = 0; // 1 if the player has learnt the skill
	uint8_t seq = 0; // slot for battle from 1 to 4, 0 if the skill isn't in a slot
};

struct DATA_HOLE_INFO {
	uint8_t hole = 0;
	int base_goods_id = 0; // row of the jade stone in the design table, 0 if the hole is empty
};

struct DATA_WASH_ATTR {
	int attr_type = 0;
	int value = 0;
};

struct DATA_EQUIP_INFO {
	uint8_t strengthen_step = 0;
	uint8_t strengthen_lucky_value = 0;
	std::vector<DATA_HOLE_INFO> hole_infos;
	int decompose_coin = 0;
	DATA_BATTLE_ATTR battle_attr;
	uint8_t can_wash = 0;
	// The attributes that washing has added, one for each of EquipWashRow::lines, in the same order.
	std::vector<DATA_WASH_ATTR> wash_attr_info;
};

struct DATA_GOODS_BRIEF {
	ObjId id;
	int goods_id = 0;
	int16_t cell = 0;
	int16_t num = 0; // 0 if the cell is empty now
	std::optional<DATA_EQUIP_INFO> equip_info; // for equipment only
};

struct DATA_FRIEND_INFO {
	ObjId player_id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	uint8_t lv = 0;
	uint8_t vip = 0;
	int power = 0;
	uint8_t online_flag = 0;
	int offline_days = 0;
};

struct DATA_GEN_ATTR {
	std::string name;
	uint8_t career = 0; // a Career
	uint8_t gender = 0; // a GenderType
	int scene = 0;
	int coin = 0;
	int gold = 0;
	int tael = 0;
	int exp = 0;
	int prestige = 0;
	int experience = 0;
	int fighting_spirit = 0;
	int ps = 0; // stamina
	int ps_lim = 0;
	int vip = 0;
	int lv = 0;
	ObjId guild_id;
	std::string guild_name;
	uint8_t guild_pos = 0; // a GUILD_POSITION
	int strategy = 0; // points for attack formations
	int mount_id = 0;
	int wing_id = 0;
	int title_id = 0;
	int jade_stone_suite_id = 0;
	int shining_weapon = 0;
	int16_t server_num = 0;
	int16_t player_sn = 0; // serial number of the player on the server
	int reg_time = 0;
};

// The player's own role, which the server sends when the player enters the game. This client never requests it.
struct CCMD13000 {
	static constexpr FromClient command{13000};
};
struct SCMD13000 {
	static constexpr FromServer command{13000};
	DATA_GEN_ATTR ga;
	DATA_BATTLE_ATTR ba;
};
using OwnHero = SCMD13000;
