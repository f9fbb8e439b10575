/*
 * Checks the text for a game mode's next opening as a plain function of the time of day, then the
 * screen that lists the modes.
 */
#include "config/tables/PlayingMethodCfg.h"
#include "features/GrownTest.h"
#include "features/main/PlayingMethod.h"
#include "ui/Screens.h"

namespace {
class PlayingMethodPictureTest : public Grown<GamePictureTest> {};
}

TEST(PlayingMethodTest, ShowsWhenAGameModeOpensNext)
{
	Runtime run;
	PlayingMethodRow mode{.act_time = "全天"};
	EXPECT_EQ(getOpeningTimeText(mode, 0), "全天");
	// Seconds since midnight: 10:00 and 20:30. At 11:00 the second is next. At 21:00 both have
	// passed, so the text starts again with 10:00.
	mode.time_table = {36000, 73800};
	for(auto [now, next] : {std::pair(11 * 3600, "20:30"), {21 * 3600, "10:00"}, {0, "10:00"}})
		EXPECT_EQ(getOpeningTimeText(mode, now).substr(0, 5), next);
}

TEST_F(PlayingMethodPictureTest, ShowsTheChosenMode)
{
	PlayingMethod::showDlg();
	ASSERT_TRUE(wait([] { return PlayingMethod::getBuiltInstance(); }));
	tick(1);
	savePicture("modes");
	EXPECT_EQ(readLabel("ttfName"), "包王争霸") << "the mode with the lowest level is preselected";

	// Looks for the mode by its name, so its row may change within the first five.
	for(int i = 1; i <= 5; i++) {
		tapRow("nodeWanfa", i);
		if(readLabel("ttfName") == "竞技场")
			break;
	}
	EXPECT_EQ(readLabel("ttfDesc"), "影子替你打，你替影子着急。");
	EXPECT_TRUE(isDialogButtonEnabled("btnEnter"));
}
