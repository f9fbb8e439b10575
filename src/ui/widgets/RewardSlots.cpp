/*
 * Rebuilds the whole row on each call, so old icons don't pile up; items after the fourth are not
 * shown.
 */
#include "ui/widgets/RewardSlots.h"
#include "ui/Icons.h"

void showRewardSlots(Node &place, const RewardItems &items)
{
	constexpr int SLOTS = 4;
	constexpr float SLOT_DISTANCE = 94;
	place.removeChildren();
	for(int i = 0; i < SLOTS; i++) {
		auto &slot = place.addNew<Node>();
		// The centres lie at 47, 141, 235 and 329.
		slot.setPosition((i + 0.5f) * SLOT_DISTANCE, 0);
		if(i < int(items.size()))
			showGoodTips({items[i]}, slot);
		else
			slot.add(createEmptyIcon({.frame = GoodIconType::eRect}));
	}
}
