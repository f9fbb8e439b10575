/*
 * Turns the weapon's forging step into a list of slots, and draws one slot in a list cell.
 * Positions count from 1, so the slot at index 0 holds the stone whose cell is 1. The slots
 * contain copies of the stones, so the list has to be made again after the stones change.
 */
#include "features/weapon/WeaponSlots.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/MultiLang.h"
#include "features/weapon/WeaponController.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/ListItem.h"
#include "ui/widgets/Palette.h"

// A limit in case the table contains a wrong number. The best weapon has far fewer slots.
static constexpr int MOST_SLOTS = 40;

std::vector<WeaponSlot> listWeaponSlots()
{
	const auto &weapon = the<WeaponController>();
	const WeaponRow *currentStep = weapon.getForgeRow(), *nextStep = weapon.getForgeRow(1);
	const int openSlots = currentStep ? std::min(currentStep->inlay_num, MOST_SLOTS) : 0;
	const int slotsAfterNextStep = nextStep ? std::min(nextStep->inlay_num, MOST_SLOTS) : 0;

	std::vector<WeaponSlot> slots;
	for(int position = 1; position <= openSlots; position++) {
		const DATA_WEAPON_STONE *stone = weapon.get_load_stone_by_cell(position);
		slots.push_back({stone ? std::optional(*stone) : std::nullopt});
	}
	// If 3 slots are open and the next step has 5, this adds positions 4 and 5 as locked slots.
	// Without a next step the limit is 0, so the loop doesn't run and the null pointer isn't used.
	for(int position = std::ssize(slots) + 1; position <= slotsAfterNextStep; position++)
		slots.push_back({{}, nextStep->forge_step});
	return slots;
}

void renderWeaponSlot(ListItem &cell, const WeaponSlot &slot)
{
	constexpr float MAX_FRAME_SIZE = 66, LEFT_MARGIN = 8, GAP = 10;
	// The frame takes 86% of the cell's height, but at most 66. In a cell of height 50 it is 43
	// wide with its centre at 29.5, and the labels are placed at 61.
	const float frameSize = std::min(MAX_FRAME_SIZE, cell.height() * 0.86f);
	const float frameX = LEFT_MARGIN + frameSize / 2, textX = frameX + frameSize / 2 + GAP;

	Layout &form = cell.load("ui/weapon/slot_item");
	form.node<Sprite>("sprSlot").setFrame(slot.isLocked() ? "common_wupingkuang.png" : "common_wupingkuangk.png");
	form.node<Sprite>("sprSlot").stretchTo({frameSize, frameSize});
	for(const char *picture : {"sprSlot", "sprStone"})
		form.node(picture).setX(frameX);
	for(const char *label : {"ttfName", "ttfLevel", "ttfHint"})
		form.node(label).setX(textX);

	// A locked slot has no stone either, so it must be handled before the empty slot, which
	// invites the player to insert one.
	if(slot.isLocked())
		return form.node<Label>("ttfHint").setText(text("weapon.unlock_at_lv", slot.open_forge_step));
	if(!slot.stone) {
		form.node("sprStone").addNew<Sprite>("common_zhandouli+.png");
		return form.node<Label>("ttfHint").setText(text("weapon.click_to_load"));
	}

	const int goodsId = slot.stone->goods_id;
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	form.node("sprStone").add(createGood(goodsId, {frameSize * 1.1f, frameSize * 1.1f}));
	// If the goods have no table row, the name gets the colour of quality 0.
	writeInQualityColor(form.node<Label>("ttfName"), getGoodName(goodsId), goods ? goods->color : 0);
	form.node<Label>("ttfLevel").setText(levelText(slot.stone->lv));
}
