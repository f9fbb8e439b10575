#include "scene/TownArrival.h"
#include "features/friend/FriendController.h"
#include "features/guide/GuideManager.h"
#include "features/pack/PackController.h"
#include "features/reward/WelfareUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"

void arriveInTown(bool firstTime)
{
	auto &guides = the<GuideManager>();
	guides.arriveInTown();
	the<SacredWeaponController>().check_return_to_ui();
	the<FriendController>().check_pending_recommend();
	if(!the<Screens>().current("MultiCopyUI")) // else when it closes
		the<PackController>().check_show_special();
	const auto guided = [&] { return guides.getCurGuideInfo().guide != 0; };
	if(firstTime && !guided()) {
		if(the<RewardController>().getTotalRewardNum() > 0)
			WelfareUI::showDlg({.number = RewardController::DAILY, .record = FirstArrival()});
		else
			the<Screens>().showIfBuilt("ShowActivities");
	}
	auto &tasks = the<TaskController>();
	if(const MainRole *hero = the<Game>().getMainRole(); hero && hero->path.isFindingPath())
		tasks.continuePath();
	if(!guided() && tasks.isCompleteNewTask())
		tasks.goDeliverTask();
}
