#include "GameTest.h"
#include "Shown.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "engine/BackgroundTasks.h"
#include "engine/Sprite.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/dungeon/DungeonFailUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/dungeon/DungeonRewardUI.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonStarRewardUI.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include <future>

namespace {
const Shown barriers([] { DungeonSeriesUI::showDlg(SerieWish{1}); });
const Shown serieReward([] { DungeonRewardUI::showDlg(*the<BarrierSeriesCfg>().get(1)); });
const Shown starReward([] { DungeonStarRewardUI::showDlg(1, 9); });
}

TEST_F(GamePictureTest, FromTheChapterMapToTheRewardCards)
{
	enterGame();
	DungeonEntryUI::showDlg();
	tick(3);
	savePicture("chapter_map");

	DungeonSeriesUI::showDlg(SerieWish{1});
	tick(1);
	savePicture("barriers");

	tap("btnEnter");
	ASSERT_TRUE(wait([] { return the<DungeonController>().getCurBarrier() == 41000201; }));
	tick(6);
	savePicture("barrier_fight");

	the<DungeonController>().prefinishInfo();
	tick(0.2);
	DungeonResultUI::showDlg();
	tick(5);
	savePicture("victory");
	EXPECT_FALSE(findVisibleNode("nodeRoleHead")); // The HUD hides while the hero celebrates.

	DungeonResultUI::closeDlg();
	tick(1);
	DungeonDrawUI::showDlg();
	tick(2);
	tap(*findVisibleNode("nodeFreeDraw")->findChild(2));
	tick(2);
	savePicture("cards");

	DungeonDrawUI::closeDlg();
	tick(3);
	DungeonFailUI::showDlg();
	tick(1);
	savePicture("defeat");
}

// The map's background is loaded while the player stands in town. After that the test blocks the loading thread.
TEST_F(GamePictureTest, ChapterMapOpensWithItsBackgroundLoaded)
{
	enterGame();
	the<BackgroundTasks>().startThreads(1);
	the<Event>().Trigger(ON_ENTER_SCENE, the<Game>().getSceneID());
	tick();
	std::promise<void> earlierTasksDone;
	the<BackgroundTasks>().enqueue([&] { earlierTasksDone.set_value(); });
	earlierTasksDone.get_future().wait();
	tick(1);

	std::promise<void> threadReleased;
	the<BackgroundTasks>().enqueue([&] { threadReleased.get_future().wait(); });
	DungeonEntryUI::showDlg();
	tick();
	const auto isLoaded = [](Node *sheet) { return bool(static_cast<Sprite *>(sheet)->frame()->place); };
	EXPECT_EQ(std::ranges::count_if(findVisibleNode("BgNode")->children(), isLoaded), 4);

	threadReleased.set_value();
}
