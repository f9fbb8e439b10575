#pragma once
#include "core/Event.h"
#include "net/messages/pt_15.h"
#include "ui/ReturnUI.h"
#include <map>

// Part 1 is the career's weapon, see WeaponController. The last part is EquipSubtype::eBelt, not MAX_EQUIP_PART_CELL.
constexpr int MIN_EQUIP_PART_CELL = 2, MAX_EQUIP_PART_CELL = 5;
constexpr int MIN_EQUIP_INLAY_HOLE = 1, MAX_EQUIP_INLAY_HOLE = 4; // numbers of the holes for jade stones

// The equipment of the hero and the mount, as last sent by the server. EquipRules.h tells what can be done with it.
class EquipController {
public:
	using Worn = std::map<int, DATA_GOODS_BRIEF>; // by cell, which is an EquipSubtype or MountEquipSubtype

	void start();

	// Stores one item of a storage update. The caller has to trigger ON_EQUIP_INFO_UPDATE after the last item.
	void updateEquipInfo(const DATA_GOODS_BRIEF &item) { updateWornItem(worn, item); }
	void updateMountEquipInfo(const DATA_GOODS_BRIEF &item) { updateWornItem(mountWorn, item); }

	const Worn &getWornItems() const { return worn; }
	const DATA_GOODS_BRIEF *get_load_equip_by_cell(int cell) const; // null for an empty cell
	const DATA_GOODS_BRIEF *get_load_equip_by_id(ObjId id) const;
	const Worn &getMountEquipPartInfo() const { return mountWorn; }
	const DATA_GOODS_BRIEF *getMountEquipPartInfoByPart(int part) const;
	const std::vector<DATA_JADE_STONE_SUITE_INFO> &getJadeStoneSuiteInfo() const { return suites; }

	// Requests to the server. `id` is the unique id of an item, not its goods id. Changes arrive as storage updates.
	void queryInfo();
	void load_equip(ObjId id);
	void unload_equip(ObjId id);
	void sell_item(ObjId id);
	void decompose_equip(ObjId id);
	void decomposeEquipBatch(const std::vector<ObjId> &ids);
	void decomposeEquipFragmentBatch(const std::vector<ObjId> &ids);
	void strengthen(int part, int count); // count: 1 or 10 steps
	void upgrade_quality(ObjId id);
	void inhert_equip(ObjId worn, ObjId receiver); // moves the strengthening from the worn item to the receiver

	void inlay_jade_stone(int part, int hole, ObjId stone);
	void detach_jade_stone(int part, int hole);
	void upgradeInlaidJade(int part, int hole);
	void replaceInlaidJade(int part, int hole);
	void queryOneKeyComposeAllJadeNeedMoney(); // then asks the player to confirm the price
	void oneKeyComposeAllJade();
	void requireJadeStoneSuiteInfo();

	void wash_equip(ObjId id, int consumeType, int times);
	void save_wash(ObjId id);
	void unsave_wash(ObjId id);

	// Sets a callback that runs when the workshop closes, for example to reopen the screen that led the player there.
	void setReturnUI(std::function<void()> onClosed);

private:
	static void updateWornItem(Worn &items, const DATA_GOODS_BRIEF &item);
	void subscribeToWornItems();
	void subscribeToImprovements();
	void subscribeToJadeStones();
	void subscribeToWashes();
	void onStrengthened(const EquipmentStrengthened &reply);
	void onWashed(const EquipmentWashed &reply);
	DATA_GOODS_BRIEF *findWashedItem(); // the item with the id `washTarget`; null if it isn't worn

	Worn worn, mountWorn;
	// The result of the last wash, and the item whose result was last kept or discarded. Both belong to the same item,
	// because WashPanel lets the player wash another one only after this decision.
	std::vector<DATA_WASH_ATTR> newWash;
	ObjId washTarget;
	std::vector<DATA_JADE_STONE_SUITE_INFO> suites;
	ReturnUI returnUI;
};

// Return the name of the picture for an empty place, or an empty string if there is no picture. `jadeType` is the first
// four digits of a jade stone's goods id.
std::string getStoneBaseFrameName(int jadeType);
std::string getEquipBaseFrameName(int cell);
