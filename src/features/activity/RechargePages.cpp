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
void showHeroWithWings(Node &parent)
{
	constexpr int LIGHT_EFFECT = 54, WING_ID = 1;
	constexpr float HERO_SCALE = 1.3f;
	parent.add(SceneEffect::create(LIGHT_EFFECT), -1);
	const auto hero = createHeroFigure();
	hero->setGraphScale(HERO_SCALE);
	parent.add(hero);
	the<WingController>().load_wing(*hero, WING_ID);
}

void leadToRecharge(Layout &form, const char *handler)
{
	onClick(form, handler, [] { the<Screens>().show("RechargeUI"); });
}

int firstPrizeGlowQuality(const RewardItem &, int position)
{
	return position == 1 ? GoodQuality::PURPLE : 0;
}
}

// After a merge of game servers, players can get the reward for the first recharge a second time.
void showFirstRecharge(ActivityPage &page)
{
	const bool isAfterMerge = page.act.act_temp_id == ActivityKind::mergedFirstRecharge;
	page.setSubtitle(page.about.desc);
	Layout &form =
		page.addLayout(isAfterMerge ? "ui/showActivities/mergeSerItem" : "ui/showActivities/activityItemFirst");
	if(!isAfterMerge)
		showHeroWithWings(form.node("nodeRoleShow"));

	const auto &tiers = page.act.act_reward_infos;
	const ActivityTier *reward = tiers.empty() ? nullptr : &tiers.front();
	if(reward)
		showPrizes(form.node("nodeRewardShow"), reward->rewards,
				   {.columns = isAfterMerge ? 4 : 2, .centred = isAfterMerge, .getGlowQuality = firstPrizeGlowQuality});

	bool isClaimed;
	if(isAfterMerge)
		isClaimed = reward && tierState(*reward) == TierState::claimed;
	else
		isClaimed = the<RoleController>().hasRecharge();
	form.node("sprFirstHaveGet").setVisible(isClaimed);

	leadToRecharge(form, "onGoRecharge");
}

void showMonthCard(ActivityPage &page)
{
	page.setSubtitle(page.about.desc);
	leadToRecharge(page.addLayout("ui/showActivities/activityItemMonth"), "onGoYueka");
}
