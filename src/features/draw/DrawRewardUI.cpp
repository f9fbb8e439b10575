/*
 * Shows the prizes of a draw at once: a single prize in a node of its own, several in a grid of
 * five by two that scrolls from the eleventh prize on.
 */
#include "features/draw/DrawRewardUI.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

void DrawRewardUI::initUI()
{
	constexpr int COLUMNS = 5, ROWS = 2;
	constexpr float ICON_SIZE = 85, NORMAL_ICON_SIZE = 80;
	node("nodeSingleReward").setVisible(isSingle);
	node("nodeReward").setVisible(!isSingle);
	// Without this check for prizes, prizes[0] would read from an empty list.
	if(isSingle && !prizes.empty()) {
		showGoodTips({prizes[0]}, node("nodeSingleReward"));
		return;
	}

	auto &list = List<RewardItem>::createIn(node("nodeReward"), {.repeat_x = COLUMNS,
																 .repeat_y = ROWS,
																 .direction = DIRECTION_VERTICAL,
																 .enable_scroll = prizes.size() > COLUMNS * ROWS,
																 .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &prize) {
		showGoodTips({prize}, cell).front()->setScale(ICON_SIZE / NORMAL_ICON_SIZE);
	};
	list.set_data(prizes);
}
