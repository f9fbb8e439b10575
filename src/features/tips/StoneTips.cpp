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
#include "ui/AlertManager.h"
#include "ui/CombatPower.h"
#include "ui/Screens.h"

namespace {
bool isBag(const TipItem &item)
{
	return item.where == TipItem::inBag;
}
bool isComposable(const TipItem &item)
{
	return isBag(item) && the<ComposeCfg>().get(item.goods_id);
}
bool isWorkshopClosed(const TipItem &)
{
	return !the<Screens>().current("EquipUI");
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

void toInlay(const TipItem &)
{
	toWorkshop(EquipTab::TabInlay, 0);
}
void replace(const TipItem &item)
{
	the<EquipController>().replaceInlaidJade(item.equipPart, item.hole);
}
void upgrade(const TipItem &item)
{
	the<EquipController>().upgradeInlaidJade(item.equipPart, item.hole);
}
void detach(const TipItem &item)
{
	const auto detaches = [part = item.equipPart, hole = item.hole] {
		the<EquipController>().detach_jade_stone(part, hole);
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
	{"stoneTips.compose", isComposable, composeFromTip, SIDE, FunctionIDS::StrengthenCompose},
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

// What an inlaid stone costs to raise, or what the stone brings.
void showPrice(Tip &tip, const TipItem &item, const GoodsRow &goods)
{
	const bool raises = isUpgradeable(item);
	tip.write("labelCurrencyTitle", text(raises ? "stoneTips.upgrade" : "goodsTips.sell") + "：");
	tip.write("labelCurrency",
			  std::to_string(raises ? the<ComposeCfg>().get(item.goods_id)->currency_num : goods.sell_price));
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
	tip.write("ttfPower", "+" + numberText(count_ba_attr_power(row->ba_type, row->ba_value)));
	tip.write("ttfExp", fill("%d/%d", {stone.exp, row->exp_limit}));
	tip.write("ttfAttrType", getBaTypeStr(row->ba_type) + "：");
	tip.write("ttfAttrValue", std::to_string(row->ba_value));
	tip.write("ttfDesc", goods->intro);
	addActions(tip, WEAPON_STONE, what);
}
