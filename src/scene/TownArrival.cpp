/*
 * Passes the arrival on to the features that wait for it, then deals with the hero's tasks. The
 * news is only queued on the first arrival and decides what to show when its turn comes.
 */
#include "scene/TownArrival.h"
#include "features/friend/FriendController.h"
#include "features/guide/GuideManager.h"
#include "features/reward/WelfareUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"
#include "ui/Turns.h"

namespace {
void showNews()
{
	// Checked when the turn comes, since a guide may have started after the news was queued.
	if(the<GuideManager>().getCurGuideInfo().guide)
		return;
	if(the<RewardController>().getTotalRewardNum() > 0)
		WelfareUI::showDlg({.number = RewardController::DAILY, .record = FirstArrival()});
	else
		the<Screens>().showIfRegistered("ShowActivities");
}
}

void onTownEntered(bool firstTime)
{
	if(!firstTime)
		the<Turns>().removeEntries(Turns::greeting); // obsolete once the player has left the town
	the<Turns>().onArrivedInTown();
	the<GuideManager>().onArrivedInTown();
	the<SacredWeaponController>().check_return_to_ui();
	the<FriendController>().check_pending_recommend();
	if(firstTime)
		the<Turns>().enqueue(Turns::greeting, showNews);

	auto &tasks = the<TaskController>();
	const MainRole *hero = the<Game>().getMainRole();
	// Without a hero, only the walk is skipped.
	if(hero && hero->path.isFindingPath())
		tasks.walkToFollowedTask();
	tasks.goDeliverTask();
}
