/*
 * Opens the arena and ring screens, presses their buttons, interrupts their requests and closes
 * them again. All three tests take the screens from the table SCREENS, while the constructor sets
 * up the server's answers and the date they rely on.
 */
#include "features/EveryButton.h"
#include "features/GrownTest.h"
#include "features/arena/ArenaReportUI.h"
#include "features/arena/ArenaReward.h"
#include "features/arena/ArenaUI.h"
#include "features/arena/ArenaWorship.h"
#include "features/ring/RingReportUI.h"
#include "features/ring/RingRewardUI.h"
#include "features/ring/RingUI.h"
#include "net/messages/pt_23.h"

namespace {
class LadderButtonsTest : public Grown<EveryButton> {
protected:
	LadderButtonsTest()
	{
		// Refuse every challenge, so that the player stays in town.
		server().answer<ChallengeArenaOpponent>(
			[](Player &, const ChallengeArenaOpponent &) { return ArenaOpponentChallenged{.ret = 1}; });
		server().answer<ChallengeRingOpponent>(
			[](Player &, const ChallengeRingOpponent &) { return RingOpponentChallenged{.ret = 1}; });
		the<WallClock>().advance(24 * 3600); // The next day there are rewards to claim.
		// Gives client and server time to notice the new day before a test opens the first screen.
		tick(0.5);
	}

	static inline const TestedScreen SCREENS[] = {
		{"arena", [] { ArenaUI::showDlg(); }},
		{"arena reports", [] { ArenaReportUI::showDlg(); }},
		{"arena rewards", [] { ArenaReward::showDlg(); }},
		{"shrines", [] { ArenaWorship::showDlg(); }},
		{"ring", [] { RingUI::showDlg(); }},
		{"ring reports", [] { RingReportUI::showDlg(); }},
		{"ring rewards", [] { RingRewardUI::showDlg(); }},
	};
};
}

TEST_F(LadderButtonsTest, EveryButtonCanBePressed)
{
	pressAll(SCREENS);
}

TEST_F(LadderButtonsTest, NoScreenStaysLockedAfterALostConnection)
{
	disconnectDuringRequests(SCREENS);
}

TEST_F(LadderButtonsTest, CloseButtonClosesEachScreen)
{
	// The list of showing dialogs must be empty after each screen, not just shorter. This also
	// means that the next screen opens with nothing left over from the one before.
	for(auto &screen : SCREENS) {
		openAndWait(screen);
		tap("btnClose");
		tick(0.5);
		EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty()) << screen.name;
	}
}
