#include "scene/TownArrival.h"
#include "engine/Theatre.h"
#include "features/friend/FriendController.h"
#include "features/guide/GuideManager.h"
#include "features/pack/PackController.h"
#include "features/reward/WelfareUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "features/team/TeamRoom.h"
#include "features/wing/WingController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/News.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
bool isGuided()
{
	return the<GuideManager>().getCurGuideInfo().guide != 0;
}

std::shared_ptr<Node> greet()
{
	if(isGuided() || !the<Game>().isTown())
		return nullptr;
	if(the<RewardController>().getTotalRewardNum() > 0)
		WelfareUI::showDlg({.number = RewardController::DAILY, .record = FirstArrival()});
	else
		the<Screens>().showIfEntered("ShowActivities");
	return nullptr;
}

// Behind what has newly opened: that closes every screen, a moment after the HUD stands.
void greetSoon()
{
	constexpr double A_MOMENT = 0.3;
	the<News>().tell(News::greeting, {greet, [from = the<Theatre>().time() + A_MOMENT] {
										  return the<Theatre>().time() > from && the<UIMgr>().getShowingDlgs().empty();
									  }});
}

bool hasToDeliver()
{
	return !isGuided() && the<TaskController>().isCompleteNewTask();
}

// Who came back there first puts into the weapon what he has found.
bool isAtSacredWeapons()
{
	return the<Screens>().current("SacredWeaponUI");
}

// The talk would close his screen, or part him from his team.
bool staysThere()
{
	return isAtSacredWeapons() || standsWithTeam();
}

void deliverTask()
{
	if(!staysThere())
		return the<TaskController>().goDeliverTask();
	const auto deliver = [] {
		if(the<Game>().isTown() && hasToDeliver())
			the<TaskController>().goDeliverTask();
		return nullptr;
	};
	the<News>().tell(News::greeting, {deliver, [] { return !staysThere() && the<UIMgr>().getShowingDlgs().empty(); }});
}
}

void arriveInTown(bool firstTime)
{
	auto &guides = the<GuideManager>();
	guides.arriveInTown();
	the<SacredWeaponController>().check_return_to_ui();
	the<FriendController>().check_pending_recommend();
	if(!isAtSacredWeapons()) { // whose screens would close these
		the<WingController>().tellTrialEnd();
		if(!the<Screens>().current("MultiCopyUI")) // else when it closes
			the<PackController>().check_show_special();
	}
	if(firstTime && !isGuided())
		greetSoon();
	auto &tasks = the<TaskController>();
	if(const MainRole *hero = the<Game>().getMainRole(); hero && hero->path.isFindingPath())
		tasks.continuePath();
	if(hasToDeliver())
		deliverTask();
}
