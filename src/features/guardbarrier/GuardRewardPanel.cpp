#include "features/guardbarrier/GuardRewardPanel.h"
#include "app/GameMgr.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "ui/Formats.h"
#include "ui/Icons.h"

// The panel's origin is the middle of the screen's lower edge. Its two groups are moved to the upper and the left edge.
GuardRewardPanel::GuardRewardPanel() : panel(Layout::load("ui/guardbarrier/yifudangguan"))
{
	add(panel->root());
	const Size screen = the<Theatre>().visibleSize();
	const float scale = the<GameMgr>().getScaleFactor();
	panel->node("nodeTop").setY(screen.height / scale);
	panel->node("nodeLeft").setX(-screen.width / 2 / scale);

	constexpr int JADE = 82050101; // its icon stands for all items
	panel->node("nodeGoods").add(createGood(JADE, {26, 26}));
	refresh();
	rewardSubscription = the<Event>().Register(GUARD_BARRIER_UPDATE_REWARD_INFO, [this] { refresh(); });
}

void GuardRewardPanel::refresh()
{
	const auto &run = the<GuardBarrierController>();
	panel->node<Label>("ttfWave").setText(text("guard_barrier.enemy_show", run.getCurrentWave()));

	std::map<int, int64_t> sums; // by reward type
	for(auto &item : run.getAccRewardItems())
		sums[item.type] += item.num;
	panel->node<Label>("ttfCoin").setText(format_currency_num(sums[RewardType::eCoin]));
	panel->node<Label>("ttfExp").setText(format_currency_num(sums[RewardType::eExperience]));
	panel->node<Label>("ttfGoods").setText(format_currency_num(sums[RewardType::eGoods]));
}
