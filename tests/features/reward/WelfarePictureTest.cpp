/*
 * Opens six tabs of the welfare screen one by one and saves a picture of each, then does the same
 * for the seven-day calendar before and after a tap on a card.
 */
#include "features/GrownTest.h"
#include "features/reward/LoginRewardUI.h"
#include "features/reward/WelfareUI.h"

namespace {
class WelfarePictureTest : public Grown<GamePictureTest> {};
}

TEST_F(WelfarePictureTest, WelfareTabsAndSevenDayCalendar)
{
	WelfareUI::showDlg();
	ASSERT_TRUE(wait([] { return WelfareUI::getBuiltInstance(); }));
	tick(1);
	for(const char *tab : {"btnOnline", "btnDaily", "btnLevel", "btnVip", "btnSignIn", "btnNumber"}) {
		tap(WelfareUI::getBuiltInstance()->node(tab));
		tick(0.5);
		savePicture("welfare_" + std::string(tab));
	}

	WelfareUI::closeDlg();
	LoginRewardUI::showDlg();
	tick(2);
	savePicture("seven_days");
	tap("btnCard");
	tick(1);
	savePicture("seven_days_open");
}
