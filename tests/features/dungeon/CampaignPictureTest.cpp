/*
 * Opens the campaign's screens in a running game, saves a picture of each and checks a few of
 * their texts and nodes. The constants at the top only tell `Shown` how to open a screen, while
 * the tests reach theirs by playing: through the map, a story, a fight or a defeat. The fixture
 * enters the game before each test. Pictures are saved only after the animations have come to
 * rest, since otherwise they would differ from run to run.
 */
#include "PictureSteps.h"
#include "Shown.h"
#include "TextsIn.h"
#include "WindowPictureTest.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/dungeon/DungeonFailUI.h"
#include "features/dungeon/DungeonResultUI.h"
#include "features/dungeon/DungeonRewardUI.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonStarRewardUI.h"
#include "features/story/StoryMgr.h"
#include "gameserver/Strength.h"
#include "scene/SceneEvents.h"

namespace {
const Shown barriers([] { DungeonSeriesUI::showDlg(SerieWish{1}); });
const Shown serieReward([] { DungeonRewardUI::showDlg(*the<BarrierSeriesCfg>().get(1)); });
const Shown starReward([] { DungeonStarRewardUI::showDlg(1, 9); });

class CampaignPictureTest : public PictureSteps<GamePictureTest> {
protected:
	static constexpr int FIRST_SERIES = 1, FIRST_BARRIER = 41000201;

	CampaignPictureTest() { enterGame(); }
};
}

TEST_F(CampaignPictureTest, ChapterMapOfANewPlayer)
{
	openScreen<DungeonEntryUI>();
	// The way across the map is drawn by actions on this node, so it is complete once none are
	// left.
	ASSERT_TRUE(wait([this] { return !findVisibleNode("chapterNode")->hasActions(); })) << "the way is still drawn";
	savePicture("chapter_map");
	EXPECT_EQ(readLabel("ttfGainStars") + "/" + readLabel("ttfTotalChapterStars"), "0/27");
}

TEST_F(CampaignPictureTest, BarriersAndTheStoryOfTheFirstOne)
{
	constexpr double SECONDS_UNTIL_SOMEBODY_SPEAKS = 5;
	openScreen<DungeonSeriesUI>(SerieWish{FIRST_SERIES});
	savePicture("barriers");
	EXPECT_EQ(readLabel("ttfSerieName"), the<BarrierSeriesCfg>().get(FIRST_SERIES)->name);

	tap("btnEnter");
	ASSERT_TRUE(wait([] { return the<StoryMgr>().isPlayingStory(); }, 20));
	tick(SECONDS_UNTIL_SOMEBODY_SPEAKS); // `wait` would tap through the story
	savePicture("barrier_fight");
	EXPECT_TRUE(isTextVisible(*the<Theatre>().stage(), "过路留灯。没灯，留钱。"));
	EXPECT_EQ(the<DungeonController>().getCurBarrier(), FIRST_BARRIER);
}

TEST_F(CampaignPictureTest, VictoryAndRewardCards)
{
	// Strengthens the hero so that automatic fighting can win the level within the 240 seconds
	// allowed below.
	setAttributesFrom(
		*server().onlinePlayers()[0], "test",
		{{BattleAttribute::hp, 50000}, {BattleAttribute::total_attack, 3000}, {BattleAttribute::hit, 5000}});
	enterBarrier(FIRST_BARRIER);
	fightUntilFirstHit();
	ASSERT_TRUE(wait([] { return DungeonResultUI::getBuiltInstance(); }, 240));
	// `nodeGoOn` appears only after the rewards have been shown, so the picture contains all of
	// them.
	ASSERT_TRUE(wait([this] { return findVisibleNode("nodeGoOn"); })) << "the animation with the rewards never ended";
	savePicture("victory");
	EXPECT_FALSE(findVisibleNode("nodeRoleHead")) << "the HUD hides while the hero celebrates";

	tap("btnContinue");
	ASSERT_TRUE(wait([this] { return findVisibleNode("freeCard2"); }));
	tap("freeCard2");
	tick(1.5); // the card turns
	savePicture("cards");
	EXPECT_FALSE(findVisibleNode("freeCard2")) << "the card is still closed";
}

TEST_F(CampaignPictureTest, AdviceAfterADefeat)
{
	enterBarrier(FIRST_BARRIER);
	// Killing the hero brings about the defeat without a fight.
	the<Scene>().hero()->forceDeath();
	waitForScreen<DungeonFailUI>();
	savePicture("defeat");
	EXPECT_FALSE(findVisibleNode("nodeFunctions")->children().empty());
}

TEST_F(CampaignPictureTest, ChapterMapOpensWithItsBackgroundLoaded)
{
	// Plays the arrival in town once more with a slow disk, then lets it deliver what has been
	// requested. Whatever the town loads in advance is therefore loaded before the map opens.
	SlowDisk diskOnArrival;
	the<Event>().Trigger(ON_ENTER_SCENE, the<Game>().getSceneID());
	tick();
	diskOnArrival.read();
	tick(1); // the player stands in town

	// From here on nothing is read until after the count, so the four background sheets have to be
	// in memory already when the map opens.
	SlowDisk disk;
	DungeonEntryUI::showDlg();
	// A frame has a place only once its picture is loaded.
	const auto isLoaded = [](Node *sheet) { return bool(dynamic_cast<Sprite &>(*sheet).frame()->place); };
	EXPECT_EQ(std::ranges::count_if(findVisibleNode("BgNode")->children(), isLoaded), 4);
	disk.read();
}
