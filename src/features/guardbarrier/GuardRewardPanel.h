#pragma once
#include "core/Event.h"
#include "engine/Layout.h"

// A panel in the fight: the current wave, and the rewards for the previous ones.
class GuardRewardPanel : public Node {
public:
	GuardRewardPanel();

private:
	void refresh();

	const std::shared_ptr<Layout> panel;
	Subscription rewardSubscription;
};
