/*
 * Shows the possible random rewards of a barrier as a grid, with the icons first and empty frames
 * after them. The rewards come from the controller's barrier info.
 */
#include "features/expedition/ExpeditionRewardUI.h"
#include "features/expedition/ExpeditionController.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

void ExpeditionRewardUI::initUI()
{
	using MaybeItem = std::optional<RewardItem>;
	constexpr int COLUMNS = 4, ROWS = 5, CELLS_PER_PAGE = COLUMNS * ROWS;
	std::vector<MaybeItem> cells;
	for(auto &item : expedition().get_barrier_info(barrier).rand_rewards)
		cells.emplace_back(item);
	// Seven rewards get 13 empty cells, 23 rewards get 17, and no rewards still give a full page
	// of 20.
	while(cells.empty() || cells.size() % CELLS_PER_PAGE != 0)
		cells.emplace_back(); // fill the last page

	auto &list = List<MaybeItem>::createIn(node("nodeList"), {.repeat_x = COLUMNS,
															  .repeat_y = ROWS,
															  .direction = DIRECTION_VERTICAL,
															  .enable_click = false,
															  .align_page = true});
	list.renderItemHandler = [](ListItem &cell, const MaybeItem &item) {
		if(item)
			showGoodTips({*item}, cell);
		else
			cell.add(createEmptyIcon({.frame = GoodIconType::eRect}));
	};
	list.set_data(std::move(cells));
}
