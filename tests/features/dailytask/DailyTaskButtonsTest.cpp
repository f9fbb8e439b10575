/*
 * Opens the four screens of the board game and presses their buttons, then repeats this with
 * connections lost during requests. The last test checks that a throw without a reply ends by
 * itself.
 */
#include "features/EveryButton.h"
#include "features/GrownTest.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskUI.h"
#include "features/dailytask/GambleUI.h"
#include "features/dailytask/MirrorRankRewardUI.h"

namespace {
class DailyTaskButtonsTest : public Grown<EveryButton> {
protected:
	static inline const TestedScreen SCREENS[] = {
		{"board", [] { DailyTaskUI::showDlg(); }},
		{"gamble", [] { GambleUI::showDlg(); }},
		{"mirror", [] { the<DailyTaskController>().query_mirror_info(); }},
		{"mirror rewards", [] { MirrorRankRewardUI::showDlg(); }},
	};
};
}

TEST_F(DailyTaskButtonsTest, EveryButtonCanBePressed)
{
	pressAll(SCREENS);
}

TEST_F(DailyTaskButtonsTest, NoScreenStaysLockedAfterALostConnection)
{
	disconnectDuringRequests(SCREENS);
}

TEST_F(DailyTaskButtonsTest, DiceRollWithoutAReplyTimesOut)
{
	server().ignoreMessage<ThrowBoardDice>();
	openAndWait(SCREENS[0]);
	tap("btnThrow");
	// The throw is still running after 5 seconds and over after 11, so the time limit must stay
	// between them.
	tick(5);
	EXPECT_TRUE(the<DailyTaskController>().isRollingDice());
	tick(6);
	EXPECT_FALSE(the<DailyTaskController>().isRollingDice());
	EXPECT_TRUE(findVisibleNode("btnThrow"));
}
