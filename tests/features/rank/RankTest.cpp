/*
 * Checks the ranking screens: the full rankings with their tabs, the champions' overview that
 * leads to them, and the rewards. Most tests replace the server's answer with made-up lists before
 * they open the screen, since the screen requests its data when it opens. One test uses the
 * simulated server's own rankings instead, to see that a player without a connection is listed.
 * The last test saves pictures of the three screens.
 */
#include "GameTest.h"
#include "Shown.h"
#include "core/MultiLang.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/rank/RankController.h"
#include "features/rank/RankEntry.h"
#include "features/rank/RankRewardUI.h"
#include "features/rank/RankUI.h"
#include "features/role/RoleController.h"
#include "features/tower/TowerController.h"
#include "gameserver/BoardGame.h"
#include "gameserver/Tower.h"
#include "net/GameSocket.h"
#include "ui/ArtNum.h"

namespace {
const Shown rewards([] { RankRewardUI::showDlg(std::vector<RankRewardUI::Bracket>{{"", {{1, 5}}}}); });

// Builds five lists of twelve players, with the same own rank in each. Power is 1000 in the first
// list and 5000 in the fifth, so the lists can be told apart.
AllRankings makeRankings(int ownRank)
{
	AllRankings reply;
	for(int tab = 1; tab <= 5; tab++) {
		DATA_RANK_DATA list{.player_rank = ownRank};
		for(int rank = 1; rank <= 12; rank++)
			list.rank_players.push_back({.rank = rank,
										 .player_id = ObjId(rank),
										 .name = "侠" + std::to_string(rank),
										 .career = 1,
										 .gender = 1,
										 .level = 40,
										 .power = 1000 * tab,
										 .contribution = 7});
		reply.data_list.push_back(list);
	}
	return reply;
}

class RankTest : public GameTest {
protected:
	RankTest() { enterGame(); }
	// Returns once the screen is built and has had a second to settle. The server's answer must be
	// set before this call.
	void openRankings(int tab = 1)
	{
		RankUI::showDlg(ScreenArg{.number = tab});
		ASSERT_TRUE(wait([] { return RankUI::getBuiltInstance() != nullptr; }));
		tick(1);
	}
};
}

TEST_F(RankTest, OwnRankShowsOnlyWithinTheTopHundred)
{
	// 100 is the last rank that is shown as a number. 101 is just outside, and 0 also counts as
	// not being on the list.
	for(auto [rank, expectedText] : {std::pair{100, "100"}, {101, ""}, {0, ""}}) {
		server().answer<RequestAllRankings>([=](Player &, const RequestAllRankings &) { return makeRankings(rank); });
		openRankings();
		EXPECT_EQ(readLabel("ttfMyRank"), *expectedText ? expectedText : text("arena.not_on_the_list"));
		// The screen is closed in each round, so that the next one opens anew and asks for the
		// changed rank.
		RankUI::closeDlg();
		tick(0.5);
	}
}

// Other rankings load smaller medals under the same names.
TEST_F(RankTest, FirstPlaceMedalKeepsItsSizeAfterABossRanking)
{
	server().answer<RequestAllRankings>([](Player &, const RequestAllRankings &) { return makeRankings(3); });
	// Opens the screen anew for each measurement, so the medal is created again from whatever
	// image is loaded under its name by then. The medal is the last child of its node.
	const auto measureMedal = [this] {
		openRankings();
		const Rect bounds = findVisibleNode("nodeRank1")->children().back()->boundsInParent();
		RankUI::closeDlg();
		tick(0.5);
		return bounds.width;
	};

	const float widthBefore = measureMedal();
	// Loads the smaller medal between the two measurements, as a boss ranking would.
	getRankArtNum(1);
	EXPECT_EQ(measureMedal(), widthBefore);
}

TEST_F(RankTest, DemonRankingAppearsOnlyIfDemonsAreUnlocked)
{
	server().answer<RequestAllRankings>([](Player &, const RequestAllRankings &) { return makeRankings(3); });
	the<RoleController>().setOpenFunctions({});
	// The requested tab is locked, so the screen must fall back to the power ranking instead of
	// showing an empty page.
	openRankings(RankUI::DEMON);
	EXPECT_FALSE(findVisibleNode("btn_tab_demon"));
	EXPECT_TRUE(findVisibleNode("ttfPowerLabel"));

	RankUI::closeDlg();
	tick(0.5);
	// The screen was closed before this, because the unlocked functions are checked again when it
	// opens.
	the<RoleController>().setOpenFunctions({FunctionIDS::Demon});
	openRankings(RankUI::DEMON);
	EXPECT_TRUE(findVisibleNode("btn_tab_demon"));
	EXPECT_TRUE(findVisibleNode("ttfDemonLabel"));
}

