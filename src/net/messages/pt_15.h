#pragma once
#include "net/Message.h"
#include "net/ShortId.h"
#include "net/messages/Records.h"

// Request the content of the bag.
struct CCMD15000 {
	static constexpr FromClient command{15000};
};
using RequestBag = CCMD15000;
struct SCMD15000 {
	static constexpr FromServer command{15000};
	int16_t cell_num = 0;
	std::vector<DATA_GOODS_BRIEF> goods;
};
using BagContent = SCMD15000;

// Unlock more bag cells.
struct CCMD15001 {
	static constexpr FromClient command{15001};
	int16_t num = 0;
};
using UnlockBagCells = CCMD15001;
struct SCMD15001 {
	static constexpr FromServer command{15001};
	uint8_t ret = 0;
	int16_t num = 0; // number of cells that are unlocked now
};
using BagCellsUnlocked = SCMD15001;

// Compose one item from materials.
struct CCMD15002 {
	static constexpr FromClient command{15002};
	int goods_id = 0;
};
using ComposeItem = CCMD15002;
struct SCMD15002 {
	static constexpr FromServer command{15002};
	uint8_t ret = 0;
	std::optional<DATA_GOODS_BRIEF> compose_goods;
	std::vector<DATA_GOODS_BRIEF> used_material;
};
using ItemComposed = SCMD15002;

// Items in one storage location have changed.
struct SCMD15003 {
	static constexpr FromServer command{15003};
	uint8_t location = 0; // a StorageLocation
	std::vector<DATA_GOODS_BRIEF> goods;
};
using StoredItemsChanged = SCMD15003;

// Compose as many items as the materials allow.
struct CCMD15004 {
	static constexpr FromClient command{15004};
	int goods_id = 0;
};
using ComposeItemBatch = CCMD15004;
struct SCMD15004 {
	static constexpr FromServer command{15004};
	uint8_t ret = 0;
	std::optional<int> goods_id;
	std::optional<int16_t> num;
};
using ItemBatchComposed = SCMD15004;

// Sort the bag.
struct CCMD15005 {
	static constexpr FromClient command{15005};
};
using SortBag = CCMD15005;
struct SCMD15005 {
	static constexpr FromServer command{15005};
	uint8_t ret = 0;
};
using BagSorted = SCMD15005;

// Sell one item.
struct CCMD15006 {
	static constexpr FromClient command{15006};
	ObjId goods_id;
};
using SellItem = CCMD15006;
struct SCMD15006 {
	static constexpr FromServer command{15006};
	uint8_t ret = 0;
	ObjId goods_id;
	int coin = 0;
};
using ItemSold = SCMD15006;

