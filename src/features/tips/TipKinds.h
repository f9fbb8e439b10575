#pragma once
#include "core/Enums.h"
#include "features/tips/TipData.h"

class Tip;
struct GoodsRow;

// A kind of tip: its panel, and what fills it. One more is a row in TipKinds.cpp, a layout in res/ui/tips and a
// function there or beside it.
struct TipKind {
	TipsType::Value kind;
	const char *layout; // null for what the caller drew himself
	void (*initUI)(Tip &tip, const TipData &what);
};
const TipKind *tipKind(TipsType::Value kind); // null for none

// The fillers. What a table lacks stays empty.
void fillEquipTip(Tip &tip, const TipItem &item);
void fillMountEquipTip(Tip &tip, const TipItem &item);
void fillGoodsTip(Tip &tip, const TipItem &item);
void fillMaterialTip(Tip &tip, const TipItem &item);
void fillStoneTip(Tip &tip, const TipItem &item);
void fillWeaponStoneTip(Tip &tip, const TipWeaponStone &stone);
void showWeaponStoneSuit(Tip &tip, int stone); // what belongs to it, and what that gives
void fillFriendPopup(Tip &tip, const PlayerCard &player);
void fillPlayerTip(Tip &tip, const PlayerCard &player);

// Name, quality and picture, which head the panel of every item.
void headTip(Tip &tip, const GoodsRow &goods);
std::string sourceLines(int goodsType); // where such goods come from, numbered