TEST_F(RankTest, TappingTheCurrentTabKeepsTheScrollPosition)
{
	server().answer<RequestAllRankings>([](Player &, const RequestAllRankings &) { return makeRankings(3); });
	openRankings();
	findList("nodeList").set_page(2);
	// This tab is already open, as openRankings chose the first one. Loading its list again would
	// scroll back to page 1.
	tap("btn_tab_arena");
	tick(0.2);
	EXPECT_EQ(findList("nodeList").get_cur_page(), 2);

	// A different tab does start at its first page.
	tap("btn_tab_level");
	tick(0.2);
	EXPECT_EQ(findList("nodeList").get_cur_page(), 1);
}

TEST_F(RankTest, AnswerWithoutRankingsShowsAnEmptyList)
{
	// The reply has no list for any tab, so the screen must not rely on finding the one it was
	// asked to open.
	server().answer<RequestAllRankings>([](Player &, const RequestAllRankings &) { return AllRankings{}; });
	openRankings(RankUI::RING);
	EXPECT_TRUE(findVisibleNode("ttfNobody"));
}

TEST_F(RankTest, OfflinePlayersAppearInRankings)
{
	// This role exists on the server without a client of its own. Its results are written straight
	// into its data.
	Player &rival = *server().createRole("another", "阿九", Career::eSword, 1);
	rival.data<TowerClimb>().highest = 90;
	rival.data<BoardGame>().bestPercent = 200;
	// Two separate requests, one for the tower's ranking and one for the mirror duel's. The ticks
	// below give both answers time to arrive.
	the<TowerController>().requestTowerInfo();
	the<GameSocket>().send(RequestMirrorDuelState{});
	tick(0.3);
	const auto &climbers = the<TowerController>().getTowerInfo().rank;
	// Stops the test here if the list is empty, since the next line reads its first entry.
	ASSERT_FALSE(climbers.empty());
	EXPECT_EQ(climbers[0].player_name, "阿九");
	const auto &mirrors = the<DailyTaskController>().getMirrorInfo().rank;
	ASSERT_FALSE(mirrors.empty());
	EXPECT_EQ(mirrors[0].player_name, "阿九");
}

TEST_F(RankTest, TappingAChampionOpensTheFullRanking)
{
	RankEntry::showDlg();
	ASSERT_TRUE(wait([] { return RankEntry::getBuiltInstance() != nullptr; }));
	tick(0.5);
	tap("onLevel");
	tick(1);
	// The overview must close itself when it opens the full ranking, or both would stay on the
	// screen.
	EXPECT_FALSE(RankEntry::getInstance());
	EXPECT_TRUE(RankUI::getInstance());
}

class RankPictureTest : public GamePictureTest {};

TEST_F(RankPictureTest, Rankings)
{
	enterGame();
	the<RoleController>().setOpenFunctions({FunctionIDS::Demon});
	RankUI::showDlg(ScreenArg{.number = RankUI::POWER});
	tick(1.5);
	savePicture("ranks");

	// Each screen is closed and given half a second before the next one opens, so that it doesn't
	// appear in the next picture.
	RankUI::closeDlg();
	tick(0.5);
	RankEntry::showDlg();
	tick(2);
	savePicture("champions");

	RankEntry::closeDlg();
	tick(0.5);
	// The first bracket has five rewards and the others two, which shows rows of different lengths
	// in one picture.
	const RewardItems first{{1, 500}, {2, 500000}, {3, 20, 82010201}, {7, 30}, {3, 1, 81310303}};
	const RewardItems others{{1, 100}, {2, 1000}};
	RankRewardUI::showDlg(
		std::vector<RankRewardUI::Bracket>{{"", first}, {"", others}, {"", others}, {"第4-10名", others}});
	tick(0.7);
	savePicture("rank_rewards");
}
