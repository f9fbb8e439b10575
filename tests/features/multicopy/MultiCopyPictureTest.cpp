#include "features/GrownTest.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/multicopy/MultiCopyInviteUI.h"
#include "features/multicopy/MultiCopyMatchingUI.h"
#include "features/multicopy/MultiCopySweepUI.h"
#include "features/multicopy/MultiCopyUI.h"
#include "gameserver/Strength.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"

namespace {
class MultiCopyPictureTest : public Grown<GamePictureTest> {
protected:
	MultiCopyPictureTest() : Grown(42) { updateAndSendAttributes(player()); }
};
}

TEST_F(MultiCopyPictureTest, ScreensFromTeamListToResult)
{
	MultiCopyUI::showDlg();
	tick(2);
	savePicture("team_dungeons");

	tap(MultiCopyUI::getBuiltInstance()->node("btnQuick"));
	tick(1);
	tap("btnMatch");
	tick(4);
	savePicture("team_matching");

	MultiCopyMatchingUI::closeDlg();
	tick(1);
	tap(MultiCopyUI::getBuiltInstance()->node("btnSweep"));
	tick(1);
	tap("btnStart");
	tick(3.5);
	savePicture("team_sweep");

	tick(1);
	MultiCopySweepUI::closeDlg();
	tick(1);
	tap(MultiCopyUI::getBuiltInstance()->node("btnCreate"));
	tick(3);
	tap(MultiCopyUI::getBuiltInstance()->node("btnInvite"));
	tick(1);
	savePicture("team_invite");

	MultiCopyInviteUI::closeDlg();
	ASSERT_TRUE(wait([] { return the<MultiCopyController>().getMember(3); }, 20));
	tick(4);
	savePicture("team_room");

	tap(MultiCopyUI::getBuiltInstance()->node("btnStart"));
	ASSERT_TRUE(wait([this] { return !the<Game>().isTown() && the<Game>().getMainRole()->scene(); }));
	tick(9);
	the<Game>().getMainRole()->AIStart();
	tick(8);
	savePicture("team_fight");

	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 400));
	tick(4);
	savePicture("team_result");
}
