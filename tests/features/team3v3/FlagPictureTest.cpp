/*
 * Takes pictures of the screens of the flag battle and checks a few nodes and labels on each, so
 * that a picture of the wrong state is noticed. Every test runs once for each window size listed
 * below the fixture. The fixture prepares a grown player and brings the game to a team, a battle
 * or a defeat; each test then waits for its screen before it saves the picture.
 */
#include "PictureSteps.h"
#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/team3v3/FlagFight.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/team3v3/Team3v3Entry.h"
#include "features/team3v3/Team3v3InviteUI.h"
#include "features/team3v3/Team3v3MatchingUI.h"
#include "features/team3v3/Team3v3ResultUI.h"
#include "features/team3v3/Team3v3TeamUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Strength.h"

namespace {
class FlagPictureTest : public Grown<PictureSteps<WindowPictureTest>> {
protected:
	FlagPictureTest() : Grown(42, 5000000)
	{
		updateAndSendAttributes(player());
		// The new attributes must have arrived before a test opens a screen.
		waitForMessages();
	}
	// The window's width becomes part of the name. The two sizes differ in width, so their
	// pictures don't overwrite each other.
	void savePicture(const std::string &name) { savePictureWithWidth("flags_" + name); }

	void createTeam()
	{
		constexpr bool FOR_GOLD = true;
		team3v3Controller().createTeam(FOR_GOLD);
		waitForScreen<Team3v3TeamUI>();
	}
	void enterBattle()
	{
		team3v3Controller().startRandomMatching();
		// The hero appears later than the fight, and the pictures need both.
		ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<FlagFight>() && the<Scene>().hero(); }, 30));
	}
	// Defeats the hero on the host of the fight and on this device.
	void defeatHero()
	{
		// The host must know as well, or it would go on with a living hero.
		Battle::of(player())->sendToHost(SetFighterLife{.instance_id = player().id, .hp = 0});
		player().push(FighterLifeChanged{.instance_id = player().id, .hp = 0});
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, FlagPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(FlagPictureTest, Entry)
{
	openScreen<Team3v3Entry>();
	savePicture("entry");
	// A new player has used none of the daily battles; the battle test sees 4 after the first.
	EXPECT_EQ(readLabel("ttfRemainTimes"), "5");
	EXPECT_EQ(readLabel("ttfPositionName"), "灯卒") << "the lowest rank";
}

TEST_P(FlagPictureTest, RankingRewardsAndRules)
{
	openScreen<Team3v3Entry>();
	openScreen<Team3v3RankUI>();
	savePicture("ranks");
	EXPECT_EQ(readRow("nodeLIstBg", 1, "labelName"), "燕小七");
	// Closed before the next screen opens, so that it doesn't show in the next picture or answer
	// to the same label name.
	Team3v3RankUI::closeDlg();

	constexpr int MIDDLE_RANK = 3;
	openScreen<Team3v3PositionRewardUI>(MIDDLE_RANK);
	savePicture("position");
	EXPECT_EQ(readLabel("labelName"), "灯尉");
	Team3v3PositionRewardUI::closeDlg();

	openScreen<Team3v3IntroductionUI>();
	savePicture("rules");
}

TEST_P(FlagPictureTest, TeamBeforeAndAfterOthersJoin)
{
	createTeam();
	savePicture("room");
	EXPECT_TRUE(findVisibleNode("btnInvite")) << "a place is free";

	waitForTeammates(team3v3Controller());
	savePicture("team");
	// With three members no place is left, so the button to invite disappears.
	EXPECT_FALSE(findVisibleNode("btnInvite"));
}

TEST_P(FlagPictureTest, SelectedFriendIsMarked)
{
	createTeam();
	openScreen<Team3v3InviteUI>();
	tapRow("nodeListBg", 1);
	savePicture("invite");
	EXPECT_TRUE(findVisibleNode("nodeCalled"));
}

TEST_P(FlagPictureTest, SearchForOpponents)
{
	createTeam();
	waitForTeammates(team3v3Controller());
	tap("btnMatch");
	waitForScreen<Team3v3MatchingUI>();
	savePicture("matching");
	EXPECT_TRUE(findVisibleNode("btnStop"));
}

TEST_P(FlagPictureTest, BattleUntilTheHeroIsDefeated)
{
	enterBattle();
	fightUntilFirstHit();
	savePicture("battle");
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 5u) << "three players fight against three";

	defeatHero();
	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeRecover"); })) << "the countdown to the revival is missing";
	// Lets the countdown run for a second before the picture.
	tick(1);
	savePicture("fallen");
}

TEST_P(FlagPictureTest, VictoryWithStatistics)
{
	constexpr int WON = 1;
	enterBattle();
	// The result is pushed without finishing the battle, so the picture shows the same numbers in
	// each run.
	player().push(FlagBattleResult{.result = WON,
								   .remain_times = 4,
								   .total_times = 5,
								   .exp = 40,
								   .experience = 504,
								   .result_items = {{.player_id = player().id,
													 .name = "灯影",
													 .total_hurt_player = 48210,
													 .total_hurt_obj = 21300,
													 .total_kill = 3,
													 .total_assist = 5,
													 .total_bekilled = 1},
													{.name = "燕小七",
													 .total_hurt_player = 52640,
													 .total_hurt_obj = 9870,
													 .total_kill = 5,
													 .total_assist = 2,
													 .total_bekilled = 2}}});
	waitForScreen<Team3v3ResultUI>();
	savePicture("result");
	EXPECT_TRUE(findVisibleNode("sprWin"));
	// Kills, assists and defeats of the first entry, 3, 5 and 1. The second entry would read
	// 5/2/2, so this also checks which row comes first.
	EXPECT_EQ(readRow("nodeListBg", 1, "ttfTotals"), "3/5/1");
}
