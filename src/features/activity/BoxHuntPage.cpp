/*
 * Builds the box hunt page and guards its entrance. The page shows either the waiting panel or the
 * entry panel, chosen from the event's waiting time, and a countdown switches from the first to
 * the second. A tap to enter passes a level check and then a resource check before the hunt opens.
 */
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
	constexpr int REQUIRED_LEVEL = 30;
	if(the<RoleController>().get_lv() < REQUIRED_LEVEL)
		return showFailMsg(text("show_activity.go_beat_level"));
	// The event is captured by value, so the callback has its own copy to work with whenever the
	// check calls it.
	the<UpdateController>().check_res_by_scene(CHILD_ACTIVITY_SCENE_ID,
											   [act] { the<ActivityController>().enterBoxHunt(act); });
}
}

void showBoxHunt(ActivityPage &page)
{
	const Activity &act = page.act;
	Layout &form = page.addLayout("ui/showActivities/activityItemBadBoy");
	form.node<Label>("ttfDesc").setText(page.about.desc);

	const auto showWaiting = [&form](bool isWaiting) {
		form.node("nodeCDing").setVisible(isWaiting);
		form.node("nodeNoCD").setVisible(!isWaiting);
	};
	// Set at once from the time left, because the callback of the countdown only covers the later
	// change to the entry panel.
	showWaiting(act.waitingTime.seconds() > 0);
	countDown(form.node<Label>("ttfCD"), act.waitingTime, format_time, [showWaiting] { showWaiting(false); });

	onClick(form, "onGoBeat", [&act] { tryToEnterBoxHunt(act); });
	onClick(form, "onCD", [&act] {
		// Worked out at the tap, so the price falls as the waiting time runs down.
		const int price = std::ceil(act.waitingTime.seconds() / 60); // one gold for each minute
		askToSkipWaiting(act, text("show_activity.confirm_clear_beat_cd", price));
	});
	onClick(form, "onAbout", [&act] { the<Screens>().show("BeatBadBoyAboutUI", {.record = act}); });
	onClick(form, "onRank", [&act] { the<Screens>().show("BeatBadBoyRankUI", {.record = act}); });
}
