/*
 * Takes pictures of the world boss list, the fight, the defeat dialog and the ranking, in one
 * continuous visit.
 */
#include "features/GrownTest.h"
#include "features/worldboss/WorldBossBattleFailUI.h"
#include "features/worldboss/WorldBossController.h"
#include "features/worldboss/WorldBossRankUI.h"
#include "features/worldboss/WorldBossUI.h"
#include "gameserver/Activities.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"

namespace {
class WorldBossPictureTest : public Grown<GamePictureTest> {
protected:
	WorldBossPictureTest() : Grown(46) { the<ActivityCalendar>().allOpen = true; }
};
}

TEST_F(WorldBossPictureTest, ListFightAndRanking)
{
	the<Screens>().show("WorldBossUI");
	ASSERT_TRUE(wait([] { return WorldBossUI::getBuiltInstance(); }));
	tick(1);
	savePicture("world_boss");

	the<WorldBossController>().enter(45);
	// The flag is still true from the town, so the start of loading is awaited first; otherwise
	// the next wait would succeed at once.
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	the<Game>().getMainRole()->AIStart();
	tick(25);
	savePicture("world_boss_fight");

	// The dialog is opened directly, so the picture doesn't depend on the hero really being
	// defeated.
	WorldBossBattleFailUI::showDlg();
	tick(1);
	savePicture("world_boss_fallen");

	WorldBossBattleFailUI::closeDlg();
	// The ranking opens by itself at the end of the fight, hence the long limit.
	ASSERT_TRUE(wait([] { return WorldBossRankUI::getBuiltInstance(); }, 600));
	tick(1);
	savePicture("world_boss_ranking");
}
