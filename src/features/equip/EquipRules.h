#pragma once
#include "config/Notations.h"
#include "net/messages/Records.h"

struct GoodsRow;

// What can be done with the worn equipment. It depends on the bag, the level and the money.

constexpr int WASH_STONE = 91170001;

const DATA_GOODS_BRIEF *wornIn(int cell); // only an item with equipment data; null for none

// Whether an item can be strengthened three times in a row, with one level to spare. If not, the reason, numbered like
// the server's refusals.
// With levelForMore and coinForMore it can still be strengthened once.
struct StrengthenCheck {
	enum Reason { fine = 0, topStep = 2, noCoin = 3, lowLevel = 4, notWorn = 6, levelForMore = 7, coinForMore = 8 };
	Reason reason = fine;
	explicit operator bool() const { return reason == fine; }
	bool once() const { return reason == fine || reason == levelForMore || reason == coinForMore; }
};
StrengthenCheck checkEquipCanbeStrened(int cell);
bool checkEquipCanbeStrenedOnce(int cell);
bool isAnyEquipCanbeStrened(); // at least once

int getStoneOpenHoldNum(int quality); // how many holes for jade stones are open
bool checkEquipHoldCanbeInlaid(int part, int hole, int inlaid); // `inlaid`: the stone in the hole, 0 for none
bool checkEquipCanbeInlaid(int cell);
bool isAnyEquipCanbeInlaid();
bool isInlaidJadeCanBeUpgrade(int stone);
bool isInlaidJadeCanBeReplace(int stone); // the bag has a better one

bool checkEquipCanbeWashed(int cell);
bool isAnyEquipCanbeWashed();
bool checkEquipCanUpgrade(int cell); // whether its quality can be upgraded

bool check_if_weapon_any_can_do(); // anything in the workshop, except for the career's weapon

// The tabs of the workshop.
namespace EquipTab {
enum Value : int { TabStrengthen = 1, TabCompose, TabInlay, TabDecompose, UpgradeQuality, TabXilian };
}
int getDefaultSelectedEquip(int tab); // the cell that the tab shows first
bool checkEquipOnTab(int tab, int cell); // whether the tab has something to do for it
int firstEquipCell(const std::function<bool(int cell)> &check); // the first match, starting with the hat; 0 for none

// The worn item whose strengthening this one should inherit when it is put on; null for none.
const DATA_GOODS_BRIEF *inheritsFrom(int goodsId);
void auto_inhert_equip(ObjId id); // puts on an item of the bag, which inherits the strengthening if that is worth it

// Properties of an item, by its goods id
int get_equip_power(int goodsId); // without strengthening
int get_equip_cell_by_id(int goodsId);
int get_jade_stone_level(int stone);
int get_jade_stone_type(int stone); // as in EquipPartRow::holeTypes

// The value of an attribute after this many steps of strengthening. `gain` is in hundredths per step.
int strengthenedValue(int base, int gain, int steps);
std::vector<AttrValue> strengthenedValues(int goodsId, int steps); // all attributes that grow with strengthening

bool canPay(int currencyType, int amount); // checks the gold, or for any other type the coins
