/*
 * Fills two lists on the weapon screen: the slots with their stones, and the sums of the stones'
 * bonuses. The constructor only creates the lists and their handlers, so `refreshLoadStone()` has
 * to supply the data, and again whenever the loaded stones change. A tap on an unlocked slot leads
 * to the stone screen after a short pause.
 */
#include "features/weapon/LoadedStonesPanel.h"
#include "core/Format.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponStoneUI.h"
#include "ui/Formats.h"
#include "ui/Screen.h"
#include "ui/widgets/Palette.h"

static void renderBonus(ListItem &cell, const AttrValue &bonus)
{
	constexpr float LEFT_MARGIN = 12;
	auto &label = cell.addNew<Label>(fillPlaceholders("%s +%d", {getBaTypeStr(bonus.type), bonus.value}), 16);
	label.setColor(colorOnDarkBackground(Color::GREEN));
	label.setAnchor({0, 0.5f});
	// Positions count from the middle of the cell: a width of 200 puts the text at 12 - 100 = -88.
	label.setX(LEFT_MARGIN - cell.width() / 2);
}

LoadedStonesPanel::LoadedStonesPanel(const DialogUI &screen)
	: screen(screen),
	  slots(List<WeaponSlot>::createIn(screen.node("nodeSlots"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL})),
	  bonuses(List<AttrValue>::createIn(
		  screen.node("nodeTotals"),
		  {.repeat_y = 7, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false}))
{
	slots.renderItemHandler = renderWeaponSlot;
	slots.clickItemHandler = [this](const WeaponSlot &slot, ListTap tap) {
		if(!slot.isLocked())
			openStoneScreenSoon(tap.cell.get_cell_id());
	};
	bonuses.renderItemHandler = renderBonus;
}

// The player sees first that the tapped slot is marked.
void LoadedStonesPanel::openStoneScreenSoon(int slot)
{
	constexpr double PAUSE_SECONDS = 0.2;
	const auto open = [this, slot] {
		if(screen.isBuilt()) // not while the weapon screen closes
			WeaponStoneUI::showDlg(slot);
	};
	slots.run(sequence(wait(PAUSE_SECONDS), call(open)));
}

void LoadedStonesPanel::refreshLoadStone()
{
	slots.set_data(listWeaponSlots());

	std::vector<AttrValue> totals;
	// Stones with the same attribute share one line, since the sums are grouped by type.
	for(auto &[type, value] : sumStoneBonuses(the<WeaponController>().getLoadedStones()))
		totals.push_back({type, value});
	bonuses.set_data(std::move(totals));
}
