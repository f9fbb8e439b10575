#pragma once
#include "config/Notations.h"
#include "net/messages/Records.h"

struct GoodsRow;

// Rules that tell how the worn equipment can be improved. The answers depend on the bag, the level and the money.

constexpr int WASH_STONE = 91170001;

const DATA_GOODS_BRIEF *getWornEquip(int cell); // null if the cell is empty, or the item has no equipment data

// How often an item can be strengthened in a row: three times, once or not at all. `reason` tells why it isn't three
// times, with the numbers that the server uses for refusals.
//
// For three steps, the hero's level must be one higher than the third step needs.
struct StrengthenCheck {
	enum Reason { fine = 0, topStep = 2, noCoin = 3, lowLevel = 4, notWorn = 6, levelForMore = 7, coinForMore = 8 };
	Reason reason = fine;
	bool canStrengthenThreeTimes() const { return reason == fine; }
	bool canStrengthenOnce() const { return reason == fine || reason == levelForMore || reason == coinForMore; }
};
StrengthenCheck checkEquipCanbeStrened(int cell);
bool checkEquipCanbeStrenedOnce(int cell);
bool isAnyEquipCanbeStrened(); // whether any item can be strengthened at least once

int getStoneOpenHoldNum(int quality); // number of open holes for jade stones
bool checkEquipHoldCanbeInlaid(int part, int hole, int inlaid); // `inlaid`: the stone in the hole, 0 for none
bool checkEquipCanbeInlaid(int cell);
bool isAnyEquipCanbeInlaid();
bool isInlaidJadeCanBeUpgrade(int stone);
bool isInlaidJadeCanBeReplace(int stone); // true if the bag has a better stone

bool checkEquipCanbeWashed(int cell);
bool isAnyEquipCanbeWashed(); // also requires a wash stone
bool hasWashNotice(); // whether washing gets a mark, which requires more stones than one wash
bool checkEquipCanUpgrade(int cell); // whether the item's quality can be upgraded

bool check_if_weapon_any_can_do(); // whether anything can be improved, except for the career's weapon

// The tabs of the workshop.
namespace EquipTab {
enum Value : int { TabStrengthen = 1, TabCompose, TabInlay, TabDecompose, UpgradeQuality, TabXilian };
}
int getDefaultSelectedEquip(int tab); // the cell that the tab shows first
bool canImproveEquipInTab(int tab, int cell);
// Returns the first cell that passes the check, starting with the hat, or 0.
int findEquipCell(const std::function<bool(int cell)> &check);

// Returns the worn item whose strengthening a new item should inherit when the hero puts it on, or null.
const DATA_GOODS_BRIEF *findItemToInheritFrom(int goodsId);
// Puts on an item from the bag. If it is better than the worn item, it inherits that item's strengthening.
void auto_inhert_equip(ObjId id);

// Properties of an item, by its goods id
int get_equip_power(int goodsId); // power without strengthening
int get_equip_cell_by_id(int goodsId);
int get_jade_stone_level(int stone);
int get_jade_stone_type(int stone); // a value as in EquipPartRow::holeTypes

// The value of an attribute after this many steps of strengthening.
int getStrengthenedValue(int base, int hundredthsPerStep, int steps);
std::vector<AttrValue> getStrengthenedValues(int goodsId, int steps); // all attributes that grow with strengthening

bool canPay(int currencyType, int amount); // any type other than gold counts as coins
