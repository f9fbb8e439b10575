#pragma once
#include "core/Event.h"
#include "engine/Layout.h"

// In the fight: which wave the hero holds back, and what the others have brought.
class GuardRewardPanel : public Node {
public:
	GuardRewardPanel();

private:
	void refresh();

	const std::shared_ptr<Layout> panel;
	Subscription changes;
};
