#include "features/expedition/ExpeditionRewardUI.h"
#include "features/expedition/ExpeditionController.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

void ExpeditionRewardUI::initUI()
{
	constexpr int ACROSS = 4, DOWN = 5;
	std::vector<std::optional<RewardItem>> cells;
	for(auto &item : the<ExpeditionController>().get_barrier_info(barrier).rand_rewards)
		cells.emplace_back(item);
	while(cells.empty() || cells.size() % (ACROSS * DOWN))
		cells.emplace_back(); // fill the last page
	auto &list = List<std::optional<RewardItem>>::createIn(node("nodeList"), {.repeat_x = ACROSS,
																			  .repeat_y = DOWN,
																			  .direction = DIRECTION_VERTICAL,
																			  .enable_click = false,
																			  .align_page = true});
	list.renderItemHandler = [](ListItem &cell, const std::optional<RewardItem> &item) {
		if(item)
			showGoodTips({*item}, cell);
		else
			cell.add(createEmptyIcon({.frame = GoodIconType::eRect}));
	};
	list.set_data(std::move(cells));
}
