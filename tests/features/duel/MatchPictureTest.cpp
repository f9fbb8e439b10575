/*
 * Walks through the ladder and the tournament from the first window to the result and saves a
 * picture at each stop, once per window size. The ladder test feeds the windows fixed numbers,
 * while the tournament test moves the clock from hour to hour and plays real fights. The steps
 * build on each other: a picture is right only if the earlier taps and waits have brought the game
 * to that stage. The pauses before the pictures let windows and figures settle.
 */
#include "WindowPictureTest.h"
#include "features/GrownTest.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/duel/Duel.h"
#include "features/mars/MarsController.h"
#include "features/mars/MarsUI.h"
#include "features/pvp/PvpController.h"
#include "features/pvp/PvpEntry.h"
#include "features/pvp/PvpResultUI.h"
#include "gameserver/Cup.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

namespace {
class MatchPictureTest : public Grown<WindowPictureTest> {
protected:
	MatchPictureTest() : Grown(42, 5000000) { the<Days>().setDayLength(60); }
	void advanceToHour(int hour)
	{
		// The extra 0.1 puts the clock just past the hour instead of on its edge.
		the<WallClock>().advance(the<Days>().realSecondsUntil(hour) + 0.1);
		tick(2);
	}
	void pictureFight(const std::string &name)
	{
		// A failed ASSERT leaves only this helper, so the calling test goes on after it. The wait
		// ends as soon as a duel exists; the hero starts to fight by himself only 9 seconds later.
		ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<Duel>(); }));
		tick(9);
		the<Game>().getMainRole()->AIStart();
		tick(4);
		savePictureWithWidth(name);
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, MatchPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(MatchPictureTest, FromTheLadderToTheResult)
{
	// The three reports are 700, 7000 and 90000 seconds older than system_time, so the list shows
	// an age in minutes, one in hours and one in days.
	server().answer<RequestMatchedDuelState>([](Player &, const RequestMatchedDuelState &) {
		return MatchedDuelState{
			.position_lv = 4,
			.exp = 560,
			.exp_limit = 900,
			.total_fight_times = 128,
			.win_times = 79,
			.win_streak = 3,
			.remain_fight_times = 8,
			.next_reward_position_lv = 5,
			.system_time = 100000,
			.pvp_reports = {{99300, {}, "青衫客", 1}, {93000, {}, "燕小七", 2}, {10000, {}, "南山樵", 1}},
			.server_name = "灯影城",
			.hp_mult = 3,
			.factor_five_gold = 20,
			.factor_ten_gold = 50};
	});
	PvpEntry::showDlg();
	tick(2);
	savePictureWithWidth("pvp_entry");

	tap("btnPositionReward");
	tick(1);
	savePictureWithWidth("pvp_position_reward");

	PvpPositionRewardUI::closeDlg();
	PvpIntroductionUI::showDlg();
	tick(1);
	savePictureWithWidth("pvp_introduction");

	PvpIntroductionUI::closeDlg();
	tick(1);
	tap("btnMatch");
	tick(2);
	savePictureWithWidth("pvp_waiting");

	ASSERT_TRUE(wait([] { return the<PvpController>().matching_state() == MatchingStateType::playing; }));
	tap("btnPanel");
	tick(0.5);
	savePictureWithWidth("pvp_matched");

	pictureFight("pvp_hud");
	// The window opens with made-up values, so the picture doesn't depend on how the fight goes.
	// The numbers fit together: (24 + 12 + 9) * 2 = 90 experience, and 560 from the state above
	// plus 90 gives 650.
	PvpResultUI::showDlg(MatchedDuelResult{.fight_result = 1,
										   .reward_factor = 2,
										   .base_exp = 24,
										   .extra_base_exp = 12,
										   .daily_win_streak = 3,
										   .win_streak_exp = 9,
										   .total_exp = 90,
										   .total_spirit = 120,
										   .position_lv = 4,
										   .pvp_exp = 650,
										   .is_extra_reward_timeslot = 1});
	tick(3);
	savePictureWithWidth("pvp_result");
}

TEST_P(MatchPictureTest, FromTheSelectionToTheRounds)
{
	advanceToHour(2);
	MarsUI::showDlg();
	tick(1);
	savePictureWithWidth("mars_none");

	advanceToHour(9);
	// The points are added on the server before the search, so the selection already has a score
	// for this player.
	Cup::of(server()).addPoints(player().id, 5);
	tap("btnMatch");
	tick(2);
	savePictureWithWidth("mars_selection");

	ASSERT_TRUE(wait([] { return the<MarsController>().matching_state() == MatchingStateType::playing; }));
	tick(0.5);
	savePictureWithWidth("mars_matched");

	pictureFight("mars_selection_hud");
	// The fight is played to its end, which can take long, hence the limit of 300 instead of the
	// default.
	ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, 300));
	tick(1);
	savePictureWithWidth("mars_selection_result");

	tap("btnClose");
	ASSERT_TRUE(wait([] { return MarsUI::getBuiltInstance(); }));
	advanceToHour(13);
	savePictureWithWidth("mars_rounds");

	tap("btnTab1");
	tick(1);
	savePictureWithWidth("mars_standings");

	MarsHallOfFameUI::showDlg();
	tick(1);
	savePictureWithWidth("mars_fame");

	MarsHallOfFameUI::closeDlg();
	tick(1);
	tap("btnTab4");
	tick(0.5);
	tap("btnEnter");
	ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<Duel>(); }));
	tick(4);
	savePictureWithWidth("mars_before_round");

	ASSERT_TRUE(wait([] { return ChallengeResultUI::getBuiltInstance(); }, 60));
	tick(1);
	savePictureWithWidth("mars_round_over");
}

TEST_P(MatchPictureTest, ChallengeResultWithoutAWinner)
{
	// No winner is set here, only one line of description and one reward.
	ChallengeResultUI::showDlg(
		ChallengeResult{.desc = {"造成伤害", "1284600"}, .rewardItems = {{RewardType::eCoin, 36000}}});
	tick(1);
	savePictureWithWidth("challenge_over");
}
