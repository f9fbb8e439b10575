#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/abyss/AbyssBarrierSelectUI.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssEntryUI.h"
#include "features/abyss/AbyssInviteTeammateUI.h"
#include "features/abyss/AbyssPauseUI.h"
#include "gameserver/Strength.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Screens.h"

namespace {
constexpr int ENTRY_TICKET = 91300001;

class AbyssPictureTest : public Grown<WindowPictureTest> {
protected:
	AbyssPictureTest() : Grown(24)
	{
		tellStrength(player());
		putIntoBag(player(), ENTRY_TICKET, 12);
	}
};
}

TEST_P(AbyssPictureTest, FromTheGateToTheSpoils)
{
	AbyssEntryUI::showDlg();
	tick(2);
	picture("abyss");
	tap(AbyssEntryUI::standing()->node("btnOpen"));
	tick(2);
	picture("abyss_barriers");
	tap(AbyssBarrierSelectUI::standing()->node("btnChallenge"));
	ASSERT_TRUE(wait([] { return the<AbyssController>().member(2) && the<AbyssController>().member(2)->ready; }, 20));
	tick(4);
	picture("abyss_room");
	tap(AbyssInviteTeammateUI::standing()->node("btnStart"));
	ASSERT_TRUE(wait([this] { return !the<Game>().isTown() && the<Game>().getMainRole()->scene(); }));
	tick(8);
	picture("abyss_fight");
	player().push(SCMD24200{1});
	ASSERT_TRUE(wait([] { return AbyssPauseUI::standing(); }));
	tick(0.5);
	picture("abyss_pause");
	player().push(SCMD24200{0});
	tick(1);
	the<Game>().getMainRole()->AIStart();
	ASSERT_TRUE(wait([] { return the<Screens>().current("AbyssResultUI"); }, 400));
	tick(3);
	picture("abyss_result");
}

INSTANTIATE_TEST_SUITE_P(Windows, AbyssPictureTest, testing::ValuesIn(windows({{1024, 768}, {1422, 640}})));
