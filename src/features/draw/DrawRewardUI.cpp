#include "features/draw/DrawRewardUI.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

void DrawRewardUI::initUI()
{
	constexpr int COLUMNS = 5, ROWS = 2;
	constexpr float SIZE = 85, USUAL = 80;
	node("nodeSingleReward").setVisible(single);
	node("nodeReward").setVisible(!single);
	if(single && !prizes.empty())
		return void(showGoodTips({prizes[0]}, node("nodeSingleReward")));
	auto &list = List<RewardItem>::createIn(node("nodeReward"), {.repeat_x = COLUMNS,
																 .repeat_y = ROWS,
																 .direction = DIRECTION_VERTICAL,
																 .enable_scroll = prizes.size() > COLUMNS * ROWS,
																 .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &prize) {
		showGoodTips({prize}, cell).front()->setScale(SIZE / USUAL);
	};
	list.set_data(prizes);
}
