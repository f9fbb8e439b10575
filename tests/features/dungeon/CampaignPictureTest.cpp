#include "GameTest.h"
#include "Shown.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/dungeon/DungeonFailUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/dungeon/DungeonRewardUI.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonStarRewardUI.h"

namespace {
const Shown barriers([] { DungeonSeriesUI::showDlg(SerieWish{1}); });
const Shown serieReward([] { DungeonRewardUI::showDlg(*the<BarrierSeriesCfg>().get(1)); });
const Shown starReward([] { DungeonStarRewardUI::showDlg(1, 9); });
}

TEST_F(GamePictureTest, FromTheChapterMapToTheCards)
{
	enterGame();
	DungeonEntryUI::showDlg();
	tick(3);
	picture("chapter_map");
	DungeonSeriesUI::showDlg(SerieWish{1});
	tick(1);
	picture("barriers");
	tap("btnEnter");
	ASSERT_TRUE(wait([] { return the<DungeonController>().getCurBarrier() == 41000201; }));
	tick(6);
	picture("barrier_fight");
	the<DungeonController>().prefinishInfo();
	tick(0.2);
	DungeonResultUI::showDlg();
	tick(5);
	picture("victory");
	EXPECT_FALSE(seen("nodeRoleHead")); // the HUD has left the stage to him
	DungeonResultUI::closeDlg();
	tick(1);
	DungeonDrawUI::showDlg();
	tick(2);
	tap(*seen("nodeFreeDraw")->child(2));
	tick(2);
	picture("cards");
	DungeonDrawUI::closeDlg();
	tick(3);
	DungeonFailUI::showDlg();
	tick(1);
	picture("defeat");
}
