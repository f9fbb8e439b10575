/*
 * Walks through one demon hunt from the call to the result screen and saves a picture at each
 * stage. The parameter is a window size, so the whole walk repeats for each size. The steps build
 * on one another: a tap needs the screen that an earlier step opened, and the ticks let it settle
 * before the picture.
 */
#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/demon/DemonAccountUI.h"
#include "features/demon/DemonCallSelectionUI.h"
#include "features/demon/DemonResultUI.h"
#include "features/demon/DemonUI.h"
#include "gameserver/Demons.h"
#include "gameserver/Strength.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"

namespace {
class DemonPictureTest : public Grown<WindowPictureTest> {
protected:
	DemonPictureTest() : Grown(30, 5000000) { updateAndSendAttributes(player()); }
	void pictureDemon(const std::string &name) { savePictureWithWidth("demon_" + name); }
};
INSTANTIATE_TEST_SUITE_P(Windows, DemonPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(DemonPictureTest, AllScreensFromCallToResult)
{
	discoverDemon(player(), 2);
	ASSERT_TRUE(wait([] { return DemonUI::getBuiltInstance(); }));
	tick(0.5);
	DemonCallSelectionUI::showDlg();
	tick(4);
	pictureDemon("call");
	tap(*DemonCallSelectionUI::getBuiltInstance()->node("menuCallDemon").children()[1]);
	tick(3);
	pictureDemon("list");
	tap("btnChallenge");
	tick(0.5);
	pictureDemon("entry");
	tap("btnHideEntry");
	for(const char *tab : {"btnConRewardTab", "btnRankTab", "btnRankRewardTab"}) {
		tap(tab);
		tick(0.5);
		pictureDemon(tab);
	}

	tap("btnDemonTab");
	tick(0.5);
	tap("btnChallenge");
	tick(0.3);
	tap(*findVisibleNode("demonEntryView")->find("btnFight1"));
	// The flag still belongs to the old scene here. The test waits for it to drop and then to
	// rise, because the second wait alone could pass before the scene change begins.
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	the<Game>().getMainRole()->AIStart();
	tick(6);
	pictureDemon("fight");
	ASSERT_TRUE(wait([] { return DemonAccountUI::getBuiltInstance(); }, 90));
	tick(1);
	pictureDemon("account");
	DemonAccountUI::closeDlg();
	ASSERT_TRUE(wait([] { return DemonResultUI::getBuiltInstance(); }, 30));
	tick(1);
	pictureDemon("result");
}
