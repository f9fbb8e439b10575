/*
 * Tests the box hunt from entering the fight to the report of the found boxes. A fight can end by
 * victory, timeout, defeat or leaving, and in each case the server has to receive exactly one
 * report with the boxes found so far. Boxes are either won by the hero's automatic fighting or
 * handed straight to the dungeon controller, which makes the counts predictable. The last test
 * feeds the rank and reward dialogs made-up activities and needs no fight.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityController.h"
#include "features/activity/ShowActivities.h"
#include "features/boxhunt/BeatBadBoyResultUI.h"
#include "features/boxhunt/BoxHuntDialogs.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonFailUI.h"
#include "gameserver/Activities.h"
#include "gameserver/Mail.h"
#include "gameserver/Strength.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"

namespace {
ScreenArg boxHuntArg()
{
	const auto &activities = the<ActivityController>().getActivities();
	const auto boxHunt = std::ranges::find(activities, ActivityKind::boxHunt, &Activity::act_temp_id);
	// Without a box hunt in the client's list an empty activity is passed on, so the dialogs can
	// be opened outside the event too.
	return {.record = boxHunt == activities.end() ? Activity() : *boxHunt};
}
const Shown rules([] { BeatBadBoyAboutUI::showDlg(boxHuntArg()); });
const Shown ranks([] { BeatBadBoyRankUI::showDlg(boxHuntArg()); });
const Shown rewards([] { BeatBadBoyRewardUI::showDlg(boxHuntArg()); });
const Shown result([] { BeatBadBoyResultUI::showDlg(); });

class BoxHuntTest : public Grown<GameTest> {
protected:
	BoxHuntTest() : Grown(32)
	{
		the<ActivityCalendar>().allOpen = true;
		updateAndSendAttributes(player());
		tick(0.2);
	}
	void enterFight()
	{
		the<GameSocket>().send(RequestActivities{});
		tick(0.2);
		for(int tap = 0; tap < 2; tap++) // the second tap comes before the reply
			the<ActivityController>().enterBoxHunt(*boxHuntArg().recordAs<Activity>());
		// The bout and the scene are awaited one after the other, because the hero can be used
		// only when the scene has been entered completely.
		ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<BoxHunt>() && !the<Game>().isTown(); }));
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
		tick(1);
		// The second tap came before the reply and must not have sent another request.
		EXPECT_EQ(server().countReceived<EnterBoxHunt>(), 1);
	}
	void collectBoxes(std::initializer_list<int> goodsIds)
	{
		// Skips the walking and picking up: each call hands over one piece of the given goods as
		// if it had been collected.
		for(const int goods : goodsIds)
			the<DungeonController>().collectItem({{RewardType::eGoods, 1, goods}});
	}
	void expectReport(int bigBoxes, int smallBoxes)
	{
		ASSERT_EQ(server().countReceived<ReportBoxHunt>(), 1);
		const auto report = *server().lastReceived<ReportBoxHunt>();
		// A big box is worth five points and a small one one point, so one big and six small boxes
		// give 11.
		EXPECT_EQ(report.points, 5 * bigBoxes + smallBoxes);
		EXPECT_EQ(report.box1, bigBoxes);
		EXPECT_EQ(report.box2, smallBoxes);
	}
	bool waitForTown()
	{
		return wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 20);
	}
	MainRole &hero() { return *the<Game>().getMainRole(); }
};
}

TEST_F(BoxHuntTest, BeatingAllThievesBringsAllBoxes)
{
	enterFight();
	hero().AIStart();
	// The limit lies below the fight's two minutes, so the result has to come from beating the
	// thieves and not from the timeout.
	ASSERT_TRUE(wait([] { return BeatBadBoyResultUI::getBuiltInstance(); }, 110));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfSmallNums"), "6/6");
	EXPECT_EQ(readLabel("ttfBigNums"), "1/1");
	const Hud &hud = *the<Huds>().at(HudKind::fighting);
	EXPECT_EQ(hud.node<Label>("ttfDrop1Num").text(), "1");
	EXPECT_EQ(hud.node<Label>("ttfDrop2Num").text(), "6");
	EXPECT_EQ(readLabel("ttfPoints"), "11");

	tick(130); // beyond the time limit, which must not report the result again
	expectReport(1, 6);

	tap("btnContinue");
	BeatBadBoyResultUI::closeDlg();
	EXPECT_TRUE(waitForTown());
	// Leaving after the result must not send a second report.
	expectReport(1, 6);
	EXPECT_GT(remainingActivityCooldown(player(), ActivityKind::boxHunt), 0);

	the<ActivityCalendar>().allOpen = false; // the event is over
	tick(0.2);
	EXPECT_EQ(player().data<MailBox>().mails.back().title, "糖盒争夺")
		<< "the reward for the player's rank arrives by mail";
}

TEST_F(BoxHuntTest, PointsAreCountedWhenTimeIsUp)
{
	enterFight();
	// The third item isn't a box and must not add to the two points.
	collectBoxes({FoundBoxes::SMALL, FoundBoxes::SMALL, 85010001});
	// Both effects outlast the fight, so the hero can't be defeated before the time is up.
	hero().superBody.ensureSecondsLeft(200);
	hero().invulnerable.ensureSecondsLeft(200);
	// With the second spent in enterFight this makes about 118 seconds, just short of the limit of
	// 120. The next three seconds pass it.
	tick(117);
	EXPECT_FALSE(BeatBadBoyResultUI::getInstance());

	tick(3);
	ASSERT_TRUE(BeatBadBoyResultUI::getBuiltInstance());
	tick(0.5);
	EXPECT_EQ(readLabel("ttfPoints"), "2");

	hero().forceDeath(); // too late to change the result
	tick(3);
	EXPECT_FALSE(DungeonFailUI::getInstance());
	expectReport(0, 2);
}

TEST_F(BoxHuntTest, DefeatedPlayerKeepsFoundBoxes)
{
	enterFight();
	collectBoxes({FoundBoxes::BIG, FoundBoxes::SMALL, FoundBoxes::SMALL});
	hero().forceDeath();
	ASSERT_TRUE(wait([] { return DungeonFailUI::getBuiltInstance(); }));
	// Waits beyond the time limit, which must neither open the result after a defeat nor send
	// another report.
	tick(125);
	EXPECT_FALSE(BeatBadBoyResultUI::getInstance());
	expectReport(1, 2);
}

TEST_F(BoxHuntTest, LeavingPlayerKeepsFoundBoxes)
{
	enterFight();
	collectBoxes({FoundBoxes::SMALL});
	// Leaving in the middle of the fight asks for confirmation first, and the report still has to
	// go out.
	tap("btnExit");
	tapAlertButton("btnOk");
	EXPECT_TRUE(waitForTown());
	expectReport(0, 1);
}

TEST_F(BoxHuntTest, ScreensShowTheOwnRankAndTheRanksForEachReward)
{
	const auto makeActivity = [](std::vector<int> value) {
		Activity activity;
		activity.value = std::move(value);
		return activity;
	};

	// The rank is the third counter. A rank of 0, a rank of 100 and a missing counter are all
	// shown as unranked.
	for(const auto &[value, expectedRank] :
		{std::pair(std::vector{9, 0, 12}, "12"), {{9, 0, 0}, "未上榜"}, {{9, 0, 100}, "未上榜"}, {{9}, "未上榜"}}) {
		BeatBadBoyRankUI::showDlg(ScreenArg{.record = makeActivity(value)});
		tick(0.5);
		EXPECT_EQ(readLabel("ttfMyRank"), expectedRank);
		BeatBadBoyRankUI::closeDlg();
		tick(0.5);
	}

	server().answer<RequestActivityRankRewards>([](Player &, const RequestActivityRankRewards &) {
		// The ranges cover three forms: a single rank leaves this label empty, 11 to 20 is written
		// as a range, and the row from 1000 on is open-ended and doesn't show its upper bound.
		return ActivityRankRewards{{{1, 1}, {5, 5}, {11, 20}, {1000, 2000}}};
	});
	BeatBadBoyRewardUI::showDlg(ScreenArg{.record = makeActivity({})});
	tick(0.5);
	tap("btnTab2");
	tick(0.2);
	const auto readRanks = [&](int row) {
		return findList("nodeRankRewardBg").get_item(row)->find<Label>("ttfFourBehind")->text();
	};
	EXPECT_EQ(readRanks(1), "");
	EXPECT_EQ(readRanks(2), "");
	EXPECT_EQ(readRanks(3), "第11-20名");
	EXPECT_EQ(readRanks(4), "1000名以后");
}
