/*
 * Draws the jade stone holes of one worn item and handles taps on them. show() works out the state
 * of each hole, compares it with the one in `shown`, and passes differences to redrawHole(), which
 * clears the hole and fills it again. A tap on a stone opens its tips; a tap on an empty hole
 * leads to the choice of a stone, or to a hint if the bag has none that fits.
 */
#include "features/equip/InlayPanel.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Log.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipInlayUI.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/pack/PackController.h"
#include "ui/CombatPower.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"

namespace {
constexpr float STONE_ICON = 84;

std::string getName(const char *prefix, int hole)
{
	return prefix + std::to_string(hole);
}
}

InlayPanel::InlayPanel(EquipUI &workshop) : workshop(workshop)
{
	workshop.on("onBtnOneKeyComposeAllJade", [] { the<EquipController>().queryOneKeyComposeAllJadeNeedMoney(); });
}

// Only redraws holes that have changed, since the player may be pressing another hole when a reply arrives.
void InlayPanel::show(int newCell)
{
	cell = newCell;
	firstToFill = 0;
	const DATA_GOODS_BRIEF *item = getWornEquip(cell);
	const GoodsRow *goods = item ? the<GoodsCfg>().get(item->goods_id) : nullptr;
	const EquipPartRow *part = the<EquipPartCfg>().get(cell);
	// With 0 open holes, the loop below never touches `item` or `part`, either of which may be
	// null here.
	const int openHoles = goods && part ? getStoneOpenHoldNum(goods->color) : 0;

	// Counting down leaves the lowest fillable hole in firstToFill: if 2 and 4 can be filled, 4 is
	// stored first and then replaced by 2.
	for(int hole = MAX_EQUIP_INLAY_HOLE; hole >= MIN_EQUIP_INLAY_HOLE; hole--) {
		Hole newState;
		if(hole <= openHoles) {
			const auto &holes = item->equip_info->hole_infos;
			// The item may have fewer entries than open holes. With two entries, hole 3 counts as
			// empty, and so does a hole with a negative id.
			const int stone = hole <= std::ssize(holes) ? std::max(0, holes[hole - 1].base_goods_id) : 0;
			const bool canInlay = checkEquipHoldCanbeInlaid(cell, hole, stone);
			newState = {cell, part->holeTypes[hole - 1], stone, stone && canInlay};
			if(!stone && canInlay)
				firstToFill = hole;
		}

		// A hole seen for the first time is compared with a default Hole, so one that doesn't
		// exist needs no drawing. The cell is part of the comparison, so open holes are redrawn
		// when another item is selected.
		const bool hasChanged = newState != shown[hole];
		shown[hole] = newState;
		if(hasChanged)
			redrawHole(hole, newState);
	}
}

void InlayPanel::redrawHole(int hole, const Hole &state)
{
	workshop.node(getName("nodeHole", hole)).removeChildren();
	workshop.node<Label>(getName("ttfHole", hole)).setText("");
	if(state.stone)
		showStone(hole, state.stone, state.canImprove);
	else if(state.cell)
		showEmptyHole(hole, state.stoneType);
}

void InlayPanel::showStone(int hole, int stone, bool canImprove)
{
	Node &place = workshop.node(getName("nodeHole", hole));
	const auto icon = createGoodIcon(stone, {.size = {STONE_ICON, STONE_ICON}});
	place.add(icon);
	for(auto &[type, value] : the<GoodsCfg>().get_goods_battle_attribute(stone))
		workshop.node<Label>(getName("ttfHole", hole)).setText(getBaTypeStr(type) + "+" + std::to_string(value));
	if(canImprove)
		place.addNew<Sprite>("commonnew_lvsejiantou.png").setPosition(STONE_ICON * 0.4f, -STONE_ICON * 0.35f);
	// The icon holds this handler, so the handler takes a plain pointer; an owning one would make
	// the icon keep itself alive.
	Button::addClickHandler(*icon, [this, hole, stone, icon = icon.get()] {
		the<TipsManager>().showTips(TipsType::eStone, TipItem::createInlaidStone(stone, cell, hole), *icon);
	});
}

void InlayPanel::showEmptyHole(int hole, int stoneType)
{
	Node &place = workshop.node(getName("nodeHole", hole));
	auto &frame = place.addNew<Sprite>("common_tubiaokuang.png");
	frame.stretchTo({STONE_ICON, STONE_ICON});

	const std::string pictureName = getStoneBaseFrameName(stoneType);
	// Without a picture, the hole keeps its bare frame and gets neither the plus sign nor a tap
	// handler.
	if(pictureName.empty())
		return cclog("no picture for jade stones of the type %d", stoneType);
	auto &picture = place.addNew<Sprite>(pictureName);
	picture.stretchTo({STONE_ICON * 0.8f, STONE_ICON * 0.8f});
	picture.setOpacity(110); // faint, because there is no stone yet

	place.addNew<Sprite>("common_zhandouli+.png");
	Button::addClickHandler(frame, [this, hole, stoneType] { openStoneDialog(hole, stoneType); });
}

void InlayPanel::openStoneDialog(int hole, int stoneType)
{
	const auto stones = the<PackController>().getGoodsListByType(GoodType::eStone);
	// The bag is searched at the time of the tap, as its stones may have changed since the hole
	// was drawn. Only the type matters here, not the level.
	const bool hasFittingStone = std::any_of(
		stones.begin(), stones.end(), [&](auto *stone) { return get_jade_stone_type(stone->goods_id) == stoneType; });
	if(hasFittingStone)
		EquipInlayUI::showDlg(InlayWish{cell, hole, stoneType});
	else
		showLackOfResCfgAlert(GoodType::eStone);
}

Node *InlayPanel::getHoleForGuide() const
{
	return firstToFill ? workshop.find(getName("nodeHole", firstToFill)) : nullptr;
}
