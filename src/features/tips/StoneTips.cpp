/*
 * Fills the tips for jade stones and weapon stones, and lists the suit that a weapon stone belongs
 * to. Actions on an inlaid jade stone find it by the equipment's cell and the hole, and they check
 * the hole again when they run, because it may have changed since the tip was filled. Weapon
 * stones instead bring their own handlers, and a button exists only for a handler that is set.
 * Jade buttons are limited to the town; those of weapon stones are not.
 */
#include "config/tables/ComposeCfg.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/MultiLang.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipRules.h"
#include "features/tips/Tip.h"
#include "features/tips/TipKinds.h"
#include "features/tips/TipWays.h"
#include "features/weapon/WeaponController.h"
#include "ui/AlertManager.h"
#include "ui/CombatPower.h"
#include "ui/Icons.h"
#include "ui/Screens.h"
#include "ui/widgets/Palette.h"

namespace {
bool isInBag(const TipItem &item)
{
	return item.where == TipItem::inBag;
}
bool isComposableHere(const TipItem &item)
{
	return isInBag(item) && the<ComposeCfg>().get(item.goods_id);
}
bool isWorkshopClosed(const TipItem &)
{
	return !the<Screens>().findScreen("EquipUI");
}
bool isInlaid(const TipItem &item)
{
	return item.where == TipItem::inlaid;
}
bool isReplaceable(const TipItem &item)
{
	return isInlaid(item) && isInlaidJadeCanBeReplace(item.goods_id);
}
bool isUpgradeable(const TipItem &item)
{
	return isInlaid(item) && isInlaidJadeCanBeUpgrade(item.goods_id);
}

// A late reply may have put another stone into the hole since the tip opened, and that stone could cost more.
bool isStillThere(const TipItem &stone)
{
	const DATA_GOODS_BRIEF *worn = the<EquipController>().get_load_equip_by_cell(stone.equipPart);
	if(!worn || !worn->equip_info)
		return false;
	const auto &holes = worn->equip_info->hole_infos;
	// `hole` counts from 1. The range is checked before indexing because the equipment worn now
	// may have fewer holes than before. Another stone with the same goods id passes.
	return stone.hole >= 1 && stone.hole <= std::ssize(holes) && holes[stone.hole - 1].base_goods_id == stone.goods_id;
}

void openInlayTab(const TipItem &)
{
	openEquipScreen(EquipTab::TabInlay);
}
void replace(const TipItem &item)
{
	// If the stone has changed, the tap does nothing.
	if(isStillThere(item))
		the<EquipController>().replaceInlaidJade(item.equipPart, item.hole);
}
void upgrade(const TipItem &item)
{
	if(isStillThere(item))
		the<EquipController>().upgradeInlaidJade(item.equipPart, item.hole);
}
void detach(const TipItem &item)
{
	// Holds a copy of the item, since the alert may be answered after the tip is gone. The check
	// is inside, so it runs when the stone is detached and not when the question is asked.
	const auto detachNow = [item] {
		if(isStillThere(item))
			the<EquipController>().detach_jade_stone(item.equipPart, item.hole);
	};
	const InlayCostRow *cost = the<EquipPartCfg>().getEquipInlayCost(get_jade_stone_level(item.goods_id));
	// A missing cost row counts as free, and then the stone is detached without a question.
	const bool isFree = !cost || cost->detach_cost <= 0;
	if(isFree)
		return detachNow();

	// A currency other than gold is named as coins.
	const bool costsGold = cost->detach_cost_type == CurrencyType::eGold;
	const std::string currency = text(costsGold ? "common.gold" : "common.coin");
	showAlert(AlertOKCancel{.content = text("equip.detach_jade_stone_confirm", cost->detach_cost, currency),
							.okCallback = detachNow});
}

// Selling and composing need a stone in the bag, the last three entries an inlaid one. The entry
// for inlaying depends only on whether the screen "EquipUI" is there, not on the place of the
// stone.
constexpr TipAction<TipItem> JADE_ACTIONS[] = {
	{"goodsTips.sell", isInBag, askToSell},
	{"stoneTips.compose", isComposableHere, openComposeScreen, SIDE, FunctionIDS::StrengthenCompose},
	{"stoneTips.inlay", isWorkshopClosed, openInlayTab, MAIN, FunctionIDS::StrengthenInlay},
	{"stoneTips.replace", isReplaceable, replace},
	{"stoneTips.upgrade", isUpgradeable, upgrade},
	{"stoneTips.unload", isInlaid, detach},
};

// The member is a template argument, so one function serves several handlers and still takes just
// the stone, like the other conditions.
template <std::function<void()> TipWeaponStone::*handler> bool hasHandler(const TipWeaponStone &stone)
{
	return bool(stone.*handler);
}
// Calling an empty `std::function` throws, so each entry that uses this must have a condition that
// requires the same handler.
template <std::function<void()> TipWeaponStone::*handler> void callHandler(const TipWeaponStone &stone)
{
	(stone.*handler)();
}
// Locking and unlocking share one handler, and the state of the stone selects which of the two
// buttons is shown. Without the handler there is neither.
bool isLockable(const TipWeaponStone &stone)
{
	return stone.lockUnlockHandler && !stone.stone.is_locked;
}
bool isUnlockable(const TipWeaponStone &stone)
{
	return stone.lockUnlockHandler && stone.stone.is_locked;
}

constexpr TipAction<TipWeaponStone> WEAPON_STONE_ACTIONS[] = {
	{"weapon.upgrade", hasHandler<&TipWeaponStone::upgradeHandler>, callHandler<&TipWeaponStone::upgradeHandler>},
	{"weapon.load_stone", hasHandler<&TipWeaponStone::loadHandler>, callHandler<&TipWeaponStone::loadHandler>, MAIN},
	{"weapon.lock", isLockable, callHandler<&TipWeaponStone::lockUnlockHandler>},
	{"weapon.unlock", isUnlockable, callHandler<&TipWeaponStone::lockUnlockHandler>},
};

struct SuitEntry {
	std::string text;
	bool isActive; // whether the player's weapon has this member or bonus
};

// Lists the members or the bonuses of a suit in two columns. Active entries are green.
void showSuitEntries(Node &parent, float width, const std::vector<SuitEntry> &entries)
{
	constexpr float ROW_HEIGHT = 22;
	constexpr int COLUMNS = 2;
	// Rounds up, so an odd number of entries leaves the last place empty.
	const size_t rows = (entries.size() + COLUMNS - 1) / COLUMNS;
	parent.setSize({width, rows * ROW_HEIGHT});
	for(size_t i = 0; i < entries.size(); i++) {
		const size_t row = i / COLUMNS, column = i % COLUMNS;
		auto &label = parent.addNew<Label>(entries[i].text, TextStyle{.size = 15});
		label.setColor(colorOnDarkBackground(entries[i].isActive ? Color::GREEN : Color::GRAY));
		label.setAnchor({0, 0.5f});
		// Row 0 is at the top. With 3 entries and a width of 300, the node is 44 high: the first
		// two entries are at y = 33 with x = 0 and 150, the third at x = 0 and y = 11.
		label.setPosition(column * width / COLUMNS, (rows - row - 0.5f) * ROW_HEIGHT);
	}
}

// The price of upgrading an inlaid stone, or else the selling price.
void showPrice(Tip &tip, const TipItem &item, const GoodsRow &goods)
{
	const char *title = "goodsTips.sell";
	int price = goods.sell_price;
	int currency = RewardType::eCoin;
	// Null if the stone isn't inlaid, can't be upgraded or has no row, and then the selling price
	// set above stays.
	const ComposeRow *upgrade = isUpgradeable(item) ? the<ComposeCfg>().get(item.goods_id) : nullptr;
	if(upgrade) {
		title = "stoneTips.upgrade";
		price = upgrade->currency_num;
		currency = upgrade->currency_type;
	}

	tip.setLabelText("labelCurrencyTitle", text(title) + "：");
	tip.setLabelText("labelCurrency", std::to_string(price));
	auto &icon = tip.node<Sprite>("sprCurrency");
	// The size has to be read before the frame changes, so that the new picture can be stretched
	// to the place meant for it.
	const Size iconSize = icon.size();
	icon.setFrame(getCurrencySpriteFrameName(currency));
	icon.stretchTo(iconSize);
}
}

void fillStoneTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;

	showGoodsHeader(tip, *goods);
	tip.setLabelText("ttfPower", std::to_string(get_equip_power(goods->id)));
	const auto attributes = the<GoodsCfg>().get_goods_battle_attribute(goods->id);
	// Only the first attribute is shown. Without one, the labels keep what the layout gave them.
	if(!attributes.empty()) {
		const auto &[attribute, value] = *attributes.begin();
		tip.setLabelText("ttfAttribute", getBaTypeStr(attribute) + "：");
		tip.setLabelText("ttfValue", std::to_string(value));
	}

	tip.setLabelText("ttfDesc", goods->intro);
	tip.setLabelText("ttfSource", formatGoodsSources(goods->type));
	showPrice(tip, item, *goods);
	if(isInTown())
		addActionButtons(tip, JADE_ACTIONS, item);
}

void fillWeaponStoneTip(Tip &tip, const TipWeaponStone &what)
{
	const DATA_WEAPON_STONE &stone = what.stone;
	const GoodsRow *goods = the<GoodsCfg>().get(stone.goods_id);
	// A level below 1 is looked up as level 1.
	const WeaponStoneRow *row = the<WeaponCfg>().get_weapon_stone(stone.goods_id, std::max<int>(1, stone.lv));
	if(!goods || !row)
		return;
	showGoodsHeader(tip, *goods);
	tip.setLabelText("ttfName", row->name);
	tip.setLabelText("ttfPower", "+" + numberToText(count_ba_attr_power(row->ba_type, row->ba_value)));
	tip.setLabelText("ttfExp", fillPlaceholders("%d/%d", {stone.exp, row->exp_limit}));
	tip.setLabelText("ttfAttrType", getBaTypeStr(row->ba_type) + "：");
	tip.setLabelText("ttfAttrValue", std::to_string(row->ba_value));
	tip.setLabelText("ttfDesc", goods->intro);
	// Added outside the town too; the handlers in `what` decide which buttons appear.
	addActionButtons(tip, WEAPON_STONE_ACTIONS, what);
}

void showWeaponStoneSuit(Tip &tip, int goodsId)
{
	const WeaponStoneSuitRow *suit = get_suit_conf(goodsId);
	if(!suit)
		return;

	// Members and bonuses are both marked from the same loaded stones, so the two lists agree.
	const auto &loadedStones = the<WeaponController>().getLoadedStones();
	std::vector<SuitEntry> members, bonuses;
	for(auto &member : generate_suit_name_list_view_data(*suit, loadedStones))
		members.push_back({member.name, member.loaded});
	for(auto &bonus : generate_suit_attr_list_view_data(*suit, loadedStones)) {
		const std::string gain = fillPlaceholders("(%d%s) %s + %d", {bonus.suit_num, text("weapon.suit_item"),
																	 getBaTypeStr(bonus.gain.type), bonus.gain.value});
		bonuses.push_back({gain, bonus.loaded});
	}

	tip.setLabelText("ttfSuitName", suit->name);
	showSuitEntries(tip.node("suitNameListBG"), tip.getContentWidth(), members);
	showSuitEntries(tip.node("suitAttrListBG"), tip.getContentWidth(), bonuses);
}
