#include "scene/TownArrival.h"
#include "features/friend/FriendController.h"
#include "features/guide/GuideManager.h"
#include "features/reward/WelfareUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/task/TaskController.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"
#include "ui/Turns.h"
#include <utility>

namespace {
void greet()
{
	if(the<GuideManager>().getCurGuideInfo().guide)
		return;
	if(the<RewardController>().getTotalRewardNum() > 0)
		WelfareUI::showDlg({.number = RewardController::DAILY, .record = FirstArrival()});
	else
		the<Screens>().showIfEntered("ShowActivities");
}
}

void arriveInTown(bool firstTime)
{
	the<Turns>().arriveInTown();
	the<GuideManager>().arriveInTown();
	the<SacredWeaponController>().check_return_to_ui();
	the<FriendController>().check_pending_recommend();
	if(firstTime) // who has gone on by himself before needs none; who is called away as he reads it, sees it again
		the<Turns>().wait(Turns::greeting, [greetHere = the<SceneEntry>().whileHere(greet), begun = false]() mutable {
			std::exchange(begun, true) ? greet() : greetHere();
		});
	auto &tasks = the<TaskController>();
	if(const MainRole *hero = the<Game>().getMainRole(); hero && hero->path.isFindingPath())
		tasks.continuePath();
	tasks.goDeliverTask();
}
