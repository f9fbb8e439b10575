/*
 * Fills the tips for ordinary goods and for materials, and formats the numbered list of sources
 * that the stone tips show as well. Both fill functions write the header and description, then
 * pass a constant table of actions to `addActionButtons`. A table entry joins a text key, a
 * condition on the item and a handler. The conditions combine the place of the item with its type
 * and subtype from the goods table or with digits of its id, so a new range of ids can change
 * which buttons appear.
 */
#include "config/tables/ComposeCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/TipsCfg.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "features/general/GeneralController.h"
#include "features/pack/ChangeNameUI.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/tips/Tip.h"
#include "features/tips/TipKinds.h"
#include "features/tips/TipWays.h"
#include "ui/Navigation.h"
#include "ui/RewardText.h"
#include "ui/Screens.h"

namespace {
const GoodsRow &getGoodsRow(const TipItem &item)
{
	return *the<GoodsCfg>().get(item.goods_id); // Tips are only filled for goods in the table.
}
// The first two digits of a goods id with eight digits contain the type of the goods, the fourth one their use.
int getUseDigit(const TipItem &item)
{
	// For the id 12345678 the division leaves 1234, and the remainder is the fourth digit, 4.
	return item.goods_id / 10000 % 10;
}

bool isSellable(const TipItem &item)
{
	return item.where == TipItem::inBag && getGoodsRow(item).can_sell == 1;
}
bool isComposable(const TipItem &item)
{
	// Goods can be composed if the table has a row for them. The place of the item isn't checked;
	// `isComposableInBag` adds that for materials.
	return the<ComposeCfg>().get(item.goods_id);
}

bool isRenameCard(const TipItem &item)
{
	return item.goods_id == CHANGE_PLAYER_NAME_BASE_GOODS_ID || item.goods_id == CHANGE_GUILD_NAME_BASE_GOODS_ID;
}
bool isUsable(const TipItem &item)
{
	constexpr int ANY = -1;
	// An entry matches by type and, unless its subtype is `ANY`, by subtype too. Entries without a
	// third value need no open function.
	constexpr struct {
		int type, subtype;
		int function = 0; // the game function that must be open; 0 for none
	} USABLE_GOODS[] = {
		{GoodType::eGiftBag, ANY},
		{GoodType::eVipTrailGoods, 12}, // VIP level on trial
		{GoodType::eVipTrailGoods, 19}, // no goods have this subtype yet
		{GoodType::eCardGoods, 45}, // a title
		{GoodType::eCardGoods, 7}, // a mount or wings
		{GoodType::eSacredWeaponGoods, 1}, // a weapon
		{GoodType::eVipTrailGoods, 24}, // a new name
		{GoodType::eGeneralGoods, ANY, FunctionIDS::General},
	};
	if(item.where != TipItem::inBag)
		return false;

	const GoodsRow &goods = getGoodsRow(item);
	// A matching entry whose function is closed doesn't end the search, since a later one may
	// still allow the goods.
	for(auto &usable : USABLE_GOODS) {
		const bool isSameKind = usable.type == goods.type && (usable.subtype == ANY || usable.subtype == goods.subtype);
		if(isSameKind && (!usable.function || the<RoleController>().is_function_open(usable.function)))
			return true;
	}
	return false;
}
bool isUsableAtOnce(const TipItem &item)
{
	// General goods and rename cards are left out because `use` handles them in other ways than
	// `use_goods`, the only call that `useAll` makes. A single piece needs no second button.
	return isUsable(item) && getGoodsRow(item).type != GoodType::eGeneralGoods && !isRenameCard(item) && item.num > 1;
}
void use(const TipItem &item)
{
	// Only the last branch uses up goods directly, one piece per tap. Rename cards need a name
	// from the player first.
	if(isRenameCard(item))
		ChangeNameUI::showDlg(DATA_GOODS_BRIEF{item.id, item.goods_id, 0, int16_t(item.num)});
	else if(getGoodsRow(item).type == GoodType::eGeneralGoods)
		the<GeneralController>().use_general_goods(getGoodsRow(item));
	else
		the<PackController>().use_goods(item.id, 1);
}
void useAll(const TipItem &item)
{
	the<PackController>().use_goods(item.id, item.num);
}
bool isDrawToken(const TipItem &item)
{
	return item.goods_id == DRAW_BREEZE10_GOODS_ID;
}
void openDraw(const TipItem &)
{
	goToFunction(FunctionIDS::Draw);
}

// Drawing and composing don't depend on where the item is, so these buttons can also appear for
// goods outside the bag. The other three require the bag.
constexpr TipAction<TipItem> GOODS_ACTIONS[] = {
	{"goodsTips.sell", isSellable, askToSell},
	{"goodsTips.use", isUsable, use, MAIN},
	{"goodsTips.use_all", isUsableAtOnce, useAll},
	{"goodsTips.draw", isDrawToken, openDraw, MAIN},
	{"Tips.material_compose", isComposable, openComposeScreen},
};

// Conditions for the buttons of materials, which are used for mounts and sacred weapons.
constexpr int MOUNT_FODDER_DIGIT = 5, WEAPON_SPIRIT_DIGIT = 2; // results of getUseDigit
bool isMountFood(const TipItem &item)
{
	return item.where == TipItem::inBag && getGoodsType(item.goods_id) == GoodType::eMountGoods;
}
// This and `raisesMounts` divide the mount goods in the bag between them: each item satisfies
// exactly one of the two.
bool trainsMounts(const TipItem &item)
{
	return isMountFood(item) && getUseDigit(item) == MOUNT_FODDER_DIGIT;
}
bool raisesMounts(const TipItem &item)
{
	return isMountFood(item) && getUseDigit(item) != MOUNT_FODDER_DIGIT;
}
bool isSacredMaterial(const TipItem &item)
{
	constexpr int FIRST_DIGITS = 8903;
	// Dropping the last four digits makes all ids from 89030000 to 89039999 match.
	return item.goods_id / 10000 == FIRST_DIGITS;
}
bool isForSacredWeapons(const TipItem &item)
{
	// The materials with details have 3 as their use digit, so without this exclusion those of
	// this type would also count as raising levels.
	return getGoodsType(item.goods_id) == GoodType::eSacredWeaponGoods && !isSacredMaterial(item);
}
bool raisesStars(const TipItem &item)
{
	return isForSacredWeapons(item) && getUseDigit(item) == WEAPON_SPIRIT_DIGIT;
}
bool raisesLevels(const TipItem &item)
{
	return isForSacredWeapons(item) && getUseDigit(item) != WEAPON_SPIRIT_DIGIT;
}
bool isComposableInBag(const TipItem &item)
{
	return item.where == TipItem::inBag && isComposable(item);
}
bool isFragment(const TipItem &item)
{
	// The open function is part of the condition, so the button is missing until then. Entries
	// with a function id leave that check to `runTipAction`, which answers a tap with a message.
	return item.where == TipItem::inBag && getGoodsRow(item).type == GoodType::eEquipFragment &&
		   the<RoleController>().is_function_open(FunctionIDS::StrengthenDecompose);
}
void openMounts(const TipItem &)
{
	goToFunction(FunctionIDS::Mount);
}
void openSacredWeapons(const TipItem &)
{
	goToFunction(FunctionIDS::SacredWeapon);
}
void openMaterialDetails(const TipItem &item)
{
	the<Screens>().show("SacredWeaponDetail", {.number = item.goods_id});
}

// `STAYS` keeps the tip on screen when the tap is refused because the function is closed. Two
// entries share the text for raising levels, but they never apply together, as one needs mount
// goods and the other goods for sacred weapons.
constexpr TipAction<TipItem> MATERIAL_ACTIONS[] = {
	{"goodsTips.sell", isSellable, askToSell},
	{"Tips.material_compose", isComposableInBag, openComposeScreen, SIDE, FunctionIDS::StrengthenCompose, STAYS},
	{"Tips.material_train", trainsMounts, openMounts, MAIN, FunctionIDS::Mount, STAYS},
	{"Tips.material_up_lv", raisesMounts, openMounts, MAIN, FunctionIDS::Mount, STAYS},
	{"Tips.material_details", isSacredMaterial, openMaterialDetails, MAIN, FunctionIDS::SacredWeapon, STAYS},
	{"Tips.material_up_star", raisesStars, openSacredWeapons, MAIN, FunctionIDS::SacredWeapon, STAYS},
	{"Tips.material_up_lv", raisesLevels, openSacredWeapons, MAIN, FunctionIDS::SacredWeapon, STAYS},
	{"equiptips.decompose_equip", isFragment, openDecomposeScreen},
};
}

void fillGoodsTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;
	showGoodsHeader(tip, *goods);
	tip.setLabelText("ttfDesc", goods->intro);
	if(isInTown())
		addActionButtons(tip, GOODS_ACTIONS, item);
}

void fillMaterialTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;
	showGoodsHeader(tip, *goods);
	tip.setLabelText("ttfDesc", goods->intro);
	tip.setLabelText("ttfSource", formatGoodsSources(goods->type));
	// While the screen "SacredWeaponBagUI" exists, materials show their texts without buttons.
	if(isInTown() && !the<Screens>().findScreen("SacredWeaponBagUI"))
		addActionButtons(tip, MATERIAL_ACTIONS, item);
}

std::string formatGoodsSources(int goodsType)
{
	const GoodsSources *row = the<TipsCfg>().getGoodsSourceCfgByType(goodsType);
	if(!row)
		return "";

	std::string lines;
	for(int i = 0; i < std::ssize(row->sources); i++) {
		// The break goes before each line except the first, so the text doesn't end with an empty
		// line. The numbers start at 1.
		if(i > 0)
			lines += "\n";
		lines += fillPlaceholders("%d、%s", {i + 1, row->sources[i]});
	}
	return lines;
}
