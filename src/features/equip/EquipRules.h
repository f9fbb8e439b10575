#pragma once
#include "config/Notations.h"
#include "net/messages/Records.h"

struct GoodsRow;

// What can be done with the worn equipment, with the bag, the level and the money at hand.

constexpr int WASH_STONE = 91170001;

const DATA_GOODS_BRIEF *wornIn(int cell); // with what equipment has; null for none

// Whether it can be strengthened three times in a row. If not: why, as the server's refusals count. With `short of
// coins for more` and `too low a level for more` once is still possible.
struct StrengthenCheck {
	enum Reason { fine = 0, topStep = 2, noCoin = 3, lowLevel = 4, notWorn = 6, levelForMore = 7, coinForMore = 8 };
	Reason reason = fine;
	explicit operator bool() const { return reason == fine; }
	bool once() const { return reason == fine || reason == levelForMore || reason == coinForMore; }
};
StrengthenCheck checkEquipCanbeStrened(int cell);
bool checkEquipCanbeStrenedOnce(int cell);
bool isAnyEquipCanbeStrened(); // once

int getStoneOpenHoldNum(int quality); // how many holes for jade stones are open
bool checkEquipHoldCanbeInlaid(int part, int hole, int inlaid); // the stone in it, 0 for none
bool checkEquipCanbeInlaid(int cell);
bool isAnyEquipCanbeInlaid();
bool isInlaidJadeCanBeUpgrade(int stone);
bool isInlaidJadeCanBeReplace(int stone); // the bag has a better one

bool checkEquipCanbeWashed(int cell);
bool isAnyEquipCanbeWashed();
bool checkEquipCanUpgrade(int cell); // its quality

bool check_if_weapon_any_can_do(); // anything in the workshop; not the career's weapon

// The cell that a tab of the workshop shows first.
namespace EquipTab {
enum Value : int { TabStrengthen = 1, TabCompose, TabInlay, TabDecompose, UpgradeQuality, TabXilian };
}
int getDefaultSelectedEquip(int tab);
bool checkEquipOnTab(int tab, int cell); // whether the tab has something to do for it
int firstEquipCell(const std::function<bool(int cell)> &check); // from the hat on; 0 for none

// The worn item that should hand its strengthening on to this one when it is put on; null for none.
const DATA_GOODS_BRIEF *inheritsFrom(int goodsId);
void auto_inhert_equip(ObjId id); // puts an item of the bag on, and hands the strengthening on when that is worth it

// The digits of goods ids
int get_equip_power(int goodsId); // of its own values, without strengthening
int get_equip_cell_by_id(int goodsId);
int get_jade_stone_level(int stone);
int get_jade_stone_type(int stone); // as holes name it

// An attribute of equipment after so many steps; a gain is in hundredths.
int strengthenedValue(int base, int gain, int steps);
std::vector<AttrValue> strengthenedValues(int goodsId, int steps); // all those that grow with its steps

bool canPay(int currencyType, int amount); // gold, or for any other type coins
