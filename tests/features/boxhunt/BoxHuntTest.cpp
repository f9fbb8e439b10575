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
ScreenArg hunt()
{
	const auto &all = the<ActivityController>().getActivities();
	const auto it = std::ranges::find(all, ActivityKind::boxHunt, &Activity::act_temp_id);
	return {.record = it == all.end() ? Activity() : *it};
}
const Shown rules([] { BeatBadBoyAboutUI::showDlg(hunt()); });
const Shown ranks([] { BeatBadBoyRankUI::showDlg(hunt()); });
const Shown rewards([] { BeatBadBoyRewardUI::showDlg(hunt()); });
const Shown result([] { BeatBadBoyResultUI::showDlg(); });

class BoxHuntTest : public Grown<GameTest> {
protected:
	BoxHuntTest() : Grown(32)
	{
		the<ActivityCalendar>().allOpen = true;
		updateAndSendAttributes(player());
		tick(0.2);
	}
	void enter()
	{
		the<GameSocket>().send(AskActivities{});
		tick(0.2);
		for(int tap = 0; tap < 2; tap++) // the second tap comes before the reply
			the<ActivityController>().enterBoxHunt(*hunt().recordAs<Activity>());
		ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<BoxHunt>() && !the<Game>().isTown(); }));
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
		tick(1);
		EXPECT_EQ(server().countReceived<HuntBoxes>(), 1);
	}
	void find(std::initializer_list<int> boxes)
	{
		for(const int goods : boxes)
			the<DungeonController>().collectItem({{RewardType::eGoods, 1, goods}});
	}
	void expectTold(int big, int small)
	{
		ASSERT_EQ(server().countReceived<CCMD13405>(), 1);
		const auto told = *server().lastReceived<CCMD13405>();
		EXPECT_EQ(std::tuple(told.points, told.box1, told.box2), std::tuple(5 * big + small, big, small));
	}
	bool backInTown()
	{
		return wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 20);
	}
	MainRole &hero() { return *the<Game>().getMainRole(); }
};
}

TEST_F(BoxHuntTest, BeatingAllThievesBringsAllBoxes)
{
	enter();
	hero().AIStart();
	ASSERT_TRUE(wait([] { return BeatBadBoyResultUI::getBuiltInstance(); }, 110));
	tick(0.5);
	EXPECT_EQ(label("ttfSmallNums"), "6/6");
	EXPECT_EQ(label("ttfBigNums"), "1/1");
	const Hud &hud = *the<Huds>().at(HudKind::fighting);
	EXPECT_EQ(hud.node<Label>("ttfDrop1Num").text() + hud.node<Label>("ttfDrop2Num").text(), "16");
	EXPECT_EQ(label("ttfPoints"), "11");
	tick(130); // beyond the time limit, which must not report the result again
	expectTold(1, 6);
	tap("btnContinue");
	BeatBadBoyResultUI::closeDlg();
	EXPECT_TRUE(backInTown());
	expectTold(1, 6);
	EXPECT_GT(remainingActivityCooldown(player(), ActivityKind::boxHunt), 0);
	the<ActivityCalendar>().allOpen = false; // the event is over
	tick(0.2);
	EXPECT_EQ(player().data<MailBox>().mails.back().title, "糖盒争夺")
		<< "the reward for the player's rank arrives by mail";
}

TEST_F(BoxHuntTest, PointsAreCountedWhenTimeIsUp)
{
	enter();
	find({FoundBoxes::SMALL, FoundBoxes::SMALL, 85010001});
	hero().superBody.runAtLeast(200);
	hero().invulnerable.runAtLeast(200);
	tick(117);
	EXPECT_FALSE(BeatBadBoyResultUI::getInstance());
	tick(3);
	ASSERT_TRUE(BeatBadBoyResultUI::getBuiltInstance());
	tick(0.5);
	EXPECT_EQ(label("ttfPoints"), "2");
	hero().forceDeath(); // too late to change the result
	tick(3);
	EXPECT_FALSE(DungeonFailUI::getInstance());
	expectTold(0, 2);
}

TEST_F(BoxHuntTest, DefeatedPlayerKeepsFoundBoxes)
{
	enter();
	find({FoundBoxes::BIG, FoundBoxes::SMALL, FoundBoxes::SMALL});
	hero().forceDeath();
	ASSERT_TRUE(wait([] { return DungeonFailUI::getBuiltInstance(); }));
	tick(125);
	EXPECT_FALSE(BeatBadBoyResultUI::getInstance());
	expectTold(1, 2);
}

TEST_F(BoxHuntTest, LeavingPlayerKeepsFoundBoxes)
{
	enter();
	find({FoundBoxes::SMALL});
	tap("btnExit");
	answerAlert("btnOk");
	EXPECT_TRUE(backInTown());
	expectTold(0, 1);
}

TEST_F(BoxHuntTest, OwnRankAndRewardTiersAreLabelled)
{
	const auto act = [](std::vector<int> value) {
		Activity it;
		it.value = std::move(value);
		return it;
	};
	for(const auto &[value, words] :
		{std::pair(std::vector{9, 0, 12}, "12"), {{9, 0, 0}, "未上榜"}, {{9, 0, 100}, "未上榜"}, {{9}, "未上榜"}}) {
		BeatBadBoyRankUI::showDlg(ScreenArg{.record = act(value)});
		tick(0.5);
		EXPECT_EQ(label("ttfMyRank"), words);
		BeatBadBoyRankUI::closeDlg();
		tick(0.5);
	}
	server().answer<CCMD13406>([](Player &, const CCMD13406 &) {
		return SCMD13406{{{1, 1}, {5, 5}, {11, 20}, {1000, 2000}}};
	});
	BeatBadBoyRewardUI::showDlg(ScreenArg{.record = act({})});
	tick(0.5);
	tap("btnTab2");
	tick(0.2);
	const auto words = [&](int row) {
		return list("nodeRankRewardBg").get_item(row)->find<Label>("ttfFourBehind")->text();
	};
	EXPECT_EQ(std::vector({words(1), words(2), words(3), words(4)}),
			  std::vector<std::string>({"", "", "第11-20名", "1000名以后"}));
}
