#pragma once
#include "core/Event.h"
#include "net/messages/pt_15.h"
#include "ui/ReturnUI.h"
#include <map>

constexpr int MIN_EQUIP_PART_CELL = 2, MAX_EQUIP_PART_CELL = 5; // part 1 is the career's weapon, see WeaponController
constexpr int MIN_EQUIP_INLAY_HOLE = 1, MAX_EQUIP_INLAY_HOLE = 4; // for jade stones

// What the hero and his mount wear, as the server last told it. Whether something can be done with it: EquipRules.h.
class EquipController {
public:
	using Worn = std::map<int, DATA_GOODS_BRIEF>; // by cell (EquipSubtype, MountEquipSubtype)

	void start();

	// One item of a storage update; whoever calls it triggers ON_EQUIP_INFO_UPDATE after the last one.
	void updateEquipInfo(const DATA_GOODS_BRIEF &item) { store(worn, item); }
	void updateMountEquipInfo(const DATA_GOODS_BRIEF &item) { store(mountWorn, item); }

	const Worn &getEquipInfo() const { return worn; }
	const DATA_GOODS_BRIEF *get_load_equip_by_cell(int cell) const; // null for an empty one
	const DATA_GOODS_BRIEF *get_load_equip_by_id(ObjId id) const;
	const Worn &getMountEquipPartInfo() const { return mountWorn; }
	const DATA_GOODS_BRIEF *getMountEquipPartInfoByPart(int part) const;
	const std::vector<DATA_JADE_STONE_SUITE_INFO> &getJadeStoneSuiteInfo() const { return suites; }

	// An item is named by its own id. The server answers; storage updates bring what changed.
	void queryInfo();
	void load_equip(ObjId id);
	void unload_equip(ObjId id);
	void sell_item(ObjId id);
	void decompose_equip(ObjId id);
	void decomposeEquipBatch(const std::vector<ObjId> &ids);
	void decomposeEquipFragmentBatch(const std::vector<ObjId> &ids);
	void strengthen(int part, int count); // 1 or 10 times
	void upgrade_quality(ObjId id);
	void inhert_equip(ObjId worn, ObjId receiver); // hands the strengthening of the worn one on

	void inlay_jade_stone(int part, int hole, ObjId stone);
	void detach_jade_stone(int part, int hole);
	void upgradeInlaidJade(int part, int hole);
	void replaceInlaidJade(int part, int hole);
	void queryOneKeyComposeAllJadeNeedMoney(); // then asks the player
	void oneKeyComposeAllJade();
	void requireJadeStoneSuiteInfo();

	void wash_equip(ObjId id, int consumeType, int times);
	void save_wash(ObjId id);
	void unsave_wash(ObjId id);

	// Shows this once the workshop closes: for screens that send the player there.
	void setReturnUI(std::function<void()> show);

private:
	static void store(Worn &among, const DATA_GOODS_BRIEF &item);
	void hearOfWearing();
	void hearOfGrowth();
	void hearOfStones();
	void hearOfWashing();
	void onStrengthened(const SCMD15014 &reply);
	void onWashed(const SCMD15025 &reply);
	DATA_GOODS_BRIEF *washed(); // the worn item whose wash was decided last

	Worn worn, mountWorn;
	std::vector<DATA_WASH_ATTR> newWash; // what the last wash would make of its item
	ObjId washTarget;
	std::vector<DATA_JADE_STONE_SUITE_INFO> suites;
	ReturnUI returnUI;
};

// Pictures for empty places: a jade stone's by the first four digits of its goods id. Empty for any other.
std::string getStoneBaseFrameName(int jadeType);
std::string getEquipBaseFrameName(int cell);
