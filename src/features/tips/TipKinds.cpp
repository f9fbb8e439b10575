/*
 * Ties each kind of tip to a layout and to the function that fills it. A caller gets a row from
 * `findTipKind`, builds the panel from its layout and passes the data to `initUI`. `fillWith`
 * takes the expected type out of the variant, while `fillAbout` and `fillWeaponStone` accept two
 * types. The fill functions address labels and nodes by name, so these names have to match the
 * layout in the same row of `KINDS`.
 */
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
constexpr Size TIP_ICON_SIZE{72, 72};

// An icon has to be in "nodeIcon" before this call, because the position of the texts depends on
// whether that node has children.
void fillText(Tip &tip, const TipText &what)
{
	const bool hasIcon = !tip.node("nodeIcon").children().empty();
	if(!hasIcon) { // the text uses the space of the icon
		constexpr float LINE_HEIGHT = 28;
		// Without a quality, the head is 28 high and the name is centred at 14. With one, the head
		// is 56 high, the name moves up to 42 and the quality takes the line at 14.
		const float qualityHeight = what.quality.empty() ? 0 : LINE_HEIGHT;
		tip.node("ttfName").setPosition(0, qualityHeight + LINE_HEIGHT / 2);
		tip.node("ttfQuality").setPosition(0, LINE_HEIGHT / 2);
		tip.node("ui/tips/head").setSize({tip.getContentWidth(), qualityHeight + LINE_HEIGHT});
	}
	tip.setLabelText("ttfName", what.name);
	tip.setLabelText("ttfQuality", what.quality);
	tip.setLabelText("ttfDesc", what.desc);
}

// A description without buttons.
void fillAboutTip(Tip &tip, const TipItem &item)
{
	// The goods table comes first, so a reward with a known goods id is described by its row
	// whatever its type is. Goods without a row leave the tip unfilled.
	if(const GoodsRow *goods = the<GoodsCfg>().get(item.goods_id)) {
		showGoodsHeader(tip, *goods);
		tip.setLabelText("ttfDesc", goods->intro);
	} else if(item.type != RewardType::eGoods) {
		tip.node("nodeIcon").add(createCurrencyIcon(item.type, {.size = TIP_ICON_SIZE}));
		// The icon is added first, so `fillText` keeps the positions from the layout. The quality
		// isn't given here and stays empty.
		fillText(tip, {translateRewardItemToString({item.type, item.num}), fillPlaceholders("× %d", {item.num})});
	}
}

void fillAbout(Tip &tip, const TipData &what)
{
	// Data that is neither an item nor a text makes `std::get` throw.
	if(const auto *item = std::get_if<TipItem>(&what))
		fillAboutTip(tip, *item);
	else
		fillText(tip, std::get<TipText>(what));
}

std::string getCurrencyDescription(int type)
{
	// These types have a key with a word, such as "Tips.currency_type_gold". Any other type gets a
	// key with its number: 42, if it isn't listed, would give "Tips.currency_type_42".
	constexpr std::pair<int, const char *> KEYS[] = {
		{RewardType::eVitality, "binglue"},	   {RewardType::eGold, "gold"}, {RewardType::eCoin, "coin"},
		{RewardType::eExperience, "lilian"},   {RewardType::eExp, "exp"},	{RewardType::eFightingSpirit, "zhanhun"},
		{RewardType::eGuildDonate, "banggong"}};
	for(auto &[currency, key] : KEYS)
		if(currency == type)
			return text(std::string("Tips.currency_type_") + key);
	return text("Tips.currency_type_" + std::to_string(type));
}

void fillCurrencyTip(Tip &tip, const TipItem &item)
{
	tip.node("nodeIcon").add(createCurrencyIcon(item.type, {.size = TIP_ICON_SIZE}));
	tip.setLabelText("ttfName", text("currency_type_" + std::to_string(item.type)));
	tip.setLabelText("ttfDesc", fillPlaceholders("× %d", {item.num}));
	tip.setLabelText("ttfMoreDesc", getCurrencyDescription(item.type));
}

void fillSkillTip(Tip &tip, const TipSkill &what)
{
	// Without a skill the labels keep what the layout contains.
	if(!what.skill)
		return;
	if(const auto icon = getSkillIcon(what.skill->id))
		tip.node("nodeIcon").add(icon);
	tip.setLabelText("ttfName", what.skill->name);
	tip.node("ttfLoaded").setVisible(what.isLoaded);
	tip.setLabelText("ttfSkillLv", text("multiCopy.level_tip", what.level));

	// `what.level` is a number of stars. In the table, a skill with 0 stars has level 1.
	const auto levelRow = what.skill->levels.find(what.level + 1);
	// For 3 stars this is the row of level 4. The highest level has no successor in the table, so
	// the iterator has to be checked before it is used.
	tip.setLabelText("ttfSkillDesc", levelRow == what.skill->levels.end() ? "" : levelRow->second.desc);

	// The description holds effects separated by "#": "a#b#c" becomes three lines. Parts after the
	// sixth are dropped.
	constexpr size_t MAX_EFFECTS = 6;
	const auto effects = split(what.skill->desc, "#");
	std::string effectLines;
	for(size_t i = 0; i < effects.size() && i < MAX_EFFECTS; i++) {
		// Testing the text instead of the index avoids blank lines at the top if the first parts
		// are empty.
		if(!effectLines.empty())
			effectLines += "\n";
		effectLines += effects[i];
	}
	tip.setLabelText("ttfEffects", effectLines);
}

