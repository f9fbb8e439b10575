#include "app/update/UpdateController.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ActivityPage.h"
#include "features/activity/ActivityPages.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/Screens.h"
#include "ui/widgets/CountDown.h"

// The event page from which the player enters the box hunt.
namespace {
void tryToEnterBoxHunt(const Activity &act)
{
	constexpr int LEVEL = 30;
	if(the<RoleController>().get_lv() < LEVEL)
		return showFailMsg(text("show_activity.go_beat_level"));
	the<UpdateController>().check_res_by_scene(CHILD_ACTIVITY_SCENE_ID,
											   [act] { the<ActivityController>().enterBoxHunt(act); });
}
}

void showBoxHunt(ActivityPage &page)
{
	const Activity &act = page.act;
	Layout &form = page.addLayout("ui/showActivities/activityItemBadBoy");
	form.node<Label>("ttfDesc").setText(page.about.desc);
	const auto showRest = [&form](bool rests) {
		form.node("nodeCDing").setVisible(rests);
		form.node("nodeNoCD").setVisible(!rests);
	};
	showRest(act.waitingTime.seconds() > 0);
	countDown(form.node<Label>("ttfCD"), act.waitingTime, format_time, [showRest] { showRest(false); });
	onClick(form, "onGoBeat", [&act] { tryToEnterBoxHunt(act); });
	onClick(form, "onCD", [&act] {
		constexpr double MINUTE = 60;
		askToSkipWaiting(
			act, text("show_activity.confirm_clear_beat_cd", int(std::ceil(act.waitingTime.seconds() / MINUTE))));
	});
	onClick(form, "onAbout", [&act] { the<Screens>().show("BeatBadBoyAboutUI", {.record = act}); });
	onClick(form, "onRank", [&act] { the<Screens>().show("BeatBadBoyRankUI", {.record = act}); });
}
