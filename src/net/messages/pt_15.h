#pragma once
#include "net/Message.h"
#include "net/ShortId.h"
#include "net/messages/Records.h"

// The whole bag.
struct CCMD15000 {
	static constexpr FromClient command{15000};
};
struct SCMD15000 {
	static constexpr FromServer command{15000};
	int16_t cell_num = 0;
	std::vector<DATA_GOODS_BRIEF> goods;
};

// Open more bag cells.
struct CCMD15001 {
	static constexpr FromClient command{15001};
	int16_t num = 0;
};
struct SCMD15001 {
	static constexpr FromServer command{15001};
	uint8_t ret = 0;
	int16_t num = 0; // the cells open now
};

// Compose goods once.
struct CCMD15002 {
	static constexpr FromClient command{15002};
	int goods_id = 0;
};
struct SCMD15002 {
	static constexpr FromServer command{15002};
	uint8_t ret = 0;
	std::optional<DATA_GOODS_BRIEF> compose_goods;
	std::vector<DATA_GOODS_BRIEF> used_material;
};

// Items of one storage location changed.
struct SCMD15003 {
	static constexpr FromServer command{15003};
	uint8_t location = 0; // StorageLocation
	std::vector<DATA_GOODS_BRIEF> goods;
};

// Compose as many goods as the material allows.
struct CCMD15004 {
	static constexpr FromClient command{15004};
	int goods_id = 0;
};
struct SCMD15004 {
	static constexpr FromServer command{15004};
	uint8_t ret = 0;
	std::optional<int> goods_id;
	std::optional<int16_t> num;
};

// Tidy the bag.
struct CCMD15005 {
	static constexpr FromClient command{15005};
};
struct SCMD15005 {
	static constexpr FromServer command{15005};
	uint8_t ret = 0;
};

// Sell one item.
struct CCMD15006 {
	static constexpr FromClient command{15006};
	ObjId goods_id;
};
struct SCMD15006 {
	static constexpr FromServer command{15006};
	uint8_t ret = 0;
	ObjId goods_id;
	int coin = 0;
};

