/*
 * Takes pictures of the box hunt's dialogs and then of a fight up to its result. The dialogs need
 * an activity as their argument, so progress is recorded on the server and requested by the client
 * first. The same activity later supplies the ids for entering the fight.
 */
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/boxhunt/BeatBadBoyResultUI.h"
#include "features/boxhunt/BoxHuntDialogs.h"
#include "gameserver/Activities.h"
#include "gameserver/Strength.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"

namespace {
class BoxHuntPictureTest : public Grown<GamePictureTest> {
protected:
	BoxHuntPictureTest() : Grown(32) { the<ActivityCalendar>().allOpen = true; }
};
}

TEST_F(BoxHuntPictureTest, DialogsAndFight)
{
	updateAndSendAttributes(player());
	countActivityProgress(player(), ActivityKind::boxHunt, 8);
	the<GameSocket>().send(RequestActivities{});
	tick(0.2);
	const auto &all = the<ActivityController>().getActivities();
	// This is a copy, so it stays usable when a later message replaces the client's list.
	const Activity act = *std::ranges::find(all, ActivityKind::boxHunt, &Activity::act_temp_id);
	const ScreenArg arg{.record = act};
	BeatBadBoyAboutUI::showDlg(arg);
	tick(1);
	savePicture("box_hunt_rules");

	BeatBadBoyAboutUI::closeDlg();
	BeatBadBoyRankUI::showDlg(arg);
	tick(2);
	savePicture("box_hunt_ranks");

	BeatBadBoyRankUI::closeDlg();
	BeatBadBoyRewardUI::showDlg(arg);
	tick(1);
	savePicture("box_hunt_boxes");

	tap("btnTab2");
	tick(0.5);
	savePicture("box_hunt_rank_rewards");

	BeatBadBoyRewardUI::closeDlg();
	the<GameSocket>().send(EnterBoxHunt{act.act_suite_id, act.act_ins_id});
	ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	the<Game>().getMainRole()->AIStart();
	tick(12);
	savePicture("box_hunt");

	// The limit of 130 seconds covers a fight that ends only when its time runs out.
	ASSERT_TRUE(wait([] { return BeatBadBoyResultUI::getBuiltInstance(); }, 130));
	tick(1);
	savePicture("box_hunt_result");
}
