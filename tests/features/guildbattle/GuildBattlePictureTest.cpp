/*
 * Opens the guild battle's screens in several window sizes, saves a picture of each state and
 * checks a few labels or nodes, so that a picture of an empty or wrong screen doesn't pass
 * unnoticed. The war on the server is first brought to the phase that a screen needs, or the
 * screen gets made-up data directly. The fixture's constructor waits for the messages of the setup
 * before a test opens anything.
 */
#include "PictureSteps.h"
#include "WindowPictureTest.h"
#include "features/guildbattle/BattleDay.h"
#include "features/guildbattle/GuildBattleEntry.h"
#include "features/guildbattle/GuildBattleMatchingUI.h"
#include "features/guildbattle/GuildBattleResults.h"

namespace {
using enum GUILD_BATTLE_STATE::Value;

class GuildBattlePictureTest : public BattleDay<PictureSteps<WindowPictureTest>> {
protected:
	GuildBattlePictureTest() { waitForMessages(); }

	void savePicture(const std::string &name) { savePictureWithWidth("guild_battle_" + name); }

	// The guild has qualified for the final.
	void beginFinal()
	{
		// The order follows the evening: the application comes first, and the result is entered
		// before FINAL_PREPARE, so that the guild is qualified when the final is prepared.
		ASSERT_EQ(war().applyForCity(player()), 0);
		enterPhase(QUALIFY);
		war().addQualifyingResult(Guild::of(player()), {.damageShare = 1, .seconds = 70});
		enterPhase(FINAL_PREPARE);
		enterPhase(FINAL);
	}
	void openTodaysCity()
	{
		openScreen<GuildBattleEntry>();
		// Row 1 is today's city, because the list puts it before the others.
		tapRow("nodeCityList", 1);
		waitForScreen<GuildBattleCityDetailUI>();
	}
	bool hasChildren(const char *nodeName) { return !findVisibleNode(nodeName)->children().empty(); }
};
INSTANTIATE_TEST_SUITE_P(Windows, GuildBattlePictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(GuildBattlePictureTest, CitiesAndRules)
{
	openScreen<GuildBattleEntry>();
	savePicture("cities");
	EXPECT_EQ(readRow("nodeCityList", 1, "ttfCityName"), "灯影城") << "today's city comes first";

	openScreen<GuildBattleIntroductionUI>();
	savePicture("rules");
}

TEST_P(GuildBattlePictureTest, CityAfterTheApplication)
{
	ASSERT_EQ(war().applyForCity(player()), 0);
	openTodaysCity();
	savePicture("city");
	EXPECT_EQ(readLabel("ttfApply"), "已报名");
	EXPECT_TRUE(findVisibleNode("sprOwn")) << "the row of the player's guild is marked";
}

TEST_P(GuildBattlePictureTest, RewardsOfACity)
{
	openTodaysCity();
	tap("btnReward");
	waitForScreen<GuildBattleRewardUI>();
	savePicture("rewards");
	EXPECT_TRUE(hasChildren("nodeWinRewardListBG"));
	EXPECT_TRUE(hasChildren("nodeLoseRewardListBG"));

	tap("btnOwnerReward");
	tick();
	savePicture("keep");
	EXPECT_TRUE(hasChildren("nodeOwnerRewardListBG"));
}

TEST_P(GuildBattlePictureTest, SearchForOpponentsInTheFinal)
{
	beginFinal();
	openTodaysCity();
	savePicture("final");
	EXPECT_EQ(readLabel("ttfListTitle"), "攻城联盟");

	tap("btnEnterGame");
	waitForScreen<GuildBattleMatchingUI>();
	savePicture("matching");
	EXPECT_TRUE(findVisibleNode("btnCancel"));
}

TEST_P(GuildBattlePictureTest, MatchOfTheFinalAndItsResult)
{
	beginFinal();
	openTodaysCity();
	tap("btnEnterGame");
	waitForScene();
	fightUntilFirstHit();
	savePicture("fight");
	// Six fighters less the hero, who isn't among the objects found, make 5.
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 5u) << "three players fight against three";

	// The match has to run to its end first, hence the long limit.
	waitForScreen<GuildBattleFinalSingleResultUI>(100);
	savePicture("fight_result");
	EXPECT_GT(std::stoi(readLabel("ttfScore")), 0);
}

TEST_P(GuildBattlePictureTest, FinalScores)
{
	beginFinal();
	war().addFinalPoints(Guild::of(player()), 80);
	war().addFinalPoints(war().owner(), 100);
	enterPhase(FINAL_END);
	waitForScreen<GuildBattleFinalResultUI>();
	savePicture("final_result");
	// Compared with the server's totals and not with 80 and 100, so the check also holds if other
	// points are added.
	EXPECT_EQ(readLabel("ttfAttackerScore"), std::to_string(war().attackerPoints));
	EXPECT_EQ(readLabel("ttfDefenderScore"), std::to_string(war().defenderPoints));
}

TEST_P(GuildBattlePictureTest, QualifyingResult)
{
	constexpr int STILL_FIGHTING = -1;
	// The player's own guild is put second, so the labels below prove that its row is picked and
	// not the first one.
	openScreen<GuildBattleQualifyResultUI>(GuildQualifyingResult{
		{{.rank = 1, .guild_id = ObjId(1), .guild_name = "夜航社", .total_hurt = 2410300, .duration = 238},
		 {.rank = 2, .guild_id = serverGuild().id, .guild_name = "松风寨", .total_hurt = 1862400, .duration = 276},
		 {.rank = 3, .guild_id = ObjId(3), .guild_name = "铁马堂", .total_hurt = 1715900, .duration = 291},
		 {.rank = 4,
		  .guild_id = ObjId(4),
		  .guild_name = "晚照阁",
		  .total_hurt = 1340200,
		  .duration = STILL_FIGHTING}}});
	savePicture("qualify_result");
	EXPECT_EQ(readLabel("ttfTotalHurt"), "1862400");
	// 276 seconds are 4 * 60 + 36.
	EXPECT_EQ(readLabel("ttfDuration"), "04:36");
}

TEST_P(GuildBattlePictureTest, DayWithoutABattle)
{
	constexpr int HOUR = 3600, DAY = 24 * HOUR;
	player().push(GuildBattleState{.open_remain_time = 2 * DAY + 5 * HOUR});
	tick();
	GuildBattleEntry::showDlg();
	waitForScreen<GuildBattleLockedUI>();
	savePicture("closed");
	// The countdown has already begun, so slightly less than 5 hours are left after the two days,
	// and the hours are rounded down to 4.
	EXPECT_EQ(readLabel("ttfRemainTime"), "2天4小时");
}