// Use an item.
struct CCMD15007 {
	static constexpr FromClient command{15007};
	ObjId goods_id;
	int16_t num = 0;
};
using UseItem = CCMD15007;
struct SCMD15007 {
	static constexpr FromServer command{15007};
	uint8_t ret = 0;
	int base_goods_id = 0;
	int16_t num = 0;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using ItemUsed = SCMD15007;

// Equipment that the player has just received.
struct SCMD15008 {
	static constexpr FromServer command{15008};
	std::vector<ObjId> goods_list;
};
using EquipmentReceived = SCMD15008;

// Request the equipment that the hero and the mount wear.
struct CCMD15009 {
	static constexpr FromClient command{15009};
};
using RequestWornEquipment = CCMD15009;
struct SCMD15009 {
	static constexpr FromServer command{15009};
	std::vector<DATA_GOODS_BRIEF> equips;
	std::vector<DATA_GOODS_BRIEF> mount_equips;
};
using WornEquipment = SCMD15009;

// Put on a piece of equipment.
struct CCMD15010 {
	static constexpr FromClient command{15010};
	ObjId equip_id;
};
using EquipItem = CCMD15010;
struct SCMD15010 {
	static constexpr FromServer command{15010};
	uint8_t ret = 0;
};
using ItemEquipped = SCMD15010;

// Take off a piece of equipment.
struct CCMD15011 {
	static constexpr FromClient command{15011};
	ObjId equip_id;
};
using UnequipItem = CCMD15011;
struct SCMD15011 {
	static constexpr FromServer command{15011};
	uint8_t ret = 0;
};
using ItemUnequipped = SCMD15011;

// Decompose a piece of equipment into materials.
struct CCMD15012 {
	static constexpr FromClient command{15012};
	ObjId equip_id;
};
using DecomposeEquipment = CCMD15012;
struct SCMD15012 {
	static constexpr FromServer command{15012};
	uint8_t ret = 0;
	ObjId equip_id;
	std::vector<DATA_REWARD_ITEM> reward_items;
	std::vector<DATA_REWARD_ITEM> reward_jadestone;
	int wash_stone_num = 0;
};
using EquipmentDecomposed = SCMD15012;

struct DATA_DECOMPOSE_RET_ITEM {
	uint8_t ret = 0;
	ObjId equip_id;
};

// Decompose several pieces of equipment into materials.
struct CCMD15013 {
	static constexpr FromClient command{15013};
	std::vector<ObjId> equip_id;
};
using DecomposeEquipmentBatch = CCMD15013;
struct SCMD15013 {
	static constexpr FromServer command{15013};
	std::vector<DATA_DECOMPOSE_RET_ITEM> ret_info;
	std::vector<DATA_REWARD_ITEM> reward_items;
	std::vector<DATA_REWARD_ITEM> reward_jadestone;
	int wash_stone_num = 0;
};
using EquipmentBatchDecomposed = SCMD15013;

// Strengthen equipment that the hero wears, or the career weapon if `part` is EquipSubtype::eWeapon.
struct CCMD15014 {
	static constexpr FromClient command{15014};
	uint8_t part = 0; // an EquipSubtype
	uint8_t num = 0; // number of attempts: 1 or 10
};
using StrengthenEquipment = CCMD15014;
struct SCMD15014 {
	static constexpr FromServer command{15014};
	uint8_t ret = 0;
	uint8_t part = 0;
	int16_t new_step = 0; // same step as before if strengthening failed
	uint8_t lucky_value = 0;
	int16_t add_power = 0;
};
using EquipmentStrengthened = SCMD15014;

// Put a jade stone from the bag into a hole of worn equipment.
struct CCMD15015 {
	static constexpr FromClient command{15015};
	uint8_t part = 0;
	uint8_t hole = 0;
	ObjId goods_id;
};
using InsertJadeStone = CCMD15015;
struct SCMD15015 {
	static constexpr FromServer command{15015};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	DATA_GOODS_BRIEF delete_goods;
	int16_t add_power = 0;
};
using JadeStoneInserted = SCMD15015;

// Take a jade stone out of a hole of worn equipment.
struct CCMD15016 {
	static constexpr FromClient command{15016};
	uint8_t part = 0;
	uint8_t hole = 0;
};
using RemoveJadeStone = CCMD15016;
struct SCMD15016 {
	static constexpr FromServer command{15016};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	DATA_GOODS_BRIEF add_goods;
};
using JadeStoneRemoved = SCMD15016;

// Raise the quality of a piece of equipment.
struct CCMD15017 {
	static constexpr FromClient command{15017};
	ObjId equip_id;
};
using UpgradeEquipmentQuality = CCMD15017;
struct SCMD15017 {
	static constexpr FromServer command{15017};
	uint8_t ret = 0;
};
using EquipmentQualityUpgraded = SCMD15017;

// Transfer the strengthening and the jade stones of one piece of equipment to another.
struct CCMD15018 {
	static constexpr FromClient command{15018};
	ObjId equip_id1; // the item that gives its strengthening
	ObjId equip_id2; // the item that receives it
};
using TransferEquipmentUpgrades = CCMD15018;
struct SCMD15018 {
	static constexpr FromServer command{15018};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> add_items;
	std::vector<DATA_REWARD_ITEM> minus_items;
	DATA_GOODS_BRIEF goods_info1; // giving item, before the transfer
	DATA_GOODS_BRIEF goods_info2; // receiving item, before the transfer
	DATA_GOODS_BRIEF goods_info3; // receiving item, after the transfer
};
using EquipmentUpgradesTransferred = SCMD15018;

// Decompose a weapon fragment. This client neither sends nor handles this message.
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

// Decompose fragments of equipment.
struct CCMD15023 {
	static constexpr FromClient command{15023};
	std::vector<ObjId> fragment_id;
};
using DecomposeEquipmentFragments = CCMD15023;
struct SCMD15023 {
	static constexpr FromServer command{15023};
	std::vector<DATA_DECOMPOSE_FRAGMENT_RET_ITEM> ret_info;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using EquipmentFragmentsDecomposed = SCMD15023;

struct DATA_WASH_RESULT {
	int attr_type = 0;
	int value = 0;
};

// Wash worn equipment: change its additional attributes by random amounts.
struct CCMD15025 {
	static constexpr FromClient command{15025};
	ObjId equip_id;
	uint8_t consume_type = 0; // payment: 1 for wash stones, 2 for coins, 3 for gold
	int16_t wash_times = 0; // number of washes: 1, 5 or 10
};
using WashEquipment = CCMD15025;
struct SCMD15025 {
	static constexpr FromServer command{15025};
	uint8_t ret = 0;
	ObjId equip_id;
	std::vector<DATA_WASH_RESULT> wash_results;
};
using EquipmentWashed = SCMD15025;

// Keep the new attributes of the last wash.
struct CCMD15026 {
	static constexpr FromClient command{15026};
	ObjId equip_id;
};
using KeepWashedAttributes = CCMD15026;
struct SCMD15026 {
	static constexpr FromServer command{15026};
	uint8_t ret = 0;
};
using WashedAttributesKept = SCMD15026;

// Discard the new attributes of the last wash.
struct CCMD15027 {
	static constexpr FromClient command{15027};
	ObjId equip_id;
};
using DiscardWashedAttributes = CCMD15027;
struct SCMD15027 {
	static constexpr FromServer command{15027};
	uint8_t ret = 0;
};
using WashedAttributesDiscarded = SCMD15027;

struct DATA_WEAPON_STONE {
	ObjId id;
	int goods_id = 0;
	int16_t cell = 0; // cell in the bag for weapon stones, or slot in the weapon
	uint8_t lv = 0;
	int exp = 0;
	uint8_t is_locked = 0; // 1 if the stone can't be fed to another one
	int16_t power = 0;
};

// Request the state of the career weapon.
struct CCMD15030 {
	static constexpr FromClient command{15030};
};
using RequestCareerWeapon = CCMD15030;
struct SCMD15030 {
	static constexpr FromServer command{15030};
	uint8_t ret = 0;
	int16_t forge_step = 0;
	uint8_t strengthen_step = 0;
	uint8_t strengthen_lucky_value = 0;
	std::vector<DATA_WEAPON_STONE> loaded_stones;
	int power = 0;
};
using CareerWeapon = SCMD15030;

// Forge the career weapon to its next step.
struct CCMD15031 {
	static constexpr FromClient command{15031};
};
using ForgeCareerWeapon = CCMD15031;
struct SCMD15031 {
	static constexpr FromServer command{15031};
	uint8_t ret = 0;
	int16_t forge_step = 0;
	int16_t strengthen_step = 0;
	int power = 0;
};
using CareerWeaponForged = SCMD15031;

struct DATA_JADE_STONE_SUITE_INFO {
	int16_t id = 0;
	int16_t up_num = 0; // number of worn jade stones that belong to the suit
	uint8_t match = 0; // 1 if active
};

// Request the states of the jade stone suits.
struct CCMD15032 {
	static constexpr FromClient command{15032};
};
using RequestJadeSuits = CCMD15032;
struct SCMD15032 {
	static constexpr FromServer command{15032};
	std::vector<DATA_JADE_STONE_SUITE_INFO> suite_info;
};
using JadeSuits = SCMD15032;

// The active jade stone suit of the player's hero has changed.
struct SCMD15033 {
	static constexpr FromServer command{15033};
	int16_t max_suite_id = 0;
};
using OwnJadeSuitChanged = SCMD15033;

// The active jade stone suit of another player's hero has changed.
struct SCMD15034 {
	static constexpr FromServer command{15034};
	ObjId player_id;
	int cur_suite_id = 0;
};
using OthersJadeSuitChanged = SCMD15034;

// Rename the role.
struct CCMD15037 {
	static constexpr FromClient command{15037};
	ObjId goods_id;
	std::string name;
};
using ChangeOwnName = CCMD15037;
struct SCMD15037 {
	static constexpr FromServer command{15037};
	uint8_t ret = 0;
	std::string name;
};
using OwnNameChanged = SCMD15037;

// A player has changed their name.
struct SCMD15038 {
	static constexpr FromServer command{15038};
	ObjId player_id;
	std::string name;
};
using PlayerNameChanged = SCMD15038;

// Rename the guild.
struct CCMD15039 {
	static constexpr FromClient command{15039};
	ObjId goods_id;
	std::string name;
};
using ChangeGuildName = CCMD15039;
struct SCMD15039 {
	static constexpr FromServer command{15039};
	uint8_t ret = 0;
	std::string name;
};
using GuildNameChanged = SCMD15039;

// Request the content of the bag for weapon stones.
struct CCMD15040 {
	static constexpr FromClient command{15040};
};
using RequestWeaponStoneBag = CCMD15040;
struct SCMD15040 {
	static constexpr FromServer command{15040};
	std::vector<DATA_WEAPON_STONE> stone_infos;
};
using WeaponStoneBag = SCMD15040;

struct DATA_TMP_WEAPON_STONE_BAG_ITEM {
	int16_t cell = 0;
	int goods_id = 0;
};

// Request the weapon stones that were drawn but not yet moved to their bag.
struct CCMD15041 {
	static constexpr FromClient command{15041};
};
using RequestDrawnWeaponStones = CCMD15041;
struct SCMD15041 {
	static constexpr FromServer command{15041};
	uint8_t cur_place = 0;
	std::vector<DATA_TMP_WEAPON_STONE_BAG_ITEM> tmp_bags;
};
using DrawnWeaponStones = SCMD15041;

// Draw a weapon stone.
struct CCMD15042 {
	static constexpr FromClient command{15042};
	uint8_t type = 0; // 1: for coins, 2: for gold
};
using DrawWeaponStone = CCMD15042;
struct SCMD15042 {
	static constexpr FromServer command{15042};
	uint8_t ret = 0;
	uint8_t new_place = 0;
	int goods_id = 0; // 0 for none
	uint8_t cell = 0;
	uint8_t fighting_spirit = 0;
};
using WeaponStoneDrawn = SCMD15042;

// Move all drawn weapon stones into the bag for weapon stones.
struct CCMD15043 {
	static constexpr FromClient command{15043};
};
using CollectDrawnWeaponStones = CCMD15043;
struct SCMD15043 {
	static constexpr FromServer command{15043};
	uint8_t ret = 0;
	std::vector<DATA_WEAPON_STONE> new_stone_infos;
};
using DrawnWeaponStonesCollected = SCMD15043;

// Put a weapon stone from the bag into the career weapon.
struct CCMD15044 {
	static constexpr FromClient command{15044};
	ObjId stone_id;
	uint8_t cell = 0;
};
using InsertWeaponStone = CCMD15044;
struct SCMD15044 {
	static constexpr FromServer command{15044};
	uint8_t ret = 0;
	ObjId stone_id;
	uint8_t cell = 0;
	ObjId exchange_stone_id; // id of the stone that was replaced, 0 for none
	int power = 0;
};
using WeaponStoneInserted = SCMD15044;

// Move a weapon stone from the career weapon into the bag.
struct CCMD15045 {
	static constexpr FromClient command{15045};
	ObjId stone_id;
};
using RemoveWeaponStone = CCMD15045;
struct SCMD15045 {
	static constexpr FromServer command{15045};
	uint8_t ret = 0;
	ObjId stone_id;
	int16_t cell = 0;
	int power = 0;
};
using WeaponStoneRemoved = SCMD15045;

// Lock or unlock a weapon stone. Locked stones can't be fed to others.
struct CCMD15046 {
	static constexpr FromClient command{15046};
	ObjId stone_id;
	uint8_t is_locked = 0;
};
using SetWeaponStoneLock = CCMD15046;
struct SCMD15046 {
	static constexpr FromServer command{15046};
	uint8_t ret = 0;
	ObjId stone_id;
	uint8_t is_locked = 0;
};
using WeaponStoneLockSet = SCMD15046;

// Feed weapon stones to another one, which gains experience.
struct CCMD15047 {
	static constexpr FromClient command{15047};
	ObjId stone_id;
	std::vector<ShortId> swallowed_list;
};
using FeedWeaponStone = CCMD15047;
struct SCMD15047 {
	static constexpr FromServer command{15047};
	uint8_t ret = 0;
	DATA_WEAPON_STONE stone_info;
	std::vector<ShortId> swallowed_list;
	int power = 0;
};
using WeaponStoneFed = SCMD15047;

// Buy a weapon stone in exchange for fighting spirit.
struct CCMD15048 {
	static constexpr FromClient command{15048};
	ObjId stone_id;
};
using BuyWeaponStone = CCMD15048;
struct SCMD15048 {
	static constexpr FromServer command{15048};
	uint8_t ret = 0;
	DATA_WEAPON_STONE new_stone_info;
};
using WeaponStoneBought = SCMD15048;

// Sort the bag for weapon stones.
struct CCMD15049 {
	static constexpr FromClient command{15049};
};
using SortWeaponStoneBag = CCMD15049;
struct SCMD15049 {
	static constexpr FromServer command{15049};
	std::vector<DATA_WEAPON_STONE> stone_infos;
};
using WeaponStoneBagSorted = SCMD15049;

struct DATA_WEAPON_MATERIAL {
	uint8_t index = 0; // number of the weapon's material slot, from 1
	int material_id = 0;
};

struct DATA_SACRED_WEAPON {
	ObjId id;
	int base_id = 0;
	int star = 0;
	int level = 0;
	std::vector<DATA_WEAPON_MATERIAL> materials;
	uint8_t slot = 0; // number of the battle slot that holds the weapon's skill, from 1 to 3; 0 for none
	DATA_BATTLE_ATTR battle_attr;
};

struct DATA_SACRED_WEAPON_SUIT_ITEM {
	uint8_t id = 0;
	uint8_t state = 0; // 0 if the player hasn't earned this suit bonus yet
};

// Request the player's sacred weapons.
struct CCMD15050 {
	static constexpr FromClient command{15050};
};
using RequestSacredWeapons = CCMD15050;
struct SCMD15050 {
	static constexpr FromServer command{15050};
	std::vector<DATA_SACRED_WEAPON> sacred_weapons;
	DATA_BATTLE_ATTR battle_attr;
	std::vector<DATA_SACRED_WEAPON_SUIT_ITEM> suit_items;
};
using SacredWeaponList = SCMD15050;

// Raise the star level of a sacred weapon.
struct CCMD15051 {
	static constexpr FromClient command{15051};
	int weapon_base_id = 0;
};
using UpgradeSacredWeaponStar = CCMD15051;
struct SCMD15051 {
	static constexpr FromServer command{15051};
	uint8_t ret = 0;
	DATA_SACRED_WEAPON weapon;
};
using SacredWeaponStarUpgraded = SCMD15051;

// Raise the level of a sacred weapon.
struct CCMD15052 {
	static constexpr FromClient command{15052};
	int weapon_base_id = 0;
};
using UpgradeSacredWeaponLevel = CCMD15052;
struct SCMD15052 {
	static constexpr FromServer command{15052};
	uint8_t ret = 0;
	DATA_SACRED_WEAPON weapon;
};
using SacredWeaponLevelUpgraded = SCMD15052;

// Put a material into a sacred weapon.
struct CCMD15053 {
	static constexpr FromClient command{15053};
	int index = 0;
	int weapon_base_id = 0;
	int base_goods_id = 0;
};
using InsertSacredMaterial = CCMD15053;
struct SCMD15053 {
	static constexpr FromServer command{15053};
	uint8_t ret = 0;
	DATA_SACRED_WEAPON weapon;
};
using SacredMaterialInserted = SCMD15053;

// Choose the sacred weapons whose skills can be used in battle.
struct CCMD15054 {
	static constexpr FromClient command{15054};
	std::vector<int> weapon_base_id_list; // in the order of the slots for battle
};
using ChooseSacredWeapons = CCMD15054;
struct SCMD15054 {
	static constexpr FromServer command{15054};
	uint8_t ret = 0;
};
using SacredWeaponsChosen = SCMD15054;

// Compose a material for sacred weapons.
struct CCMD15055 {
	static constexpr FromClient command{15055};
	int material_base_id = 0;
};
using ComposeSacredMaterial = CCMD15055;
struct SCMD15055 {
	static constexpr FromServer command{15055};
	uint8_t ret = 0;
};
using SacredMaterialComposed = SCMD15055;

// Request the cost of composing a material together with its missing ingredients.
struct CCMD15056 {
	static constexpr FromClient command{15056};
	int material_base_id = 0;
};
using RequestSacredMaterialFullCost = CCMD15056;
struct SCMD15056 {
	static constexpr FromServer command{15056};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> material_list;
	int coin = 0;
};
using SacredMaterialFullCost = SCMD15056;

// Compose a material together with its missing ingredients.
struct CCMD15057 {
	static constexpr FromClient command{15057};
	int material_base_id = 0;
};
using ComposeSacredMaterialFully = CCMD15057;
struct SCMD15057 {
	static constexpr FromServer command{15057};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> material_list;
	int coin = 0;
};
using SacredMaterialFullyComposed = SCMD15057;

// Request the content of a gift bag that the player can open after buying enough gold (recharging).
struct CCMD15060 {
	static constexpr FromClient command{15060};
	int gift_base_id = 0;
};
using RequestRechargeGiftBag = CCMD15060;
struct SCMD15060 {
	static constexpr FromServer command{15060};
	uint8_t ret = 0;
	int charge_need = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
	int already_charge = 0;
};
using RechargeGiftBag = SCMD15060;

// Open a gift bag. The player must have recharged enough.
struct CCMD15061 {
	static constexpr FromClient command{15061};
	int gift_base_id = 0;
};
using OpenRechargeGiftBag = CCMD15061;
struct SCMD15061 {
	static constexpr FromServer command{15061};
	uint8_t ret = 0;
	std::vector<DATA_REWARD_ITEM> rewards;
};
using RechargeGiftBagOpened = SCMD15061;

// The gift bags that the player can open now, after recharging enough.
struct SCMD15062 {
	static constexpr FromServer command{15062};
	std::vector<int> gift_base_id;
};
using OpenableRechargeGiftBags = SCMD15062;

struct DATA_SHINING_WEAPON_RES {
	int level = 0;
	int res_id = 0;
	uint8_t state = 0;
};

struct DATA_SHINING_WEAPON_GOODS_PRICE {
	int goods_id = 0;
	int price = 0;
};

// Request the state of the weapon glow.
struct CCMD15070 {
	static constexpr FromClient command{15070};
};
using RequestWeaponGlowState = CCMD15070;
struct SCMD15070 {
	static constexpr FromServer command{15070};
	int star_lv = 0; // ten times the level, plus the number of stars
	int cur_weapon = 0; // glow level that the hero shows, 0 for none
	std::vector<DATA_SHINING_WEAPON_RES> weapon_resources;
	std::vector<DATA_SHINING_WEAPON_GOODS_PRICE> goods_prices;
};
using WeaponGlowState = SCMD15070;

// Raise the star level of the weapon glow.
struct CCMD15071 {
	static constexpr FromClient command{15071};
	uint8_t times = 0; // number of attempts: 1 or 10
	uint8_t auto_buy = 0; // 1 to buy missing material automatically
	uint8_t use_protection = 0; // 1 to keep the stars if the attempt fails
};
using UpgradeWeaponGlow = CCMD15071;
struct SCMD15071 {
	static constexpr FromServer command{15071};
	uint8_t ret = 0;
	int star_lv = 0; // ten times the level, plus the number of stars
};
using WeaponGlowUpgraded = SCMD15071;

// Choose the weapon glow that the hero shows.
struct CCMD15072 {
	static constexpr FromClient command{15072};
	int level = 0; // glow level, or 0 to show no glow
};
using ChooseWeaponGlow = CCMD15072;
struct SCMD15072 {
	static constexpr FromServer command{15072};
	uint8_t ret = 0;
	int cur_weapon = 0;
};
using WeaponGlowChosen = SCMD15072;

// The weapon glow of a player has changed.
struct SCMD15073 {
	static constexpr FromServer command{15073};
	ObjId player_id;
	int cur_weapon = 0; // glow level that the player's hero shows, 0 for none
};
using PlayerWeaponGlowChanged = SCMD15073;

// Request the price of composing all jade stones.
struct CCMD15076 {
	static constexpr FromClient command{15076};
};
using RequestJadeComposingPrice = CCMD15076;
struct SCMD15076 {
	static constexpr FromServer command{15076};
	int need_money = 0;
};
using JadeComposingPrice = SCMD15076;

// Compose all jade stones into better ones.
struct CCMD15077 {
	static constexpr FromClient command{15077};
};
using ComposeAllJadeStones = CCMD15077;
struct SCMD15077 {
	static constexpr FromServer command{15077};
	int ret = 0;
	std::vector<DATA_REWARD_ITEM> add_jade_stone;
};
using AllJadeStonesComposed = SCMD15077;

// Upgrade the jade stone in a hole of worn equipment.
struct CCMD15078 {
	static constexpr FromClient command{15078};
	uint8_t part = 0;
	uint8_t hole = 0;
};
using UpgradeJadeStone = CCMD15078;
struct SCMD15078 {
	static constexpr FromServer command{15078};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	int new_jade_stone = 0;
	std::vector<DATA_GOODS_BRIEF> delete_goods;
	int16_t add_power = 0;
};
using JadeStoneUpgraded = SCMD15078;

// Replace the jade stone in a hole by a better one of its kind from the bag.
struct CCMD15079 {
	static constexpr FromClient command{15079};
	uint8_t part = 0;
	uint8_t hole = 0;
};
using ReplaceJadeStone = CCMD15079;
struct SCMD15079 {
	static constexpr FromServer command{15079};
	uint8_t ret = 0;
	uint8_t part = 0;
	uint8_t hole = 0;
	int new_jade_stone = 0;
	int16_t add_power = 0;
};
using JadeStoneReplaced = SCMD15079;

// Request the bag of mount equipment.
struct CCMD15100 {
	static constexpr FromClient command{15100};
};
using RequestMountBag = CCMD15100;
struct SCMD15100 {
	static constexpr FromServer command{15100};
	int16_t mount_cell_num = 0;
	std::vector<DATA_GOODS_BRIEF> goods;
};
using MountBagContent = SCMD15100;

// Unlock more cells in the bag of mount equipment.
struct CCMD15101 {
	static constexpr FromClient command{15101};
	uint8_t num = 0;
};
using UnlockMountBagCells = CCMD15101;
struct SCMD15101 {
	static constexpr FromServer command{15101};
	uint8_t ret = 0;
	uint8_t num = 0; // number of cells that are unlocked now
};
using MountBagCellsUnlocked = SCMD15101;

// Sort the bag of mount equipment.
struct CCMD15105 {
	static constexpr FromClient command{15105};
};
using SortMountBag = CCMD15105;
struct SCMD15105 {
	static constexpr FromServer command{15105};
	uint8_t ret = 0;
};
using MountBagSorted = SCMD15105;

// Decompose a piece of mount equipment.
struct CCMD15112 {
	static constexpr FromClient command{15112};
	ObjId mount_equip_id;
};
using DecomposeMountEquipment = CCMD15112;
struct SCMD15112 {
	static constexpr FromServer command{15112};
	uint8_t ret = 0;
	ObjId mount_equip_id;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using MountEquipmentDecomposed = SCMD15112;

struct DATA_DECOMPOSE_MOUNT_EQUIP_RET_ITEM {
	uint8_t ret = 0;
	ObjId mount_equip_id;
};

// Decompose several pieces of mount equipment.
struct CCMD15113 {
	static constexpr FromClient command{15113};
	std::vector<ObjId> mount_equip_id;
};
using DecomposeMountEquipmentBatch = CCMD15113;
struct SCMD15113 {
	static constexpr FromServer command{15113};
	std::vector<DATA_DECOMPOSE_MOUNT_EQUIP_RET_ITEM> ret_info;
	std::vector<DATA_REWARD_ITEM> reward_items;
};
using MountEquipmentBatchDecomposed = SCMD15113;

// Strengthen equipment that the mount wears.
struct CCMD15114 {
	static constexpr FromClient command{15114};
	uint8_t part = 0; // a MountEquipSubtype
};
using StrengthenMountEquipment = CCMD15114;
struct SCMD15114 {
	static constexpr FromServer command{15114};
	uint8_t ret = 0;
	uint8_t part = 0;
	int16_t new_step = 0;
	uint8_t lucky_value = 0;
	int16_t add_power = 0;
};
using MountEquipmentStrengthened = SCMD15114;
