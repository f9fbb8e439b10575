#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "features/activity/Prizes.h"
#include "features/role/RoleController.h"
#include "features/wing/WingController.h"
#include "scene/Dress.h"
#include "ui/NodeTools.h"
#include "ui/Screens.h"

// Event pages that show the rewards for a recharge and lead to the recharge screen.
namespace {
// Shows how the hero would look with wings.
void showWinged(Node &place)
{
	constexpr int LIGHT = 54, WING = 1;
	constexpr float SIZE = 1.3f;
	place.add(SceneEffect::create(LIGHT), -1);
	const auto hero = createHeroFigure();
	hero->setGraphScale(SIZE);
	place.add(hero);
	the<WingController>().load_wing(*hero, WING);
}

void leadToRecharge(Layout &form, const char *handler)
{
	onClick(form, handler, [] { the<Screens>().show("RechargeUI"); });
}

int firstPrizeGlowQuality(const RewardItem &, int place)
{
	return place == 1 ? GoodQuality::PURPLE : 0;
}
}

// After a merge of game servers, players can get the reward for the first recharge a second time.
void showFirstRecharge(ActivityPage &page)
{
	const bool again = page.act.act_temp_id == ActivityKind::mergedFirstRecharge;
	const auto &tiers = page.act.act_reward_infos;
	page.setSubtitle(page.about.desc);
	Layout &form = page.addLayout(again ? "ui/showActivities/mergeSerItem" : "ui/showActivities/activityItemFirst");
	if(!again)
		showWinged(form.node("nodeRoleShow"));
	if(!tiers.empty())
		showPrizes(form.node("nodeRewardShow"), tiers.front().rewards,
				   {.columns = again ? 4 : 2, .centred = again, .getGlowQuality = firstPrizeGlowQuality});
	form.node("sprFirstHaveGet")
		.setVisible(again ? !tiers.empty() && tierState(tiers.front()) == TierState::claimed
						  : the<RoleController>().hasRecharge());
	leadToRecharge(form, "onGoRecharge");
}

void showMonthCard(ActivityPage &page)
{
	page.setSubtitle(page.about.desc);
	leadToRecharge(page.addLayout("ui/showActivities/activityItemMonth"), "onGoYueka");
}
