#pragma once
#include "core/Enums.h"
#include "features/tips/TipData.h"

class Tip;
struct GoodsRow;

// A kind of tip: its panel and the function that fills it. A new kind needs a row in TipKinds.cpp, a layout in
// res/ui/tips, and a function in TipKinds.cpp or a file beside it.
struct TipKind {
	TipsType::Value kind;
	const char *layout; // null if the caller provides the panel
	void (*initUI)(Tip &tip, const TipData &what);
};
const TipKind *findTipKind(TipsType::Value kind); // null for an unknown kind

// The functions that fill tips. Texts that a table lacks stay empty.
void fillEquipTip(Tip &tip, const TipItem &item);
void fillMountEquipTip(Tip &tip, const TipItem &item);
void fillGoodsTip(Tip &tip, const TipItem &item);
void fillMaterialTip(Tip &tip, const TipItem &item);
void fillStoneTip(Tip &tip, const TipItem &item);
void fillWeaponStoneTip(Tip &tip, const TipWeaponStone &stone);
void showWeaponStoneSuit(Tip &tip, int goodsId); // the stone's suit: its members and its bonuses
void fillFriendPopup(Tip &tip, const PlayerCard &player);
void fillPlayerTip(Tip &tip, const PlayerCard &player);

// Shows name, quality and picture at the top of an item's tip.
void showGoodsHeader(Tip &tip, const GoodsRow &goods);
std::string formatGoodsSources(int goodsType); // a numbered list of places where the player can get goods of this type
