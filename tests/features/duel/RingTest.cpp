#include "AlertHand.h"
#include "Shown.h"
#include "features/GrownTest.h"
#include "features/duel/Duel.h"
#include "features/ladder/FightReport.h"
#include "features/login/LoginEvents.h"
#include "features/ring/RingController.h"
#include "features/ring/RingResultUI.h"
#include "features/ring/RingUI.h"
#include "net/messages/pt_12.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

namespace {
const Shown won([] { RingResultUI::showDlg(true, 50, 20, RewardItems{{RewardType::eArenaPoint, 60}}); });

class RingTest : public Grown<GameTest> {
protected:
	void open()
	{
		RingUI::showDlg();
		ASSERT_TRUE(wait([] { return RingUI::standing(); }));
		tick(0.5);
	}
	void fight() // with the first of the list, as far as the sign
	{
		tap(RingUI::standing()->node("btnChallenge"));
		ASSERT_TRUE(wait([this] { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }));
	}
	Duel *duel() { return the<SceneFeatures>().current<Duel>(); }
	MainRole &hero() { return *the<Game>().getMainRole(); }
};
}

TEST_F(RingTest, WhoWinsTakesThePlaceAndComesBackToTheRing)
{
	open();
	const int before = the<RingController>().getRingInfo().rank;
	EXPECT_EQ(label("ttfRank1"), "第" + std::to_string(before - 3) + "名");
	fight();
	EXPECT_EQ(server().last<CCMD23201>()->player_id, duel()->rival.player_id);
	EXPECT_EQ(duel()->opponent()->attr.hpLim, duel()->opponent()->attr.hp);
	duel()->opponent()->forceDeath();
	ASSERT_TRUE(wait([this] { return server().count<CCMD23202>(); }));
	hero().forceDeath(); // of two who fall the first has lost
	ASSERT_TRUE(wait([] { return RingResultUI::standing(); }, 20));
	EXPECT_EQ(server().count<CCMD23202>(), 1);
	EXPECT_EQ(label("labelRank"), std::to_string(before - 3));
	EXPECT_EQ(label("labelRankUp"), "3)");
	tap(RingResultUI::standing()->node("btnExit"));
	ASSERT_TRUE(wait([] { return RingUI::standing(); }));
	EXPECT_EQ(label("ttfMyRank"), std::to_string(before - 3));
	EXPECT_TRUE(label("ttfCD").starts_with("00:04:5")) << label("ttfCD");
	EXPECT_EQ(server().count<CCMD12005>(), 1);
}

TEST_F(RingTest, WhoLeavesHasLostAndSeesIt)
{
	open();
	fight();
	EXPECT_TRUE(duel()->askToLeave());
	EXPECT_EQ(askedByAlert(), "此时离开将判为落败，是否退出？");
	answerAlert("btnOk");
	ASSERT_TRUE(wait([] { return RingResultUI::standing(); }, 20));
	EXPECT_EQ(server().last<CCMD23202>()->result, 2);
}

TEST_F(RingTest, AfterALostLineNobodyIsToldWhoFell)
{
	open();
	fight();
	the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
	EXPECT_FALSE(duel());
	hero().forceDeath();
	tick(1);
	EXPECT_EQ(server().count<CCMD23202>(), 0);
}

TEST_F(RingTest, ReportsSayWhatBecameOfTheRank)
{
	const std::pair<DATA_RING_REPORT, const char *> cases[] = {
		{{.defender_name = "甲", .fight_flag = 1, .fight_result = 1, .old_rank = 9, .new_rank = 4},
		 "你挑战了甲, 你胜了，排名升至第4名"},
		{{.defender_name = "甲", .fight_flag = 1, .fight_result = 1, .old_rank = 4, .new_rank = 4},
		 "你挑战了甲, 你胜了，排名仍为第4名"},
		{{.defender_name = "甲", .fight_flag = 1, .fight_result = 2, .old_rank = 4, .new_rank = 4},
		 "你挑战了甲, 你败了，排名仍为第4名"},
		{{.defender_name = "甲", .fight_flag = 2, .fight_result = 1, .old_rank = 4, .new_rank = 4},
		 "甲挑战了你，你胜了，排名仍为第4名"},
		{{.defender_name = "甲", .fight_flag = 2, .fight_result = 2, .old_rank = 4, .new_rank = 9},
		 "甲挑战了你，你败了，排名降至第9名"}};
	for(auto &[report, expected] : cases) {
		const auto line = formatReport(report, "ring");
		std::string words;
		for(Node *part : line->children())
			words += dynamic_cast<Label &>(*part).text();
		EXPECT_EQ(words, expected);
	}
}
