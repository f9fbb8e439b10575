/*
 * Creates all icon sprites once, hidden, and then reuses them: each refresh hides them and fills
 * them from the first marker's row onwards.
 */
#include "hud/BuffIcons.h"
#include "battle/fighter/Obj.h"
#include "config/tables/SkillCfg.h"

BuffIcons::BuffIcons(std::initializer_list<Node *> markers, int direction)
{
	constexpr int ICONS_PER_ROW = 6;
	constexpr float ICON_DISTANCE = 48;
	the<Frames>().addSheet("images/skillIcons/buff");
	for(Node *marker : markers) {
		if(!marker)
			continue;
		for(int i = 0; i < ICONS_PER_ROW; i++) {
			auto &slot = marker->addNew<Sprite>();
			// With direction -1, the third icon is at -96.
			slot.setX(direction * i * ICON_DISTANCE);
			slot.setVisible(false);
			slots.push_back(&slot);
		}
	}
}

void BuffIcons::showBuffsOf(const Obj &fighter)
{
	hide();
	size_t usedSlots = 0;
	for(const SkillBuffRow *buff : fighter.buffs.activeBuffs()) {
		const FramePtr icon = the<Frames>().find(buff->icon);
		// A buff without a picture takes no slot, so it leaves no gap. Buffs beyond the last slot
		// aren't shown.
		if(!icon || usedSlots == slots.size())
			continue;
		slots[usedSlots]->setFrame(icon);
		slots[usedSlots]->setVisible(true);
		usedSlots++;
	}
}

void BuffIcons::hide()
{
	for(Sprite *slot : slots)
		slot->setVisible(false);
}
