#include "features/GrownTest.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskUI.h"
#include "features/dailytask/GambleUI.h"
#include "features/dailytask/MirrorRankRewardUI.h"
#include "features/dailytask/MirrorResultUI.h"
#include "features/duel/Duel.h"
#include "gameserver/BoardGame.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"

namespace {
class DailyTaskPictureTest : public Grown<GamePictureTest>, public testing::WithParamInterface<Size> {
protected:
	DailyTaskPictureTest() : Grown(42, 5000000, Settings(), GetParam()) {}
	BoardGame &board() { return player().its<BoardGame>(); }
	void throwTo(int cell, int number)
	{
		hideAlert();
		DailyTaskUI::closeDlg();
		tick(0.5);
		board().pos = cell - number;
		board().throws = {number};
		player().today<BoardDay>() = {};
		DailyTaskUI::showDlg();
		ASSERT_TRUE(wait([] { return DailyTaskUI::standing(); }));
		tick(0.5);
		tap("btnThrow");
	}
	bool rests()
	{
		return wait([] { return !the<DailyTaskController>().isRollingDice(); }, 30);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, DailyTaskPictureTest, testing::ValuesIn(windows({{1024, 768}, {1422, 640}})));
}

TEST_P(DailyTaskPictureTest, TheBoardAndItsCells)
{
	board().round = 14;
	board().lucky = 2;
	board().pos = 23;
	DailyTaskUI::showDlg();
	tick(2);
	picture("board");
	tap("btnLuckyDice");
	tick(0.5);
	picture("board_lucky");
	throwTo(9, 8);
	tick(1);
	picture("board_throw");
	tick(2);
	picture("board_walk");
	ASSERT_TRUE(rests());
	throwTo(8, 4);
	ASSERT_TRUE(wait([] { return !the<DailyTaskController>().getRichInfo().cell_info.empty(); }));
	ASSERT_TRUE(rests());
	picture("board_box");
	throwTo(5, 4);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tick(0.5);
	picture("board_city");
	board().lot = Divination::GET_EXPERIENCE;
	throwTo(13, 4);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tick(0.5);
	picture("board_lot");
}

TEST_P(DailyTaskPictureTest, TheGamble)
{
	throwTo(17, 4);
	ASSERT_TRUE(wait([] { return GambleUI::standing(); }, 20));
	tick(1);
	picture("gamble");
	server().answer<CCMD30135>([](Player &, const CCMD30135 &) {
		return SCMD30135{.result = 1, .points = {{1, 5}, {2, 4}, {3, 6}}, .coin = 10000};
	});
	tap("btnBig");
	ASSERT_TRUE(wait([this] { return seen("btnEnd"); }));
	tick(1.2);
	picture("gamble_won");
}

TEST_P(DailyTaskPictureTest, TheMirror)
{
	throwTo(18, 4);
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::standing(); }, 20));
	tick(1.5);
	picture("mirror");
	tap("btnReward");
	tick(1);
	picture("mirror_rewards");
	MirrorRankRewardUI::closeDlg();
	tick(0.5);
	tap("btnChallenge");
	const auto duel = [] { return the<SceneFeatures>().current<Duel>(); };
	ASSERT_TRUE(wait([&] { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }, 30));
	the<Game>().getMainRole()->AIStart();
	tick(4);
	picture("mirror_hud");
	duel()->opponent()->forceDeath();
	ASSERT_TRUE(wait([] { return MirrorResultUI::standing(); }, 20));
	tick(1);
	picture("mirror_result");
}

TEST_P(DailyTaskPictureTest, TheBasin)
{
	throwTo(11, 4);
	ASSERT_TRUE(wait([] { return the<Scene>().findObj(ObjId(10001)); }, 30));
	tick(2);
	the<Game>().getMainRole()->AIStart();
	tick(6);
	picture("basin_hud");
}
