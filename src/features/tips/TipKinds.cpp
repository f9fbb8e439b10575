#include "features/tips/TipKinds.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "features/tips/Tip.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Portraits.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr Size FACE{72, 72};

void fillText(Tip &tip, const TipText &what)
{
	if(tip.node("nodeIcon").children().empty()) { // Without a picture the text uses its space.
		constexpr float LINE = 28;
		const float below = what.quality.empty() ? 0 : LINE;
		tip.node("ttfName").setPosition(0, below + LINE / 2);
		tip.node("ttfQuality").setPosition(0, LINE / 2);
		tip.node("ui/tips/head").setSize({tip.width(), below + LINE});
	}
	tip.write("ttfName", what.name);
	tip.write("ttfQuality", what.quality);
	tip.write("ttfDesc", what.desc);
}

// A description without buttons.
void fillAboutTip(Tip &tip, const TipItem &item)
{
	if(const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id)) {
		headTip(tip, *goods);
		tip.write("ttfDesc", goods->intro);
	} else if(item.type != RewardType::eGoods) {
		tip.node("nodeIcon").add(createCurrencyIcon(item.type, {.size = FACE}));
		fillText(tip, {translateRewardItemToString({item.type, item.num}), fill("× %d", {item.num})});
	}
}

void fillAbout(Tip &tip, const TipData &what)
{
	if(const auto *item = std::get_if<TipItem>(&what))
		fillAboutTip(tip, *item);
	else
		fillText(tip, std::get<TipText>(what));
}

std::string currencyWords(int type)
{
	constexpr std::pair<int, const char *> WORDS[] = {
		{RewardType::eVitality, "binglue"},	   {RewardType::eGold, "gold"}, {RewardType::eCoin, "coin"},
		{RewardType::eExperience, "lilian"},   {RewardType::eExp, "exp"},	{RewardType::eFightingSpirit, "zhanhun"},
		{RewardType::eGuildDonate, "banggong"}};
	for(auto &[known, word] : WORDS)
		if(known == type)
			return text(std::string("Tips.currency_type_") + word);
	return text("Tips.currency_type_" + std::to_string(type));
}

void fillCurrencyTip(Tip &tip, const TipItem &item)
{
	tip.node("nodeIcon").add(createCurrencyIcon(item.type, {.size = FACE}));
	tip.write("ttfName", text("currency_type_" + std::to_string(item.type)));
	tip.write("ttfDesc", fill("× %d", {item.num}));
	tip.write("ttfMoreDesc", currencyWords(item.type));
}

// Shows the text of the next level, since skills count their stars from 0. Lists at most six lines of effects.
void fillSkillTip(Tip &tip, const TipSkill &what)
{
	if(!what.skill)
		return;
	constexpr int MOST_EFFECTS = 6;
	int lines = 0;
	if(const auto icon = getSkillIcon(what.skill->id))
		tip.node("nodeIcon").add(icon);
	tip.write("ttfName", what.skill->name);
	tip.node("ttfLoaded").setVisible(what.isLoaded);
	tip.write("ttfSkillLv", text("multiCopy.level_tip", what.level));
	const auto level = what.skill->levels.find(what.level + 1);
	tip.write("ttfSkillDesc", level == what.skill->levels.end() ? "" : level->second.desc);
	std::string effects;
	for(auto &effect : split(what.skill->desc, "#"))
		if(std::exchange(lines, lines + 1) < MOST_EFFECTS)
			effects += (effects.empty() ? "" : "\n") + effect;
	tip.write("ttfEffects", effects);
}

void fillMountSkillTip(Tip &tip, const TipMountSkill &what)
{
	tip.write("ttfName", what.skill);
	tip.write("ttfDesc", what.skill_desc);
}

void fillTrialBarrierTip(Tip &tip, const TipTrialBarrier &what)
{
	tip.write("ttfBarrierName", what.barrier_name);
	tip.write("ttfRewardDesc", what.reward_desc);
	tip.write("ttfOpenDaysDesc", what.open_days_desc);
}

void holdNode(Tip &tip, const std::shared_ptr<Node> &drawn)
{
	if(drawn)
		tip.hold(drawn);
}

// Throws if the caller has passed another kind of data than `fill` takes.
template <class Data, void (*fill)(Tip &, const Data &)> void with(Tip &tip, const TipData &what)
{
	fill(tip, std::get<Data>(what));
}

// A weapon stone that is given only by its goods id is shown at level 1.
template <bool withSuit> void fillWeaponStone(Tip &tip, const TipData &what)
{
	const auto *item = std::get_if<TipItem>(&what);
	const TipWeaponStone stone =
		item ? TipWeaponStone{{.goods_id = item->goods_id, .lv = 1}} : std::get<TipWeaponStone>(what);
	fillWeaponStoneTip(tip, stone);
	if(withSuit)
		showWeaponStoneSuit(tip, stone.stone.goods_id);
}

constexpr TipKind KINDS[] = {
	{TipsType::eStone, "ui/tips/stone", with<TipItem, fillStoneTip>},
	{TipsType::eWeaponStoneNormal, "ui/tips/weapon_stone_upgrade", fillWeaponStone<false>},
	{TipsType::eWeaponStoneUpgrade, "ui/tips/weapon_stone_upgrade", fillWeaponStone<true>},
	{TipsType::eWeaponStoneUpgradeNosuit, "ui/tips/weapon_stone_upgrade", fillWeaponStone<false>},
	{TipsType::eGoodsGeneral, "ui/tips/goods_general", with<TipItem, fillGoodsTip>},
	{TipsType::eEquip, "ui/tips/equip", with<TipItem, fillEquipTip>},
	{TipsType::eFriendPopup, "ui/friend/friendItemClick", with<PlayerCard, fillFriendPopup>},
	{TipsType::about, "ui/tips/about_tips", fillAbout},
	{TipsType::eCurrencyExp, "ui/tips/currency_exp", with<TipItem, fillCurrencyTip>},
	{TipsType::eSkill, "ui/tips/skill", with<TipSkill, fillSkillTip>},
	{TipsType::eMaterial, "ui/tips/material", with<TipItem, fillMaterialTip>},
	{TipsType::eFriend, "ui/tips/haoyou", with<PlayerCard, fillPlayerTip>},
	{TipsType::eCustom, nullptr, with<std::shared_ptr<Node>, holdNode>},
	{TipsType::eTrailBarrier, "ui/tips/trial_barrier_tips", with<TipTrialBarrier, fillTrialBarrierTip>},
	{TipsType::eMountSkill, "ui/tips/mount_skill", with<TipMountSkill, fillMountSkillTip>},
	{TipsType::eMountEquip, "ui/tips/mountEquip", with<TipItem, fillMountEquipTip>},
};
}

const TipKind *tipKind(TipsType::Value kind)
{
	const auto it = std::find_if(std::begin(KINDS), std::end(KINDS), [&](auto &row) { return row.kind == kind; });
	return it == std::end(KINDS) ? nullptr : it;
}

void headTip(Tip &tip, const GoodsRow &goods)
{
	const Rgb color = colorOnInk(getRGBColorByQuality(goods.color));
	tip.node("nodeIcon").add(createGoodIcon(goods.id, {.size = FACE}));
	tip.write("ttfName", goods.goods_name);
	tip.write("ttfQuality", text("equiptips.stone_quality", text("common.color_" + std::to_string(goods.color))));
	tip.node("ttfName").setColor(color);
	tip.node("ttfQuality").setColor(color);
}
