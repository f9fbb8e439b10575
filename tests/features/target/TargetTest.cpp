/*
 * Tests growth targets, daily tasks and the strategy page against the test server. A test first
 * prepares the player's progress or replaces an answer of the server, then opens a screen, waits
 * until it is built and taps its buttons. The results are read from the labels, the open dialogs
 * and the number of claims that the server has received. Many taps depend on time, so the ticks
 * between them are part of what is tested.
 */
#include "WindowPictureTest.h"
#include "config/tables/TargetCfg.h"
#include "features/GrownTest.h"
#include "features/reward/RewardController.h"
#include "features/target/TargetUI.h"
#include "features/task/TaskUI.h"
#include "gameserver/Tasks.h"
#include "gameserver/Wardrobe.h"
#include "ui/Navigation.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
class TargetPictureTest : public Grown<WindowPictureTest> {};
class TargetTest : public Grown<GameTest> {
protected:
	// Makes the server report only this one of its targets as reached. 0 for none.
	void setReachedTarget(int index)
	{
		// The index counts the targets in the reply, which lacks type 4, so from there on it is
		// one less than the type: index 10 is type 11. It is captured by value because the answer
		// is used after this function has returned.
		server().answer<RequestGrowthTargets>([index](Player &, const RequestGrowthTargets &) {
			constexpr uint8_t PENDING = 1, REACHED = 2;
			GrowthTargets reply;
			for(int type = 1; type <= 19; type++) {
				if(type == 4) // the table has no row of this type
					continue;
				const int targetIndex = int(reply.targets.size()) + 1;
				reply.targets.push_back({uint8_t(type), 1, targetIndex == index ? REACHED : PENDING});
			}
			return reply;
		});
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, TargetPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

// Strengthened equipment reaches a target. Taking its reward opens the next one.
TEST_P(TargetPictureTest, ReachedTargetPaysAndOpensTheNext)
{
	wearNewItem(player(), 81500101, 5);
	the<Screens>().show("TargetUI");
	ASSERT_TRUE(wait([] { return TargetUI::getBuiltInstance(); }));
	tick(1);
	savePictureWithWidth("targets");
	EXPECT_EQ(readLabel("ttfTargetDesc"), "任一装备强化至5级");

	const int coinsBefore = player().role.ga.coin;
	tap("btnGetTarget");
	tick(1);
	EXPECT_EQ(player().role.ga.coin, coinsBefore + 2000);
	// The next target may have been reached as well, so an enabled button is fine as long as it
	// belongs to another description.
	EXPECT_FALSE(isDialogButtonEnabled("btnGetTarget") && readLabel("ttfTargetDesc") == "任一装备强化至5级");

	tap("btnStrategy");
	tick(0.5);
	savePictureWithWidth("strategy");

	tap("btnRes");
	tick(0.2);
	savePictureWithWidth("strategy_resources");

	the<UIMgr>().closeAllDlg();
	tick(1);
	TaskUI::showDlg();
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tick(0.5);
	tap("btnTarget");
	tick(0.5);
	savePictureWithWidth("task_targets");
}

TEST_F(TargetTest, ReachedTargetAddsAClaimableReward)
{
	const auto countClaimable = [] { return the<RewardController>().getGiftCounts().target_reward_num; };
	// Lets the counts from the login settle first, so that a late one isn't taken for the new
	// reward.
	tick(3);
	const int claimableBefore = countClaimable();
	wearNewItem(player(), 81500101, 5);
	EXPECT_TRUE(wait([&] { return countClaimable() > claimableBefore; }, 5));
}

TEST_F(TargetTest, ScreenOpensAtTheFirstReachedTarget)
{
	setReachedTarget(10);
	TargetUI::showDlg();
	ASSERT_TRUE(wait([] { return TargetUI::getBuiltInstance(); }));
	tick(1);
	EXPECT_EQ(findList("nodeTitles").get_cur_page(), 2);
	EXPECT_EQ(findList("nodeTitles").get_selectedIndex(), 10);
	EXPECT_TRUE(isDialogButtonEnabled("btnGetTarget"));

	// From now on no target is reported as reached, as after a paid reward. With nothing left to
	// jump to, the list must keep its selection.
	setReachedTarget(0);
	server().answer<ClaimGrowthTargetReward>(
		[](Player &, const ClaimGrowthTargetReward &) { return GrowthTargetRewardClaimed{}; });
	tap("btnGetTarget");
	tick(1);
	EXPECT_FALSE(isDialogButtonEnabled("btnGetTarget"));
	EXPECT_EQ(findList("nodeTitles").get_selectedIndex(), 10) << "the selected target stays selected";
}

TEST_F(TargetTest, RewardCannotBeTakenAgainBeforeTheListIsUpdated)
{
	constexpr int CHAPTER_MAP = 0, REQUIRED_BARRIERS = 3; // of a daily task
	setReachedTarget(1);
	// Confirms the claim, while the list from the server still shows target 1 as reached. So only
	// the client can prevent a second claim.
	server().answer<ClaimGrowthTargetReward>([](Player &, const ClaimGrowthTargetReward &request) {
		return GrowthTargetRewardClaimed{0, request.type};
	});
	countDailyTaskProgress(player(), CHAPTER_MAP, REQUIRED_BARRIERS);
	const auto tapTwice = [this](const char *button) {
		tick(0.5);
		// Slow answers widen the gap between the claim and the updated list, in which the second
		// tap falls.
		setLatency(0.4);
		for(int taps = 0; taps < 2; taps++) {
			tap(button);
			tick(1);
		}
		setLatency(0);
		tick(1);
		the<UIMgr>().closeAllDlg();
		tick(1);
	};

	TargetUI::showDlg();
	ASSERT_TRUE(wait([] { return TargetUI::getBuiltInstance(); }));
	tapTwice("btnGetTarget");
	EXPECT_EQ(server().countReceived<ClaimGrowthTargetReward>(), 1);

	TaskUI::showDlg(ScreenArg{.number = 2});
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tapTwice("ttfEverydayTaskFindPath");
	EXPECT_EQ(server().countReceived<ClaimEverydayTaskReward>(), 1);
}

TEST_F(TargetTest, DailyRewardsCanBeTakenInQuickSuccession)
{
	// Progress of 10 completes a daily task for each of the three functions. The taps all hit the
	// same place, since the next finished task moves up when a reward is taken.
	for(const int function : {0, int(FunctionIDS::Mount), int(FunctionIDS::Draw)})
		countDailyTaskProgress(player(), function, 10);
	TaskUI::showDlg(ScreenArg{.number = 2});
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tick(1);
	for(int taps = 0; taps < 3; taps++) {
		tap("ttfEverydayTaskFindPath");
		tick(0.3);
	}
	EXPECT_EQ(server().countReceived<ClaimEverydayTaskReward>(), 3);
}

TEST_F(TargetTest, EachTargetLeadsToItsFeature)
{
	// A set, so that a function shared by several targets is opened only once.
	std::set<int> functions;
	for(auto &[id, row] : the<TargetCfg>().getTargets())
		functions.insert(row.function_id);
	for(const int function : functions) {
		goToFunction(function);
		EXPECT_TRUE(wait([] { return !the<UIMgr>().getShowingDlgs().empty(); }, 2)) << function;
		the<UIMgr>().closeAllDlg();
		tick(1);
	}
}

TEST_F(TargetTest, StrategyPageLeadsToUnlockedFeatures)
{
	// Taps the rows without a tick between them, so two equal rows make a double tap. An ASSERT in
	// here leaves only the lambda, not the test.
	const auto openStrategy = [this](const char *category, std::initializer_list<int> rows) {
		the<Screens>().show("TargetUI", {.number = TargetUI::Strategy});
		ASSERT_TRUE(wait([] { return TargetUI::getBuiltInstance(); }));
		tick(1);
		tap(category);
		for(const int row : rows)
			tapRow("nodeWays", row);
		tick(1);
	};

	openStrategy("btnStrength", {1});
	EXPECT_TRUE(the<Screens>().findScreen("EquipUI"));

	the<UIMgr>().closeAllDlg();
	openStrategy("btnRes", {6, 2});
	EXPECT_TRUE(the<Screens>().findScreen("DrawUI")) << "the second tap selects a way of the group";

	the<UIMgr>().closeAllDlg();
	openStrategy("btnRes", {2, 2}); // a double tap
	EXPECT_TRUE(TargetUI::getBuiltInstance()) << "a double tap opens the group, but selects no way";

	the<UIMgr>().closeAllDlg();
	// After this push, which names only Camp, the way chosen below must not open the tower.
	player().push(FunctionsOpened{1, {FunctionIDS::Camp}});
	openStrategy("btnRes", {1, 2});
	EXPECT_FALSE(the<Screens>().findScreen("TowerUI"));
}

// Both screens open each other repeatedly.
TEST_F(TargetTest, StrategyPageAndChapterMapLeadToEachOther)
{
	constexpr int EXPERIENCE_ROW = 2, BARRIERS_ROW = 1;
	setLatency(0); // the test gives each screen a fixed time
	// The last dialog of the list is the one in front. At least one has to be open, since back()
	// of an empty list is undefined.
	const auto getFrontDialog = [] { return the<UIMgr>().getShowingDlgs().back(); };
	const auto openChapterMap = [&] {
		tap("btnRes");
		tapRow("nodeWays", EXPERIENCE_ROW);
		// This pause separates the two taps. Without it they could count as a double tap, which
		// opens the group but selects no way.
		tick(0.5);
		tapRow("nodeWays", BARRIERS_ROW);
		tick(1);
		// Compares with the front dialog, because it isn't enough that the map exists somewhere
		// below the strategy page.
		ASSERT_EQ(getFrontDialog(), the<Screens>().findScreen("DungeonEntryUI")->dialog());
	};

	const auto openStrategyPage = [&] {
		tap("serie1");
		tick(1);
		tap("btnStronger");
		tick(1);
		ASSERT_EQ(getFrontDialog(), TargetUI::getBuiltInstance()->dialog());
		EXPECT_TRUE(findVisibleNode("btnRes")) << "the strategy page is open";
	};

	TargetUI::showDlg();
	tick(1);
	the<Screens>().show("DungeonEntryUI"); // as the button of a target does
	tick(1);
	openStrategyPage();
	openChapterMap();
	openStrategyPage();
}

// When a reward is taken, the next task moves up under the finger, and its button opens another screen.
TEST_F(TargetTest, DoubleTapOnADailyRewardOpensNothingElse)
{
	constexpr int CHAPTER_MAP = 0, REQUIRED_BARRIERS = 3; // of a daily task
	setLatency(0); // the second tap has to follow quickly
	// Otherwise dialogs that open in town would be counted in the last check.
	closeTownDialogs();
	countDailyTaskProgress(player(), CHAPTER_MAP, REQUIRED_BARRIERS);
	TaskUI::showDlg(ScreenArg{.number = 2});
	ASSERT_TRUE(wait([] { return TaskUI::getBuiltInstance(); }));
	tick(0.5);
	for(int taps = 0; taps < 2; taps++) {
		tap("ttfEverydayTaskFindPath");
		// At this distance the second tap has to be ignored, while taps 0.3 s apart must each take
		// a reward in DailyRewardsCanBeTakenInQuickSuccession. A change to the blocking time has
		// to satisfy both.
		tick(0.2);
	}

	EXPECT_EQ(server().countReceived<ClaimEverydayTaskReward>(), 1);
	EXPECT_TRUE(TaskUI::getBuiltInstance());
	EXPECT_EQ(the<UIMgr>().getShowingDlgs().size(), 1u);
}
