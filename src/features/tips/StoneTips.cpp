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
bool isBag(const TipItem &item)
{
	return item.where == TipItem::inBag;
}
bool isComposableHere(const TipItem &item)
{
	return isBag(item) && the<ComposeCfg>().get(item.goods_id);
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
	return stone.hole >= 1 && stone.hole <= std::ssize(holes) &&
		   holes[stone.hole - 1].base_goods_id == stone.goods_id;
}

void toInlay(const TipItem &)
{
	toWorkshop(EquipTab::TabInlay, 0);
}
void replace(const TipItem &item)
{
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
	const auto detaches = [item] {
		if(isStillThere(item))
			the<EquipController>().detach_jade_stone(item.equipPart, item.hole);
	};
	const InlayCostRow *cost = the<EquipPartCfg>().getEquipInlayCost(get_jade_stone_level(item.goods_id));
	if(!cost || cost->detach_cost <= 0)
		return detaches();
	const bool gold = cost->detach_cost_type == CurrencyType::eGold;
	showAlert(AlertOKCancel{.content = text("equip.detach_jade_stone_confirm", cost->detach_cost,
											text(gold ? "common.gold" : "common.coin")),
							.okCallback = detaches});
}

constexpr TipAction<TipItem> JADE[] = {
	{"goodsTips.sell", isBag, sellFromTip},
	{"stoneTips.compose", isComposableHere, composeFromTip, SIDE, FunctionIDS::StrengthenCompose},
	{"stoneTips.inlay", isWorkshopClosed, toInlay, MAIN, FunctionIDS::StrengthenInlay},
	{"stoneTips.replace", isReplaceable, replace},
	{"stoneTips.upgrade", isUpgradeable, upgrade},
	{"stoneTips.unload", isInlaid, detach},
};

template <std::function<void()> TipWeaponStone::*handler> bool has(const TipWeaponStone &stone)
{
	return bool(stone.*handler);
}
template <std::function<void()> TipWeaponStone::*handler> void call(const TipWeaponStone &stone)
{
	(stone.*handler)();
}
bool isLockable(const TipWeaponStone &stone)
{
	return stone.lockUnlockHandler && !stone.stone.is_locked;
}
bool isUnlockable(const TipWeaponStone &stone)
{
	return stone.lockUnlockHandler && stone.stone.is_locked;
}

constexpr TipAction<TipWeaponStone> WEAPON_STONE[] = {
	{"weapon.upgrade", has<&TipWeaponStone::upgradeHandler>, call<&TipWeaponStone::upgradeHandler>},
	{"weapon.load_stone", has<&TipWeaponStone::loadHandler>, call<&TipWeaponStone::loadHandler>, MAIN},
	{"weapon.lock", isLockable, call<&TipWeaponStone::lockUnlockHandler>},
	{"weapon.unlock", isUnlockable, call<&TipWeaponStone::lockUnlockHandler>},
};

// Shows two entries per row, and highlights those that the player's weapon has.
void showWords(Node &place, float width, const std::vector<std::pair<std::string, bool>> &words)
{
	constexpr float ROW = 22;
	const size_t rows = (words.size() + 1) / 2;
	place.setSize({width, rows * ROW});
	for(size_t i = 0; i < words.size(); i++) {
		auto &label = place.addNew<Label>(words[i].first, TextStyle{.size = 15});
		label.setColor(colorOnInk(words[i].second ? Color::GREEN : Color::GRAY));
		label.setAnchor({0, 0.5f});
		label.setPosition(i % 2 * width / 2, (rows - i / 2 - 0.5f) * ROW);
	}
}

// The price of upgrading an inlaid stone, or else the selling price.
void showPrice(Tip &tip, const TipItem &item, const GoodsRow &goods)
{
	const ComposeRow *rule = isUpgradeable(item) ? the<ComposeCfg>().get(item.goods_id) : nullptr;
	tip.write("labelCurrencyTitle", text(rule ? "stoneTips.upgrade" : "goodsTips.sell") + "：");
	tip.write("labelCurrency", std::to_string(rule ? rule->currency_num : goods.sell_price));
	auto &picture = tip.node<Sprite>("sprCurrency");
	const Size size = picture.size();
	picture.setFrame(getCurrencySpriteFrameName(rule ? rule->currency_type : int(RewardType::eCoin)));
	picture.stretchTo(size);
}
}

void fillStoneTip(Tip &tip, const TipItem &item)
{
	const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id);
	if(!goods)
		return;
	headTip(tip, *goods);
	tip.write("ttfPower", std::to_string(get_equip_power(goods->id)));
	const auto attributes = the<GoodsCfg>().get_goods_battle_attribute(goods->id);
	if(!attributes.empty()) {
		const auto &[attribute, value] = *attributes.begin();
		tip.write("ttfAttribute", getBaTypeStr(attribute) + "：");
		tip.write("ttfValue", std::to_string(value));
	}
	tip.write("ttfDesc", goods->intro);
	tip.write("ttfSource", sourceLines(goods->type));
	showPrice(tip, item, *goods);
	if(isInTown())
		addActions(tip, JADE, item);
}

void fillWeaponStoneTip(Tip &tip, const TipWeaponStone &what)
{
	const DATA_WEAPON_STONE &stone = what.stone;
	const GoodsRow *goods = the<GoodsCfg>().get(stone.goods_id);
	const WeaponStoneRow *row = the<WeaponCfg>().get_weapon_stone(stone.goods_id, std::max<int>(1, stone.lv));
	if(!goods || !row)
		return;
	headTip(tip, *goods);
	tip.write("ttfName", row->name);
	tip.write("ttfPower", "+" + numberToText(count_ba_attr_power(row->ba_type, row->ba_value)));
	tip.write("ttfExp", fill("%d/%d", {stone.exp, row->exp_limit}));
	tip.write("ttfAttrType", getBaTypeStr(row->ba_type) + "：");
	tip.write("ttfAttrValue", std::to_string(row->ba_value));
	tip.write("ttfDesc", goods->intro);
	addActions(tip, WEAPON_STONE, what);
}

void showWeaponStoneSuit(Tip &tip, int stone)
{
	const WeaponStoneSuitRow *suit = get_suit_conf(stone);
	if(!suit)
		return;
	const auto &loaded = the<WeaponController>().getLoadedStones();
	std::vector<std::pair<std::string, bool>> members, bonuses;
	for(auto &member : generate_suit_name_list_view_data(*suit, loaded))
		members.emplace_back(member.name, member.loaded);
	for(auto &bonus : generate_suit_attr_list_view_data(*suit, loaded))
		bonuses.emplace_back(fill("(%d%s) %s + %d", {bonus.suit_num, text("weapon.suit_item"),
													 getBaTypeStr(bonus.gain.type), bonus.gain.value}),
							 bonus.loaded);
	tip.write("ttfSuitName", suit->name);
	showWords(tip.node("suitNameListBG"), tip.width(), members);
	showWords(tip.node("suitAttrListBG"), tip.width(), bonuses);
}
