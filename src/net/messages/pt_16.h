#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

struct DATA_TIMING_MOUNT_ITEM {
	int id = 0;
	int remain_time = 0;
};

struct DATA_MOUNT_DRAW_ITEM {
	std::string player_name;
	int goods_id = 0;
	uint8_t goods_num = 0;
};

// Request the player's mounts and their training.
struct CCMD16000 {
	static constexpr FromClient command{16000};
};
using RequestMountState = CCMD16000;
struct SCMD16000 {
	static constexpr FromServer command{16000};
	int cur_mount = 0;
	uint8_t mount_state = 0; // 1 if the hero rides the mount
	std::vector<int> unlocked_mounts;
	std::vector<DATA_TIMING_MOUNT_ITEM> timing_mounts;
	int16_t level = 0;
	int16_t train_lv = 0;
	int train_exp = 0;
	int16_t strengthen_step = 0;
	int power = 0;
	DATA_BATTLE_ATTR battle_attr;
	DATA_BATTLE_ATTR next_train_lv_battle_attr;
	std::vector<DATA_MOUNT_DRAW_ITEM> draw_items;
};
using MountState = SCMD16000;

// The mount's power and attributes changed.
struct SCMD16001 {
	static constexpr FromServer command{16001};
	int power = 0;
	DATA_BATTLE_ATTR battle_attr;
};
using MountAttributesChanged = SCMD16001;

struct DATA_MOUNT_TRAIN_STEP {
	uint8_t crit_flag = 0; // 1: normal step, 2: small critical step, 3: great critical step
	int add_exp = 0;
	int train_lv = 0;
	int train_exp = 0;
};

// Train the mount with food items.
struct CCMD16002 {
	static constexpr FromClient command{16002};
	uint8_t batch_flag = 0; // 1 to train several steps at once
};
using TrainMount = CCMD16002;
struct SCMD16002 {
	static constexpr FromServer command{16002};
	uint8_t ret = 0;
	std::vector<DATA_MOUNT_TRAIN_STEP> train_steps;
	int add_exp = 0;
	int16_t new_train_lv = 0;
	int new_train_exp = 0;
	DATA_BATTLE_ATTR battle_attr;
	DATA_BATTLE_ATTR next_train_lv_battle_attr;
	int gold_per_free = 0;
	int add_free_times = 0;
	int16_t exp_multi = 0;
};
using MountTrained = SCMD16002;

// Raise the mount's level.
struct CCMD16003 {
	static constexpr FromClient command{16003};
};
using UpgradeMount = CCMD16003;
struct SCMD16003 {
	static constexpr FromServer command{16003};
	uint8_t ret = 0;
	int16_t new_level = 0;
	std::vector<int> open_mount_list;
	int cur_mount = 0;
	int power = 0;
	DATA_BATTLE_ATTR battle_attr;
	DATA_BATTLE_ATTR next_train_lv_battle_attr;
};
using MountUpgraded = SCMD16003;

// Strengthen the mount.
struct CCMD16004 {
	static constexpr FromClient command{16004};
	int lucky_goods_id = 0;
	uint8_t auto_buy = 0;
};
using StrengthenMount = CCMD16004;
struct SCMD16004 {
	static constexpr FromServer command{16004};
	uint8_t ret = 0;
	int16_t new_step = 0;
};
using MountStrengthened = SCMD16004;

// Ride a mount.
struct CCMD16005 {
	static constexpr FromClient command{16005};
	int mount_id = 0;
};
using RideMount = CCMD16005;
struct SCMD16005 {
	static constexpr FromServer command{16005};
	uint8_t ret = 0;
	int mount_id = 0;
};
using MountRidden = SCMD16005;

// Get off the mount.
struct CCMD16006 {
	static constexpr FromClient command{16006};
};
using GetOffMount = CCMD16006;

// A player rides another mount, or none.
struct SCMD16007 {
	static constexpr FromServer command{16007};
	ObjId player_id;
	int mount_id = 0; // 0 for none
};
using PlayerMountChanged = SCMD16007;

// Draw goods for mounts. This client never sends this request.
struct CCMD16008 {
	static constexpr FromClient command{16008};
	uint8_t type = 0;
};
using DrawMountGoods = CCMD16008;
struct SCMD16008 {
	static constexpr FromServer command{16008};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using MountGoodsDrawn = SCMD16008;

// Buy goods for mounts. This client never sends this request.
struct CCMD16009 {
	static constexpr FromClient command{16009};
	int goods_id = 0;
	int16_t num = 0;
};
using BuyMountGoods = CCMD16009;
struct SCMD16009 {
	static constexpr FromServer command{16009};
	uint8_t ret = 0;
};
using MountGoodsBought = SCMD16009;

// Train the mount with gold.
struct CCMD16010 {
	static constexpr FromClient command{16010};
	uint8_t times = 0; // number of steps: 1, 10 or 50
};
using TrainMountWithGold = CCMD16010;
