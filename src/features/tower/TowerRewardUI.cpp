#include "features/tower/TowerRewardUI.h"
#include "features/tower/TowerController.h"
#include "ui/Icons.h"

std::vector<int> TowerRewardUI::onPullData()
{
	the<TowerController>().requestTowerInfo();
	return replyCommandNumbers<SCMD12541>();
}

void TowerRewardUI::initUI()
{
	onButton("onConfirm", [this] {
		the<TowerController>().getSweepReward();
		hideDlg();
	});
}

void TowerRewardUI::refresh()
{
	constexpr int PLACES = 8;
	const auto &all = the<TowerController>().getTowerInfo().total_rewards;
	for(int i = 0; i < PLACES; i++) {
		Node &place = node("nodeReward" + std::to_string(i + 1));
		place.removeChildren();
		if(i < std::ssize(all))
			showGoodTips({all[i]}, place);
	}
}
