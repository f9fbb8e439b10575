#include "WindowPictureTest.h"
#include "core/Enums.h"
#include "features/GrownTest.h"
#include "features/activity/ShowActivities.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "ui/AlertManager.h"

namespace {
class ActivityPictureTest : public Grown<WindowPictureTest> {
protected:
	ActivityPictureTest() : Grown(32, 5000000) { the<ActivityCalendar>().allOpen = true; }
	void openAndPicture(const std::string &screen, const std::string &name, const ScreenArg &arg = {})
	{
		the<Screens>().show(screen, arg);
		ASSERT_TRUE(
			wait([&] { return the<Screens>().findScreen(screen) && the<Screens>().findScreen(screen)->isBuilt(); }));
		tick(1.5);
		savePictureWithWidth(name);
		the<Screens>().findScreen(screen)->hideDlg();
		tick(1);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, ActivityPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(ActivityPictureTest, NoticeBoardPages)
{
	constexpr int VIP = 39;
	player().role.ga.vip = 8;
	player().push(HeroAttributesChanged{{{VIP, 8}}});
	countActivityProgress(player(), ActivityKind::rechargeSteps, 1240);
	for(const int lamp : {91410001, 91410002, 91410003})
		putIntoBag(player(), lamp, 4);
	for(const auto &[name, event] : {std::pair{"progress", 21},
									 {"fund", 71},
									 {"way", 331},
									 {"first_recharge", 101},
									 {"merged", 1011},
									 {"month_card", 271},
									 {"ranking", 121},
									 {"draw_ranking", 102},
									 {"lamps", 181},
									 {"boxes", 161},
									 {"three_ways", 301},
									 {"finger_guess", 421}})
		openAndPicture("ShowActivities", std::string("activity_") + name, {.number = event});
	for(const auto &[name, slip] : {std::pair{"prize_board", 3}, {"slot", 4}, {"standing", 99}})
		openAndPicture("ShowActivities", std::string("activity_") + name, {.record = ActivityLink{slip}});
}

TEST_P(ActivityPictureTest, EventsWithAScreenOfTheirOwn)
{
	for(const char *screen : {"LimitedTimePurchaseUI", "SmallRechargeRewardUI", "OneRmbActUI", "TenYuanActivityUI",
							  "DoubleSevenActUI", "ActShowUI", "ActivityRankUI", "ActivityRechargeRankRewardUI"}) {
		Activity act;
		act.act_suite_id = 1;
		act.act_ins_id = 121;
		act.act_temp_id = 12;
		openAndPicture(screen, std::string("event_") + screen,
					   std::string(screen).find("Rank") == std::string::npos ? ScreenArg() : ScreenArg{.record = act});
	}
}

TEST_P(ActivityPictureTest, EventAnimations)
{
	putIntoBag(player(), 91410002, 4);
	const auto play = [this](const ScreenArg &arg, const char *button, const std::string &name,
							 std::initializer_list<double> moments) {
		the<Screens>().show("ShowActivities", arg);
		ASSERT_TRUE(wait([] { return ShowActivities::getBuiltInstance(); }));
		tick(1);
		tap(button);
		int shot = 0;
		for(const double moment : moments) {
			tick(moment);
			savePictureWithWidth(name + "_" + std::to_string(++shot));
		}
		hideAlert();
		ShowActivities::closeDlg();
		tick(1);
	};

	play({.number = 181}, "btnFloat2", "lamps_played", {1, 2});
	play({.record = ActivityLink{3}}, "btn", "prize_board_played", {2, 7});
	play({.record = ActivityLink{4}}, "btn", "slot_played", {1, 5, 2});
	startActivityCooldown(player(), ActivityKind::boxHunt, 1122);
	play({.number = 161}, "btnCD", "boxes_rest", {1});
	putIntoBag(player(), 91410004, 1);
	the<Screens>().show("DoubleSevenActUI");
	tick(1.5);
	tap("btnCommit");
	tick(0.7);
	savePictureWithWidth("magpie_flies");
}
