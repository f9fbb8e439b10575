#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/dailytask/DailyTaskUI.h"
#include "features/dailytask/GambleUI.h"
#include "features/dailytask/MirrorRankRewardUI.h"
#include "features/dailytask/MirrorResultUI.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/duel/Duel.h"
#include "gameserver/BoardGame.h"
#include "gameserver/Guilds.h"
#include "net/messages/pt_13.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "ui/AlertManager.h"

namespace {
class DailyTaskPictureTest : public Grown<WindowPictureTest> {
protected:
	DailyTaskPictureTest() : Grown(42, 5000000) {}
	BoardGame &board() { return player().data<BoardGame>(); }
	void throwOntoCell(int cell, int number)
	{
		hideAlert();
		DailyTaskUI::closeDlg();
		tick(0.5);
		board().cell = cell - number;
		board().nextThrows = {number};
		player().dailyData<BoardDay>() = {};
		DailyTaskUI::showDlg();
		ASSERT_TRUE(wait([] { return DailyTaskUI::getBuiltInstance(); }));
		tick(0.5);
		tap("btnThrow");
	}
	bool waitForThrowEnd()
	{
		return wait([] { return !the<DailyTaskController>().isRollingDice(); }, 30);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, DailyTaskPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(DailyTaskPictureTest, TheBoardAndItsCells)
{
	board().round = 14;
	board().luckyDice = 2;
	board().cell = 23;
	DailyTaskUI::showDlg();
	tick(2);
	savePictureWithWidth("board");

	tap("btnLuckyDice");
	tick(0.5);
	savePictureWithWidth("board_lucky");

	throwOntoCell(9, 8);
	tick(1);
	savePictureWithWidth("board_throw");
	tick(2);
	savePictureWithWidth("board_walk");

	constexpr int LEVEL = 36;
	player().push(HeroAttributesChanged{{{LEVEL, 43}}});
	ASSERT_TRUE(waitForThrowEnd());
	tick(0.7);
	savePictureWithWidth("board_level");

	throwOntoCell(8, 4);
	const Node &box = *findVisibleNode("nodeMap")->children()[0]->findChild(108);
	ASSERT_TRUE(wait([&] { return DailyTaskUI::getDailyTaskRole()->position().distance(box.position()) < 20; }));
	tick(0.9);
	savePictureWithWidth("board_box");

	ASSERT_TRUE(waitForThrowEnd());
	throwOntoCell(30, 4);
	ASSERT_TRUE(wait([this] { return readLabel("ttfRound") == "14"; }));
	tick(0.5);
	savePictureWithWidth("board_round");

	ASSERT_TRUE(waitForThrowEnd());
	throwOntoCell(5, 4);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tick(0.5);
	savePictureWithWidth("board_city");

	joinGuild(guilds(server())[4], player(), 0);
	throwOntoCell(5, 4);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tick(0.5);
	savePictureWithWidth("board_city_own");

	board().nextDivination = Divination::GET_EXPERIENCE;
	throwOntoCell(13, 4);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tick(0.5);
	savePictureWithWidth("board_lot");
}

TEST_P(DailyTaskPictureTest, WonDiceGamble)
{
	throwOntoCell(17, 4);
	ASSERT_TRUE(wait([] { return GambleUI::getBuiltInstance(); }, 20));
	tick(1);
	savePictureWithWidth("gamble");

	server().answer<PlaceBoardBet>([](Player &, const PlaceBoardBet &) {
		return BoardBetPlaced{.result = 1, .points = {{1, 5}, {2, 4}, {3, 6}}, .coin = 10000};
	});
	tap("btnBig");
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnEnd"); }));
	tick(1.2);
	savePictureWithWidth("gamble_won");
}

TEST_P(DailyTaskPictureTest, MirrorFightFromChallengeToResult)
{
	throwOntoCell(18, 4);
	ASSERT_TRUE(wait([] { return ChallengeMirrorUI::getBuiltInstance(); }, 20));
	tick(1.5);
	savePictureWithWidth("mirror");

	tap("btnReward");
	tick(1);
	savePictureWithWidth("mirror_rewards");

	MirrorRankRewardUI::closeDlg();
	tick(0.5);
	tap("btnChallenge");
	const auto duel = [] { return the<SceneFeatures>().getCurrentBout<Duel>(); };
	ASSERT_TRUE(wait([&] { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }, 30));
	the<Game>().getMainRole()->AIStart();
	tick(4);
	savePictureWithWidth("mirror_hud");

	duel()->opponent()->forceDeath();
	ASSERT_TRUE(wait([] { return MirrorResultUI::getBuiltInstance(); }, 20));
	tick(1);
	savePictureWithWidth("mirror_result");
}

TEST_P(DailyTaskPictureTest, LostFightAgainstTheGovernor)
{
	throwOntoCell(14, 4);
	ASSERT_TRUE(wait([] { return isAlertActive(); }, 20));
	tap("btnChallengeCity");
	const auto duel = [] { return the<SceneFeatures>().getCurrentBout<Duel>(); };
	ASSERT_TRUE(wait([&] { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }, 30));
	tick(2);
	savePictureWithWidth("governor_hud");

	the<Game>().getMainRole()->forceDeath();
	ASSERT_TRUE(wait([] { return MirrorResultUI::getBuiltInstance(); }, 20));
	tick(1);
	savePictureWithWidth("governor_result");

	tap("btnExit");
	ASSERT_TRUE(wait([] { return DailyTaskUI::getBuiltInstance(); }, 20));
	tick(1.6);
	savePictureWithWidth("governor_paid");
}

TEST_P(DailyTaskPictureTest, BasinFightAndResult)
{
	throwOntoCell(11, 4);
	ASSERT_TRUE(wait([] { return the<Scene>().findObj(ObjId(10001)); }, 30));
	tick(2);
	the<Game>().getMainRole()->AIStart();
	tick(6);
	savePictureWithWidth("basin_hud");

	ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, 40));
	tick(1);
	savePictureWithWidth("basin_result");
}
