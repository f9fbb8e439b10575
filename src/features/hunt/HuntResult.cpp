#include "features/hunt/HuntResult.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/HuntCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/hunt/HuntController.h"
#include "features/hunt/HuntEntrance.h"
#include "ui/Icons.h"
#include "ui/Portraits.h"
#include "ui/widgets/List.h"

std::vector<int> HuntResult::onPullData()
{
	if(the<HuntController>().get_round_points() <= 0)
		return {}; // nothing to tell
	the<HuntController>().end_game();
	return awaits<SCMD13214>();
}

void HuntResult::initUI()
{
	constexpr int RAYS = 63;
	constexpr float RAYS_SCALE = 1.5f;
	const auto &hunt = the<HuntController>();
	onButton("onClose", [] { HuntEntrance::showDlg(); });
	node<Label>("ttfScore").setText(std::to_string(hunt.get_round_points()) + text("hunt.score"));
	node<Label>("ttfHighestScore").setText(std::to_string(hunt.getInfo().max_points) + text("hunt.score"));
	const auto rays = SceneEffect::create(RAYS, {.removes = false});
	rays->setScale(RAYS_SCALE);
	node("nodeEffect").add(rays);
	if(const auto half = createMainRoleHalf())
		node("nodeRoleHalf").add(half);
	auto &list = List<RewardItem>::in(node("nodeRewards"), {.repeat_x = 4, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(RewardItems(the<HuntCfg>().getRewardByPoint(hunt.get_round_points(), ground)));
}