void fillMountSkillTip(Tip &tip, const TipMountSkill &what)
{
	tip.setLabelText("ttfName", what.skill);
	tip.setLabelText("ttfDesc", what.skill_desc);
}

void fillTrialBarrierTip(Tip &tip, const TipTrialBarrier &what)
{
	tip.setLabelText("ttfBarrierName", what.barrier_name);
	tip.setLabelText("ttfRewardDesc", what.reward_desc);
	tip.setLabelText("ttfOpenDaysDesc", what.open_days_desc);
}

void showNode(Tip &tip, const std::shared_ptr<Node> &content)
{
	// A null node is accepted and leaves the tip without this content.
	if(content)
		tip.setContent(content);
}

// Throws if the caller has passed another kind of data than `fill` takes.
template <class Data, void (*fill)(Tip &, const Data &)> void fillWith(Tip &tip, const TipData &what)
{
	// `fill` is a template argument, not a parameter, so each instance has the plain signature
	// that `TipKind::initUI` needs and can stand in a constexpr table.
	fill(tip, std::get<Data>(what));
}

// A weapon stone that is given only by its goods id is shown at level 1.
template <bool withSuit> void fillWeaponStone(Tip &tip, const TipData &what)
{
	// For a plain item the handlers stay empty, so the tip gets no buttons for them.
	TipWeaponStone stone;
	if(const auto *item = std::get_if<TipItem>(&what))
		stone.stone = {.goods_id = item->goods_id, .lv = 1};
	else
		stone = std::get<TipWeaponStone>(what);
	fillWeaponStoneTip(tip, stone);
	if(withSuit)
		showWeaponStoneSuit(tip, stone.stone.goods_id);
}

// The weapon stone kinds share one layout and differ only in whether the suit is shown. `eCustom`
// has no layout, since its data is the panel itself. If a kind were listed twice, only its first
// row would be used.
constexpr TipKind KINDS[] = {
	{TipsType::eStone, "ui/tips/stone", fillWith<TipItem, fillStoneTip>},
	{TipsType::eWeaponStoneNormal, "ui/tips/weapon_stone_upgrade", fillWeaponStone<false>},
	{TipsType::eWeaponStoneUpgrade, "ui/tips/weapon_stone_upgrade", fillWeaponStone<true>},
	{TipsType::eWeaponStoneUpgradeNosuit, "ui/tips/weapon_stone_upgrade", fillWeaponStone<false>},
	{TipsType::eGoodsGeneral, "ui/tips/goods_general", fillWith<TipItem, fillGoodsTip>},
	{TipsType::eEquip, "ui/tips/equip", fillWith<TipItem, fillEquipTip>},
	{TipsType::eFriendPopup, "ui/friend/friendItemClick", fillWith<PlayerCard, fillFriendPopup>},
	{TipsType::about, "ui/tips/about_tips", fillAbout},
	{TipsType::eCurrencyExp, "ui/tips/currency_exp", fillWith<TipItem, fillCurrencyTip>},
	{TipsType::eSkill, "ui/tips/skill", fillWith<TipSkill, fillSkillTip>},
	{TipsType::eMaterial, "ui/tips/material", fillWith<TipItem, fillMaterialTip>},
	{TipsType::eFriend, "ui/tips/haoyou", fillWith<PlayerCard, fillPlayerTip>},
	{TipsType::eCustom, nullptr, fillWith<std::shared_ptr<Node>, showNode>},
	{TipsType::eTrailBarrier, "ui/tips/trial_barrier_tips", fillWith<TipTrialBarrier, fillTrialBarrierTip>},
	{TipsType::eMountSkill, "ui/tips/mount_skill", fillWith<TipMountSkill, fillMountSkillTip>},
	{TipsType::eMountEquip, "ui/tips/mountEquip", fillWith<TipItem, fillMountEquipTip>},
};
}

// The result points into the static table, so it stays valid and nobody has to free it.
const TipKind *findTipKind(TipsType::Value kind)
{
	const auto it = std::find_if(std::begin(KINDS), std::end(KINDS), [&](auto &row) { return row.kind == kind; });
	return it == std::end(KINDS) ? nullptr : it;
}

// Adds an icon on each call, so call it once per tip; a second call would put another icon into
// the same node.
void showGoodsHeader(Tip &tip, const GoodsRow &goods)
{
	const Rgb color = colorOnDarkBackground(getRGBColorByQuality(goods.color));
	tip.node("nodeIcon").add(createGoodIcon(goods.id, {.size = TIP_ICON_SIZE}));
	tip.setLabelText("ttfName", goods.goods_name);
	// Goods of color 3 take the word from "common.color_3", which is then passed to the text for
	// the whole line.
	tip.setLabelText("ttfQuality",
					 text("equiptips.stone_quality", text("common.color_" + std::to_string(goods.color))));
	tip.node("ttfName").setColor(color);
	tip.node("ttfQuality").setColor(color);
}
