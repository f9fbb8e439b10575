#include "features/GrownTest.h"
#include "features/duel/ChallengeResultUI.h"
#include "features/duel/Duel.h"
#include "features/mars/MarsController.h"
#include "features/mars/MarsUI.h"
#include "features/pvp/PvpController.h"
#include "features/pvp/PvpEntry.h"
#include "features/pvp/PvpResultUI.h"
#include "features/qiecuo/QiecuoController.h"
#include "features/qiecuo/QiecuoUI.h"
#include "features/ring/RingResultUI.h"
#include "features/ring/RingUI.h"
#include "gameserver/Company.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

namespace {
class DuelPictureTest : public Grown<GamePictureTest> {
protected:
	DuelPictureTest() : Grown(42) {}
	bool fights()
	{
		return wait([] {
			const Duel *duel = the<SceneFeatures>().current<Duel>();
			return duel && duel->opponent() && duel->opponent()->isAIActive();
		});
	}
};
}

TEST_F(DuelPictureTest, InTheRing)
{
	RingUI::showDlg();
	tick(2);
	picture("ring");
	tap(RingUI::standing()->node("btnChallenge"));
	ASSERT_TRUE(fights());
	the<Game>().getMainRole()->AIStart();
	tick(4);
	picture("ring_hud");
	ASSERT_TRUE(wait([] { return RingResultUI::standing(); }, 300));
	tick(1);
	picture("ring_result");
}

TEST_F(DuelPictureTest, AmongFriends)
{
	the<QiecuoController>().requestQiecuo(company(server())[0]->id);
	tick(1);
	picture("sparring_invitation");
	ASSERT_TRUE(wait([] { return the<SceneFeatures>().current<Duel>(); }));
	tick(9);
	the<Game>().getMainRole()->AIStart();
	tick(4);
	picture("sparring_hud");
	ASSERT_TRUE(wait([] { return QiecuoResultUI::standing(); }, 300));
	tick(1);
	picture("sparring_result");
}

TEST_F(DuelPictureTest, AgainstSomebodyWhoWasFound)
{
	PvpEntry::showDlg();
	tick(2);
	picture("pvp_entry");
	tap("btnPositionReward");
	tick(1);
	picture("pvp_position_reward");
	PvpPositionRewardUI::closeDlg();
	PvpIntroductionUI::showDlg();
	tick(1);
	picture("pvp_introduction");
	PvpIntroductionUI::closeDlg();
	tick(1);
	tap("btnMatch");
	tick(2);
	picture("pvp_waiting");
	ASSERT_TRUE(wait([] { return the<PvpController>().matching_state() == MatchingStateType::playing; }));
	tap("btnPanel");
	tick(0.5);
	picture("pvp_matched");
	ASSERT_TRUE(fights());
	the<Game>().getMainRole()->AIStart();
	tick(4);
	picture("pvp_hud");
	ASSERT_TRUE(wait([] { return PvpResultUI::standing(); }, 300));
	tick(2);
	picture("pvp_result");
}

TEST_F(DuelPictureTest, InTheTournament)
{
	the<Days>().last(60);
	const auto goTo = [&](int hour) {
		the<WallClock>().advance(the<Days>().until(hour) + 0.1);
		tick(1);
	};
	goTo(2);
	MarsUI::showDlg();
	tick(1);
	picture("mars_none");
	goTo(9);
	tick(1);
	tap("btnMatch");
	tick(2);
	picture("mars_selection");
	ASSERT_TRUE(wait([] { return the<MarsController>().matching_state() == MatchingStateType::playing; }));
	tick(0.5);
	picture("mars_matched");
	ASSERT_TRUE(wait([] { return the<SceneFeatures>().current<Duel>(); }));
	tick(8);
	the<Game>().getMainRole()->AIStart();
	tick(4);
	picture("mars_selection_hud");
	ASSERT_TRUE(wait([] { return ChallengeResultUI::standing(); }, 300));
	tick(1);
	picture("mars_selection_result");
	tap("btnClose");
	ASSERT_TRUE(wait([] { return MarsUI::standing(); }));
	goTo(13);
	tick(1);
	picture("mars_rounds");
	tap("btnTab1");
	tick(1);
	picture("mars_standings");
	MarsHallOfFameUI::showDlg();
	tick(1);
	picture("mars_fame");
	MarsHallOfFameUI::closeDlg();
	tick(1);
	tap("btnTab4");
	tick(0.5);
	tap("btnEnter");
	ASSERT_TRUE(wait([] { return the<SceneFeatures>().current<Duel>(); }));
	tick(4);
	picture("mars_before_round");
	tick(12);
	the<Game>().getMainRole()->AIStart();
	ASSERT_TRUE(wait([] { return ChallengeResultUI::standing(); }, 300));
	tick(1);
	picture("mars_round_over");
}

TEST_F(DuelPictureTest, AChallengeThatNobodyCanWin)
{
	ChallengeResultUI::showDlg(
		ChallengeResult{.desc = {"造成伤害", "1284600"}, .rewardItems = {{RewardType::eCoin, 36000}}});
	tick(1);
	picture("challenge_over");
}
