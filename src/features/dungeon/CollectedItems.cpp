/*
 * Appends new items at the end, so that the reported ones form the front of the list.
 */
#include "features/dungeon/CollectedItems.h"
#include <utility>

void CollectedItems::clear()
{
	items.clear();
	reportedCount = 0;
}

std::vector<DATA_REWARD_ITEM> CollectedItems::toMessageItems() const
{
	std::vector<DATA_REWARD_ITEM> messageItems;
	for(auto &item : items)
		messageItems.push_back({uint8_t(item.type), item.num, item.goods_id});
	return messageItems;
}

void CollectedItems::replaceReported(const std::vector<DATA_REWARD_ITEM> &extraRewards)
{
	// With 3 of 5 items reported, the last 2 stay. The reset count keeps a second reply from
	// erasing more.
	items.erase(items.begin(), items.begin() + std::exchange(reportedCount, 0));
	for(auto &reward : extraRewards)
		items.push_back({reward});
}
