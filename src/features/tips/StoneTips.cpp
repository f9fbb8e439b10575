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
	return stone.hole >= 1 && stone.hole <= std::ssize(holes) &&
		   holes[stone.hole - 1].base_goods_id == stone.goods_id;
}

void openInlayTab(const TipItem &)
{
	openEquipScreen(EquipTab::TabInlay, 0);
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
	{"goodsTips.sell", isInBag, askToSell},
	{"stoneTips.compose", isComposableHere, openComposeScreen, SIDE, FunctionIDS::StrengthenCompose},
	{"stoneTips.inlay", isWorkshopClosed, openInlayTab, MAIN, FunctionIDS::StrengthenInlay},
	{"stoneTips.replace", isReplaceable, replace},
	{"stoneTips.upgrade", isUpgradeable, upgrade},
	{"stoneTips.unload", isInlaid, detach},
};

template <std::function<void()> TipWeaponStone::*handler> bool hasHandler(const TipWeaponStone &stone)
{
	return bool(stone.*handler);
}
template <std::function<void()> TipWeaponStone::*handler> void callHandler(const TipWeaponStone &stone)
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
	{"weapon.upgrade", hasHandler<&TipWeaponStone::upgradeHandler>, callHandler<&TipWeaponStone::upgradeHandler>},
	{"weapon.load_stone", hasHandler<&TipWeaponStone::loadHandler>, callHandler<&TipWeaponStone::loadHandler>, MAIN},
	{"weapon.lock", isLockable, callHandler<&TipWeaponStone::lockUnlockHandler>},
	{"weapon.unlock", isUnlockable, callHandler<&TipWeaponStone::lockUnlockHandler>},
};

// Lists the members or the bonuses of a suit, two per row. Those that the player's weapon has are green.
void showEntries(Node &place, float width, const std::vector<std::pair<std::string, bool>> &words)
{
	constexpr float ROW = 22;
	const size_t rows = (words.size() + 1) / 2;
	place.setSize({width, rows * ROW});
	for(size_t i = 0; i < words.size(); i++) {
		auto &label = place.addNew<Label>(words[i].first, TextStyle{.size = 15});
		label.setColor(colorOnDarkBackground(words[i].second ? Color::GREEN : Color::GRAY));
		label.setAnchor({0, 0.5f});
		label.setPosition(i % 2 * width / 2, (rows - i / 2 - 0.5f) * ROW);
	}
}

// The price of upgrading an inlaid stone, or else the selling price.
void showPrice(Tip &tip, const TipItem &item, const GoodsRow &goods)
{
	const ComposeRow *rule = isUpgradeable(item) ? the<ComposeCfg>().get(item.goods_id) : nullptr;
	tip.setLabelText("labelCurrencyTitle", text(rule ? "stoneTips.upgrade" : "goodsTips.sell") + "：");
	tip.setLabelText("labelCurrency", std::to_string(rule ? rule->currency_num : goods.sell_price));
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
	showGoodsHeader(tip, *goods);
	tip.setLabelText("ttfPower", std::to_string(get_equip_power(goods->id)));
	const auto attributes = the<GoodsCfg>().get_goods_battle_attribute(goods->id);
	if(!attributes.empty()) {
		const auto &[attribute, value] = *attributes.begin();
		tip.setLabelText("ttfAttribute", getBaTypeStr(attribute) + "：");
		tip.setLabelText("ttfValue", std::to_string(value));
	}
	tip.setLabelText("ttfDesc", goods->intro);
	tip.setLabelText("ttfSource", formatGoodsSources(goods->type));
	showPrice(tip, item, *goods);
	if(isInTown())
		addActionButtons(tip, JADE, item);
}

void fillWeaponStoneTip(Tip &tip, const TipWeaponStone &what)
{
	const DATA_WEAPON_STONE &stone = what.stone;
	const GoodsRow *goods = the<GoodsCfg>().get(stone.goods_id);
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
	addActionButtons(tip, WEAPON_STONE, what);
}

void showWeaponStoneSuit(Tip &tip, int goodsId)
{
	const WeaponStoneSuitRow *suit = get_suit_conf(goodsId);
	if(!suit)
		return;
	const auto &loaded = the<WeaponController>().getLoadedStones();
	std::vector<std::pair<std::string, bool>> members, bonuses;
	for(auto &member : generate_suit_name_list_view_data(*suit, loaded))
		members.emplace_back(member.name, member.loaded);
	for(auto &bonus : generate_suit_attr_list_view_data(*suit, loaded))
		bonuses.emplace_back(fillPlaceholders("(%d%s) %s + %d", {bonus.suit_num, text("weapon.suit_item"),
																 getBaTypeStr(bonus.gain.type), bonus.gain.value}),
							 bonus.loaded);
	tip.setLabelText("ttfSuitName", suit->name);
	showEntries(tip.node("suitNameListBG"), tip.getContentWidth(), members);
	showEntries(tip.node("suitAttrListBG"), tip.getContentWidth(), bonuses);
}
