#include "core/Enums.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ShowActivities.h"
#include "gameserver/Activities.h"

namespace {
class ActivityPictureTest : public Grown<GamePictureTest> {
protected:
	ActivityPictureTest() : Grown(32) { the<ActivityCalendar>().all = true; }
};
}

TEST_F(ActivityPictureTest, OnTheNoticeBoard)
{
	auto &player = *server().players()[0];
	constexpr int VIP = 39;
	player.role.ga.vip = 4;
	player.push(SCMD13018{{{VIP, 4}}});
	countForActivities(player, 2, 1240);
	for(const auto &[name, event] :
		{std::pair{"activity_progress", 21}, {"activity_fund", 71}, {"activity_way", 331}}) {
		the<Screens>().show("ShowActivities", {.number = event});
		ASSERT_TRUE(wait([] { return ShowActivities::standing(); }));
		tick(1);
		picture(name);
		ShowActivities::closeDlg();
		tick(1);
	}
	the<Screens>().show("ShowActivities", {.record = ActivitySlip{99}});
	tick(1.5);
	picture("activity_standing");
}
