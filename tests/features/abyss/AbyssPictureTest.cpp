/*
 * Walks through the abyss screens in several window sizes and saves a picture of each. Every
 * screen is reached by tapping the one before it, so the steps depend on their order. A second
 * test taps twice at the same place while pictures are still loading, which must not open a room
 * by accident.
 */
#include "WindowPictureTest.h"
#include "engine/Input.h"
#include "engine/Textures.h"
#include "features/GrownTest.h"
#include "features/abyss/AbyssBarrierSelectUI.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssEntryUI.h"
#include "features/abyss/AbyssInviteTeammateUI.h"
#include "features/abyss/AbyssPauseUI.h"
#include "gameserver/Strength.h"
#include "net/messages/pt_24.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"

namespace {
constexpr int ENTRY_TICKET = 91300001;

class AbyssPictureTest : public Grown<WindowPictureTest> {
protected:
	AbyssPictureTest() : Grown(24)
	{
		updateAndSendAttributes(player());
		putIntoBag(player(), ENTRY_TICKET, 12);
	}
};
}

TEST_P(AbyssPictureTest, AllScreensFromEntryToResult)
{
	AbyssEntryUI::showDlg();
	tick(2);
	savePictureWithWidth("abyss");

	tap(AbyssEntryUI::getBuiltInstance()->node("btnOpen"));
	tick(2);
	savePictureWithWidth("abyss_barriers");

	tap(AbyssBarrierSelectUI::getBuiltInstance()->node("btnChallenge"));
	// The second member is the teammate. The fight is started only when this member is ready.
	ASSERT_TRUE(
		wait([] { return the<AbyssController>().getMember(2) && the<AbyssController>().getMember(2)->ready; }, 20));
	tick(4);
	savePictureWithWidth("abyss_room");

	tap(AbyssInviteTeammateUI::getBuiltInstance()->node("btnStart"));
	// The hero has to be in the scene as well, since leaving the town comes first.
	ASSERT_TRUE(wait([this] { return !the<Game>().isTown() && the<Game>().getMainRole()->scene(); }));
	tick(8);
	savePictureWithWidth("abyss_fight");

	player().push(AbyssPauseChanged{1});
	ASSERT_TRUE(wait([] { return AbyssPauseUI::getBuiltInstance(); }));
	tick(0.5);
	savePictureWithWidth("abyss_pause");

	player().push(AbyssPauseChanged{0});
	tick(1);
	// From here the hero fights alone, so the run needs no more input until the result appears.
	the<Game>().getMainRole()->AIStart();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("AbyssResultUI"); }, 400));
	tick(3);
	savePictureWithWidth("abyss_result");
}

TEST_P(AbyssPictureTest, SecondTapDuringLoadingOpensNoRoom)
{
	AbyssEntryUI::showDlg();
	tick(2);
	// Holds back the pictures, so the next screen is still incomplete after half a second.
	SlowDisk disk;
	tap(AbyssEntryUI::getBuiltInstance()->node("btnOpen"));
	tick(0.5);
	EXPECT_FALSE(the<Textures>().lastFrameHadAllPictures());

	disk.read();
	EXPECT_TRUE(wait([] { return the<Textures>().lastFrameHadAllPictures(); }));

	tick(0.4);
	tap(the<Input>().lastTouch().at); // in most windows, the button that opens a room is now at this position
	tick(0.5);
	// Counted on the server, so a request would be noticed even if no room appeared.
	EXPECT_EQ(server().countReceived<CreateTeamRoom>(), 0);

	// A deliberate tap afterwards still works. Otherwise the check above would also pass with a
	// dead button.
	tap(AbyssBarrierSelectUI::getBuiltInstance()->node("btnChallenge"));
	tick(0.5);
	EXPECT_EQ(server().countReceived<CreateTeamRoom>(), 1);
}

INSTANTIATE_TEST_SUITE_P(Windows, AbyssPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
