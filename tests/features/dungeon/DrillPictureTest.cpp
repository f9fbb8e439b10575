/*
 * Plays one drill from its screen to the end and checks that the screen returns with one attempt
 * fewer. The hero's attributes are raised first, then automatic fighting wins the drill, and the
 * button on the result screen leads back to town. There the drill screen has to open by itself.
 */
#include "features/GrownTest.h"
#include "features/demon/DemonUI.h"
#include "features/dungeon/ExpDungeonUI.h"
#include "gameserver/Strength.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/Screens.h"

namespace {
class DrillPictureTest : public Grown<GamePictureTest> {
protected:
	DrillPictureTest() : Grown(15) {}
};
}

TEST_F(DrillPictureTest, DrillScreenReopensAfterADrill)
{
	setAttributesFrom(
		player(), "test",
		{{BattleAttribute::hp, 90000}, {BattleAttribute::total_attack, 9000}, {BattleAttribute::hit, 9000}});
	the<Screens>().show("ExpDungeonUI");
	ASSERT_TRUE(wait([] { return ExpDungeonUI::getBuiltInstance(); }));
	tick(1);
	savePicture("drill");
	EXPECT_EQ(readLabel("ttfRemainTimes"), "2");

	tap("btnChallenge");
	// The scene's type alone isn't enough, since the scene may still be loading.
	ASSERT_TRUE(wait(
		[] { return the<Game>().getSceneType() == SceneType::stCopy && the<SceneEntry>().isEnterSceneCompleted(); }));
	tick(4);
	the<Game>().getMainRole()->brain->start();
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("DungeonResultUI"); }, 120));
	tick(5);
	tap("btnContinue");
	ASSERT_TRUE(wait([] { return ExpDungeonUI::getBuiltInstance(); }, 15));
	tick(2);
	DemonUI::closeDlg(); // opens if the hero has found a demon
	tick(1);
	// One of the two attempts shown before is used up.
	EXPECT_EQ(readLabel("ttfRemainTimes"), "1");

	// The reopened list must still react to taps, not just be displayed.
	tapRow("listViewBG", 2);
	EXPECT_EQ(findList("listViewBG").get_selectedIndex(), 2);
	savePicture("drill_again");
}
