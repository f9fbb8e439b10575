/*
 * Asks for the tower's state, shows its total rewards in a fixed row of nodes, and claims them on
 * confirmation.
 */
#include "features/tower/TowerRewardUI.h"
#include "features/tower/TowerController.h"
#include "ui/Icons.h"

std::vector<int> TowerRewardUI::onPullData()
{
	tower().requestTowerInfo();
	return replyCommandNumbers<TowerState>();
}

void TowerRewardUI::initUI()
{
	onButton("onConfirm", [this] {
		tower().getSweepReward();
		hideDlg();
	});
}

void TowerRewardUI::refresh()
{
	constexpr int REWARD_NODES = 8;
	const auto &rewards = tower().getTowerInfo().total_rewards;
	// The layout's nodes count from 1. With three rewards, nodeReward4 to nodeReward8 are emptied
	// and stay empty.
	for(int i = 0; i < REWARD_NODES; i++) {
		Node &rewardNode = node("nodeReward" + std::to_string(i + 1));
		rewardNode.removeChildren();
		if(i < std::ssize(rewards))
			showGoodTips({rewards[i]}, rewardNode);
	}
}
