/*
 * Makes the four slots tappable and shows the equipped skills in them. The constructor adds the
 * buttons once; refresh() redraws names and icons and has to be called after each change of the
 * slots.
 */
#include "features/skill/SkillSlots.h"
#include "config/tables/SkillCfg.h"
#include "engine/Controls.h"
#include "features/skill/SkillController.h"
#include "features/skill/SkillIcons.h"

namespace {
constexpr int SLOTS = 4;
}

SkillSlots::SkillSlots(Node &place, const std::function<void(int)> &onTapped) : place(place)
{
	constexpr Size BUTTON_SIZE{88, 88};
	for(int slot = 1; slot <= SLOTS; slot++) {
		auto &button = place.requireChild(slot).addNew<MenuItem>();
		button.setAnchor({0.5f, 0.5f});
		button.setSize(BUTTON_SIZE);
		// The slot is captured by value, because the loop variable is gone when the tap comes.
		button.onTap = [onTapped, slot](int, MenuItem &) { onTapped(slot); };
	}
}

Node *SkillSlots::findSlot(int slot) const
{
	return place.findChild(slot);
}

void SkillSlots::refresh()
{
	constexpr int NAME_TAG = 1, ICON_TAG = 2;
	for(int slot = 1; slot <= SLOTS; slot++) {
		const SkillInfo *skill = the<SkillController>().get_skill_info_by_seq(slot);
		const SkillRow *row = skill ? the<SkillCfg>().get(skill->id) : nullptr;
		Node &slotNode = place.requireChild(slot);
		slotNode.requireChild<Label>(NAME_TAG).setText(row ? row->name : "");

		Node &icon = slotNode.requireChild(ICON_TAG);
		// An empty slot never reaches showSkillIcon(), so the icon of the previous skill must be
		// removed here.
		icon.removeChildren();
		if(skill)
			showSkillIcon(icon, skill->id);
	}
}
