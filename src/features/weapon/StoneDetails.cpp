/*
 * Describes one stone on the stone screen, or clears the description if there is none. `show()`
 * rebuilds everything: the name and picture, the level with its attribute, and the suit.
 * `showLevel()` can also be called alone, which updates the numbers without creating the picture
 * again. The suit's lists compare its members and bonuses with the stones that are loaded in the
 * weapon at the time of the call.
 */
#include "features/weapon/StoneDetails.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/MultiLang.h"
#include "features/weapon/WeaponController.h"
#include "ui/CombatPower.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Screen.h"
#include "ui/widgets/Palette.h"

namespace {
void addSuitLine(ListItem &cell, const std::string &content, bool isLoaded)
{
	auto &label = cell.addNew<Label>(content, 15);
	label.setColor(colorOnDarkBackground(isLoaded ? Color::GREEN : Color::GRAY));
	label.setAnchor({0, 0.5f});
	// Leaves a margin of 6 at the left edge, counted from the middle of the cell: a width of 160
	// gives 6 - 80 = -74.
	label.setX(6 - cell.width() / 2);
}

std::string describeBonus(const SuitBonus &bonus)
{
	return fillPlaceholders(
		"(%d%s) %s + %d", {bonus.suit_num, text("weapon.suit_item"), getBaTypeStr(bonus.gain.type), bonus.gain.value});
}
}

Rgb getStoneColor(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	// Goods that aren't in the table get the color of quality 0.
	return colorOnDarkBackground(getRGBColorByQuality(goods ? goods->color : 0));
}

StoneDetails::StoneDetails(const DialogUI &screen)
	: screen(screen),
	  members(List<SuitMember>::createIn(
		  screen.node("nodeMembers"), {.repeat_x = 4, .repeat_y = 2, .enable_scroll = false, .enable_click = false})),
	  bonuses(List<SuitBonus>::createIn(screen.node("nodeBonuses"),
										{.repeat_x = 2, .repeat_y = 3, .enable_scroll = false, .enable_click = false}))
{
	members.renderItemHandler = [](ListItem &cell, auto &member) { addSuitLine(cell, member.name, member.loaded); };
	bonuses.renderItemHandler = [](ListItem &cell, auto &bonus) {
		addSuitLine(cell, describeBonus(bonus), bonus.loaded);
	};
}

void StoneDetails::show(const std::optional<DATA_WEAPON_STONE> &stone)
{
	screen.node("nodeStone").setVisible(stone.has_value());
	// `showName()` adds a new picture on each call, so the old one has to go first or the pictures
	// would pile up.
	screen.node("sprStone").removeChildren();
	screen.node<Label>("ttfName").setText("");
	if(!stone)
		return showSuit(nullptr);

	showName(*stone);
	showLevel(*stone);
	// A stone without a suit gives null here, which `showSuit()` takes as the order to empty its
	// lists.
	showSuit(get_suit_conf(stone->goods_id));
}

void StoneDetails::showName(const DATA_WEAPON_STONE &stone)
{
	constexpr float PICTURE_SIZE = 110;
	screen.node("sprStone").add(createGood(stone.goods_id, {PICTURE_SIZE, PICTURE_SIZE}));
	auto &name = screen.node<Label>("ttfName");
	name.setText(getGoodName(stone.goods_id));
	name.setColor(getStoneColor(stone.goods_id));

	const GoodsRow *goods = the<GoodsCfg>().get(stone.goods_id);
	const std::string qualityName = text("common.color_" + std::to_string(goods ? goods->color : 0));
	auto &quality = screen.node<Label>("ttfQuality");
	quality.setText(text("equiptips.stone_quality", qualityName));
	quality.setColor(getStoneColor(stone.goods_id));
}

void StoneDetails::showLevel(const DATA_WEAPON_STONE &stone)
{
	constexpr float BAR_WIDTH = 200, BAR_HEIGHT = 14;
	const WeaponStoneRow *row = getStoneLevelRow(stone);
	const int requiredExp = row ? row->exp_limit : 0;
	// The cast keeps the fraction, which a division of integers would lose. 30 of 120 points give
	// 0.25 and a bar 50 wide. Surplus points are capped at 1, and a missing row or a limit of 0
	// shows a full bar.
	const float share = requiredExp > 0 ? std::min(1.f, float(stone.exp) / requiredExp) : 1;
	screen.node<Label>("ttfLevel").setText(levelText(stone.lv));
	screen.node<Label>("ttfExp").setText(fillPlaceholders("%d/%d", {stone.exp, requiredExp}));
	screen.node("sprExp").setSize({BAR_WIDTH * share, BAR_HEIGHT});
	screen.node("sprExp").setVisible(share > 0);

	// Without a row these stay empty and are still written to the labels, so that no values of the
	// previous stone remain.
	std::string attribute, value, power;
	if(row) {
		attribute = getBaTypeStr(row->ba_type) + ":";
		value = std::to_string(row->ba_value);
		power = fillPlaceholders("+%d", {int(count_ba_attr_power(row->ba_type, row->ba_value))});
	}
	screen.node<Label>("ttfAttr").setText(attribute);
	screen.node<Label>("ttfAttrValue").setText(value);
	screen.node<Label>("ttfPower").setText(power);
}

void StoneDetails::showSuit(const WeaponStoneSuitRow *suit)
{
	screen.node<Label>("ttfSuit").setText(suit ? suit->name : "");
	// Both lists have to be emptied, or they would go on showing the previous stone's suit.
	if(!suit) {
		members.set_data({});
		bonuses.set_data({});
		return;
	}
	const auto &loadedStones = the<WeaponController>().getLoadedStones();
	members.set_data(generate_suit_name_list_view_data(*suit, loadedStones));
	bonuses.set_data(generate_suit_attr_list_view_data(*suit, loadedStones));
}