// Use an item.
struct CCMD15007 {
	static constexpr FromClient command{15007};
	ObjId goods_id;
	int16_t num = 0;
};
struct SCMD15007 {
	static constexpr FromServer command{15007};
	uint8_t ret = 0;
	int base_goods_id = 0;
	int16_t num = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Equipment just gained.
struct SCMD15008 {
	static constexpr FromServer command{15008};
	std::vector<ObjId> goods_list;
};

// Worn equipment of the role and of the mount.
struct CCMD15009 {
	static constexpr FromClient command{15009};
};
struct SCMD15009 {
	static constexpr FromServer command{15009};
	std::vector<DATA_GOODS_BRIEF> equips;
	std::vector<DATA_GOODS_BRIEF> mount_equips;
};

// Wear an item.
struct CCMD15010 {
	static constexpr FromClient command{15010};
	ObjId equip_id;
};
struct SCMD15010 {
	static constexpr FromServer command{15010};
	uint8_t ret = 0;
};

// Take a worn item off.
struct CCMD15011 {
	static constexpr FromClient command{15011};
	ObjId equip_id;
};
struct SCMD15011 {
	static constexpr FromServer command{15011};
	uint8_t ret = 0;
};

// Decompose one item.
struct CCMD15012 {
	static constexpr FromClient command{15012};
	ObjId equip_id;
};
struct SCMD15012 {
	static constexpr FromServer command{15012};
	uint8_t ret = 0;
	ObjId equip_id;
	std::vector<DATA_REWARD_ITEM> reward_items;
	std::vector<DATA_REWARD_ITEM> reward_jadestone;
	int wash_stone_num = 0;
};

struct DATA_DECOMPOSE_RET_ITEM {
	uint8_t ret = 0;
	ObjId equip_id;
};

// Decompose several items.
struct CCMD15013 {
	static constexpr FromClient command{15013};
	std::vector<ObjId> equip_id;
};
struct SCMD15013 {
	static constexpr FromServer command{15013};
	std::vector<DATA_DECOMPOSE_RET_ITEM> ret_info;
	std::vector<DATA_REWARD_ITEM> reward_items;
	std::vector<DATA_REWARD_ITEM> reward_jadestone;
	int wash_stone_num = 0;
};

// Strengthen worn equipment; part 1 is the career weapon.
struct CCMD15014 {
	static constexpr FromClient command{15014};
	uint8_t part = 0; // EquipSubtype
	uint8_t num = 0; // 1 or 10 steps
};
struct SCMD15014 {
	static constexpr FromServer command{15014};
	uint8_t ret = 0;
	uint8_t part = 0;
	int16_t new_step = 0; // unchanged after a failure
	uint8_t lucky_value = 0;
	int16_t add_power = 0;
};

// Inlay a jade stone from the bag into a hole.
struct CCMD15015 {
	static constexpr FromClient command{15015};
	uint8_t part = 0;
	uint8_t hole = 0;
	ObjId goods_id;
};
struct SCMD15015 {
	static constexpr FromServer command{15015};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	DATA_GOODS_BRIEF delete_goods;
	int16_t add_power = 0;
};

// Take the stone out of a hole.
struct CCMD15016 {
	static constexpr FromClient command{15016};
	uint8_t part = 0;
	uint8_t hole = 0;
};
struct SCMD15016 {
	static constexpr FromServer command{15016};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	DATA_GOODS_BRIEF add_goods;
};

// Raise an item's quality.
struct CCMD15017 {
	static constexpr FromClient command{15017};
	ObjId equip_id;
};
struct SCMD15017 {
	static constexpr FromServer command{15017};
	uint8_t ret = 0;
};

// Hand an item's strengthening on to another.
struct CCMD15018 {
	static constexpr FromClient command{15018};
	ObjId equip_id1; // the item that gives its strengthening
	ObjId equip_id2; // the item that receives it
};
struct SCMD15018 {
	static constexpr FromServer command{15018};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> add_items;
	std::vector<DATA_REWARD_ITEM> minus_items;
	DATA_GOODS_BRIEF goods_info1; // the giver before
	DATA_GOODS_BRIEF goods_info2; // the receiver before
	DATA_GOODS_BRIEF goods_info3; // the receiver now
};

// Decompose one weapon fragment.
struct CCMD15022 {
	static constexpr FromClient command{15022};
	ObjId fragment_id;
};
struct SCMD15022 {
	static constexpr FromServer command{15022};
	uint8_t ret = 0;
	ObjId fragment_id;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

struct DATA_DECOMPOSE_FRAGMENT_RET_ITEM {
	uint8_t ret = 0;
	ObjId fragment_id;
};

// Decompose several weapon fragments.
struct CCMD15023 {
	static constexpr FromClient command{15023};
	std::vector<ObjId> fragment_id;
};
struct SCMD15023 {
	static constexpr FromServer command{15023};
	std::vector<DATA_DECOMPOSE_FRAGMENT_RET_ITEM> ret_info;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

struct DATA_WASH_RESULT {
	int attr_type = 0;
	int value = 0;
};

// Wash a worn item.
struct CCMD15025 {
	static constexpr FromClient command{15025};
	ObjId equip_id;
	uint8_t consume_type = 0; // 1 the usual goods, 2 coins, 3 gold
	int16_t wash_times = 0; // 1, 5 or 10
};
struct SCMD15025 {
	static constexpr FromServer command{15025};
	uint8_t ret = 0;
	ObjId equip_id;
	std::vector<DATA_WASH_RESULT> wash_results;
};

// Keep the pending wash.
struct CCMD15026 {
	static constexpr FromClient command{15026};
	ObjId equip_id;
};
struct SCMD15026 {
	static constexpr FromServer command{15026};
	uint8_t ret = 0;
};

// Discard the pending wash.
struct CCMD15027 {
	static constexpr FromClient command{15027};
	ObjId equip_id;
};
struct SCMD15027 {
	static constexpr FromServer command{15027};
	uint8_t ret = 0;
};

struct DATA_WEAPON_STONE {
	ObjId id;
	int goods_id = 0;
	int16_t cell = 0; // in the stone bag or in the weapon
	uint8_t lv = 0;
	int exp = 0;
	uint8_t is_locked = 0; // 1 can't be fed to another
	int16_t power = 0;
};

// The career weapon.
struct CCMD15030 {
	static constexpr FromClient command{15030};
};
struct SCMD15030 {
	static constexpr FromServer command{15030};
	uint8_t ret = 0;
	int16_t forge_step = 0;
	uint8_t strengthen_step = 0;
	uint8_t strengthen_lucky_value = 0;
	std::vector<DATA_WEAPON_STONE> loaded_stones;
	int power = 0;
};

// Forge the weapon to its next step.
struct CCMD15031 {
	static constexpr FromClient command{15031};
};
struct SCMD15031 {
	static constexpr FromServer command{15031};
	uint8_t ret = 0;
	int16_t forge_step = 0;
	int16_t strengthen_step = 0;
	int power = 0;
};

struct DATA_JADE_STONE_SUITE_INFO {
	int16_t id = 0;
	int16_t up_num = 0; // number of stones that count
	uint8_t match = 0; // 1 active
};

// Jade-stone suites.
struct CCMD15032 {
	static constexpr FromClient command{15032};
};
struct SCMD15032 {
	static constexpr FromServer command{15032};
	std::vector<DATA_JADE_STONE_SUITE_INFO> suite_info;
};

// The player's jade suite changed.
struct SCMD15033 {
	static constexpr FromServer command{15033};
	int16_t max_suite_id = 0;
};

// Another player's jade suite changed.
struct SCMD15034 {
	static constexpr FromServer command{15034};
	ObjId player_id;
	int cur_suite_id = 0;
};

// Rename the role.
struct CCMD15037 {
	static constexpr FromClient command{15037};
	ObjId goods_id;
	std::string name;
};
struct SCMD15037 {
	static constexpr FromServer command{15037};
	uint8_t ret = 0;
	std::string name;
};

// A player has a new name.
struct SCMD15038 {
	static constexpr FromServer command{15038};
	ObjId player_id;
	std::string name;
};

// Rename the guild.
struct CCMD15039 {
	static constexpr FromClient command{15039};
	ObjId goods_id;
	std::string name;
};
struct SCMD15039 {
	static constexpr FromServer command{15039};
	uint8_t ret = 0;
	std::string name;
};

// The bag of weapon stones.
struct CCMD15040 {
	static constexpr FromClient command{15040};
};
struct SCMD15040 {
	static constexpr FromServer command{15040};
	std::vector<DATA_WEAPON_STONE> stone_infos;
};

struct DATA_TMP_WEAPON_STONE_BAG_ITEM {
	int16_t cell = 0;
	int goods_id = 0;
};

// The weapon stones drawn.
struct CCMD15041 {
	static constexpr FromClient command{15041};
};
struct SCMD15041 {
	static constexpr FromServer command{15041};
	uint8_t cur_place = 0;
	std::vector<DATA_TMP_WEAPON_STONE_BAG_ITEM> tmp_bags;
};

// Draw a weapon stone.
struct CCMD15042 {
	static constexpr FromClient command{15042};
	uint8_t type = 0; // 1 for coins, 2 for gold
};
struct SCMD15042 {
	static constexpr FromServer command{15042};
	uint8_t ret = 0;
	uint8_t new_place = 0;
	int goods_id = 0; // 0 for none
	uint8_t cell = 0;
	uint8_t fighting_spirit = 0;
};

// Move every drawn stone into the stone bag.
struct CCMD15043 {
	static constexpr FromClient command{15043};
};
struct SCMD15043 {
	static constexpr FromServer command{15043};
	uint8_t ret = 0;
	std::vector<DATA_WEAPON_STONE> new_stone_infos;
};

// Load a stone of the bag into a weapon slot.
struct CCMD15044 {
	static constexpr FromClient command{15044};
	ObjId stone_id;
	uint8_t cell = 0;
};
struct SCMD15044 {
	static constexpr FromServer command{15044};
	uint8_t ret = 0;
	ObjId stone_id;
	uint8_t cell = 0;
	ObjId exchange_stone_id; // the stone that was there, 0 for none
	int power = 0;
};

// Take a loaded stone back into the bag.
struct CCMD15045 {
	static constexpr FromClient command{15045};
	ObjId stone_id;
};
struct SCMD15045 {
	static constexpr FromServer command{15045};
	uint8_t ret = 0;
	ObjId stone_id;
	int16_t cell = 0;
	int power = 0;
};

// Lock a stone against being fed.
struct CCMD15046 {
	static constexpr FromClient command{15046};
	ObjId stone_id;
	uint8_t is_locked = 0;
};
struct SCMD15046 {
	static constexpr FromServer command{15046};
	uint8_t ret = 0;
	ObjId stone_id;
	uint8_t is_locked = 0;
};

// Feed stones to another one.
struct CCMD15047 {
	static constexpr FromClient command{15047};
	ObjId stone_id;
	std::vector<ShortId> swallowed_list;
};
struct SCMD15047 {
	static constexpr FromServer command{15047};
	uint8_t ret = 0;
	DATA_WEAPON_STONE stone_info;
	std::vector<ShortId> swallowed_list;
	int power = 0;
};

// Exchange a stone at the stone shop.
struct CCMD15048 {
	static constexpr FromClient command{15048};
	ObjId stone_id;
};
struct SCMD15048 {
	static constexpr FromServer command{15048};
	uint8_t ret = 0;
	DATA_WEAPON_STONE new_stone_info;
};

// Tidy the stone bag.
struct CCMD15049 {
	static constexpr FromClient command{15049};
};
struct SCMD15049 {
	static constexpr FromServer command{15049};
	std::vector<DATA_WEAPON_STONE> stone_infos;
};

struct DATA_WEAPON_MATERIAL {
	uint8_t index = 0; // position in the list of the level, from 1
	int material_id = 0;
};

struct DATA_SACRED_WEAPON {
	ObjId id;
	int base_id = 0;
	int star = 0;
	int level = 0;
	std::vector<DATA_WEAPON_MATERIAL> materials;
	uint8_t slot = 0; // slot of its battle skill, 1 to 3, 0 for none
	DATA_BATTLE_ATTR battle_attr;
};

struct DATA_SACRED_WEAPON_SUIT_ITEM {
	uint8_t id = 0;
	uint8_t state = 0; // 0 not reached
};

// The player's sacred weapons.
struct CCMD15050 {
	static constexpr FromClient command{15050};
};
struct SCMD15050 {
	static constexpr FromServer command{15050};
	std::vector<DATA_SACRED_WEAPON> sacred_weapons;
	DATA_BATTLE_ATTR battle_attr;
	std::vector<DATA_SACRED_WEAPON_SUIT_ITEM> suit_items;
};

// Raise a sacred weapon's stars.
struct CCMD15051 {
	static constexpr FromClient command{15051};
	int weapon_base_id = 0;
};
struct SCMD15051 {
	static constexpr FromServer command{15051};
	uint8_t ret = 0;
	DATA_SACRED_WEAPON weapon;
};

// Raise a sacred weapon's level.
struct CCMD15052 {
	static constexpr FromClient command{15052};
	int weapon_base_id = 0;
};
struct SCMD15052 {
	static constexpr FromServer command{15052};
	uint8_t ret = 0;
	DATA_SACRED_WEAPON weapon;
};

// Put material into a sacred weapon.
struct CCMD15053 {
	static constexpr FromClient command{15053};
	int index = 0;
	int weapon_base_id = 0;
	int base_goods_id = 0;
};
struct SCMD15053 {
	static constexpr FromServer command{15053};
	uint8_t ret = 0;
	DATA_SACRED_WEAPON weapon;
};

// Save the battle-skill slots.
struct CCMD15054 {
	static constexpr FromClient command{15054};
	std::vector<int> weapon_base_id_list; // in the order of the slots
};
struct SCMD15054 {
	static constexpr FromServer command{15054};
	uint8_t ret = 0;
};

// Compose material for a sacred weapon.
struct CCMD15055 {
	static constexpr FromClient command{15055};
	int material_base_id = 0;
};
struct SCMD15055 {
	static constexpr FromServer command{15055};
	uint8_t ret = 0;
};

// The cost of composing a material in one go.
struct CCMD15056 {
	static constexpr FromClient command{15056};
	int material_base_id = 0;
};
struct SCMD15056 {
	static constexpr FromServer command{15056};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> material_list;
	int coin = 0;
};

// Compose a material in one go.
struct CCMD15057 {
	static constexpr FromClient command{15057};
	int material_base_id = 0;
};
struct SCMD15057 {
	static constexpr FromServer command{15057};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> material_list;
	int coin = 0;
};

// A preferential gift bag.
struct CCMD15060 {
	static constexpr FromClient command{15060};
	int gift_base_id = 0;
};
struct SCMD15060 {
	static constexpr FromServer command{15060};
	uint8_t ret = 0;
	int charge_need = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	int already_charge = 0;
};

// Open a preferential gift bag.
struct CCMD15061 {
	static constexpr FromClient command{15061};
	int gift_base_id = 0;
};
struct SCMD15061 {
	static constexpr FromServer command{15061};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};

// The preferential gift bags that can be opened now.
struct SCMD15062 {
	static constexpr FromServer command{15062};
	std::vector<int> gift_base_id;
};

struct DATA_SHINING_WEAPON_RES {
	int level = 0;
	int res_id = 0;
	uint8_t state = 0;
};

struct DATA_SHINING_WEAPON_GOODS_PRICE {
	int goods_id = 0;
	int price = 0;
};

// The weapon's glow.
struct CCMD15070 {
	static constexpr FromClient command{15070};
};
struct SCMD15070 {
	static constexpr FromServer command{15070};
	int star_lv = 0; // ten times the level, plus the stars
	int cur_weapon = 0; // 0 for none
	std::vector<DATA_SHINING_WEAPON_RES> weapon_resources;
	std::vector<DATA_SHINING_WEAPON_GOODS_PRICE> goods_prices;
};

// Add stars to the glow.
struct CCMD15071 {
	static constexpr FromClient command{15071};
	uint8_t times = 0; // 1 or 10
	uint8_t auto_buy = 0; // 1 buy missing material
	uint8_t use_protection = 0; // 1 protect the stars
};
struct SCMD15071 {
	static constexpr FromServer command{15071};
	uint8_t ret = 0;
	int star_lv = 0; // ten times the level, plus the stars
};

// Choose the glow that is worn.
struct CCMD15072 {
	static constexpr FromClient command{15072};
	int level = 0; // 0 takes it off
};
struct SCMD15072 {
	static constexpr FromServer command{15072};
	uint8_t ret = 0;
	int cur_weapon = 0;
};

// A player's glow changed.
struct SCMD15073 {
	static constexpr FromServer command{15073};
	ObjId player_id;
	int cur_weapon = 0; // 0 for none
};

// The price of composing all jade stones.
struct CCMD15076 {
	static constexpr FromClient command{15076};
};
struct SCMD15076 {
	static constexpr FromServer command{15076};
	int need_money = 0;
};

// Compose all jade stones.
struct CCMD15077 {
	static constexpr FromClient command{15077};
};
struct SCMD15077 {
	static constexpr FromServer command{15077};
	int ret = 0;
	std::vector<DATA_REWARD_ITEM> add_jade_stone;
};

// Upgrade the stone inlaid in a hole.
struct CCMD15078 {
	static constexpr FromClient command{15078};
	uint8_t part = 0;
	uint8_t hole = 0;
};
struct SCMD15078 {
	static constexpr FromServer command{15078};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	int new_jade_stone = 0;
	std::vector<DATA_GOODS_BRIEF> delete_goods;
	int16_t add_power = 0;
};

// Replace the stone of a hole by a better one of its kind.
struct CCMD15079 {
	static constexpr FromClient command{15079};
	uint8_t part = 0;
	uint8_t hole = 0;
};
struct SCMD15079 {
	static constexpr FromServer command{15079};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	int new_jade_stone = 0;
	int16_t add_power = 0;
};

// The whole mount-equipment bag.
struct CCMD15100 {
	static constexpr FromClient command{15100};
};
struct SCMD15100 {
	static constexpr FromServer command{15100};
	int16_t mount_cell_num = 0;
	std::vector<DATA_GOODS_BRIEF> goods;
};

// Open more cells of the mount bag.
struct CCMD15101 {
	static constexpr FromClient command{15101};
	uint8_t num = 0;
};
struct SCMD15101 {
	static constexpr FromServer command{15101};
	uint8_t ret = 0;
	uint8_t num = 0; // the cells open now
};

// Tidy the mount-equipment bag.
struct CCMD15105 {
	static constexpr FromClient command{15105};
};
struct SCMD15105 {
	static constexpr FromServer command{15105};
	uint8_t ret = 0;
};

// Decompose one mount equipment.
struct CCMD15112 {
	static constexpr FromClient command{15112};
	ObjId mount_equip_id;
};
struct SCMD15112 {
	static constexpr FromServer command{15112};
	uint8_t ret = 0;
	ObjId mount_equip_id;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

struct DATA_DECOMPOSE_MOUNT_EQUIP_RET_ITEM {
	uint8_t ret = 0;
	ObjId mount_equip_id;
};

// Decompose several pieces of mount equipment.
struct CCMD15113 {
	static constexpr FromClient command{15113};
	std::vector<ObjId> mount_equip_id;
};
struct SCMD15113 {
	static constexpr FromServer command{15113};
	std::vector<DATA_DECOMPOSE_MOUNT_EQUIP_RET_ITEM> ret_info;
	std::vector<DATA_REWARD_ITEM> reward_items;
};

// Strengthen worn mount equipment.
struct CCMD15114 {
	static constexpr FromClient command{15114};
	uint8_t part = 0; // MountEquipSubtype
};
struct SCMD15114 {
	static constexpr FromServer command{15114};
	uint8_t ret = 0;
	uint8_t part = 0;
	int16_t new_step = 0;
	uint8_t lucky_value = 0;
	int16_t add_power = 0;
};
