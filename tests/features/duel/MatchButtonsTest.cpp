/*
 * Presses through the ladder and tournament windows in several tournament phases and checks that a
 * button doesn't leave the player behind a locked screen. The fixture supplies fixed server
 * replies and a table of windows. Its setTournamentPhase has to run before a window opens, because
 * it changes what the server answers. Two tests hand the whole table to shared helpers, and the
 * third swaps in refusals and counts the requests that arrive.
 */
#include "features/EveryButton.h"
#include "features/GrownTest.h"
#include "features/mars/MarsUI.h"
#include "features/pvp/PvpEntry.h"
#include "net/messages/pt_23.h"
#include "net/messages/pt_58.h"

namespace {
// The server finds no opponent, so the player stays in town.
class MatchButtonsTest : public Grown<EveryButton> {
protected:
	MatchButtonsTest()
	{
		server().answer<StartDuelMatching>([](Player &, const StartDuelMatching &) { return DuelMatchingStarted{}; });
		server().answer<StartTournamentMatching>(
			[](Player &, const StartTournamentMatching &) { return TournamentMatchingStarted{}; });
		server().answer<EnterKnockoutMatch>(
			[](Player &, const EnterKnockoutMatch &) { return KnockoutMatchEntered{.ret = 1}; });
	}
	void setTournamentPhase(int phase)
	{
		// The player takes part in the current promotion match, so there is a match to enter once
		// the phase allows it.
		const DATA_MARS_MATCH match{.match_id = ObjId(5), .phase = uint8_t(phase), .player_a = {.id = player().id}};
		const TournamentState info{
			.phase = uint8_t(phase), .promotion_matches = {match}, .cur_promotion_match_id = match.match_id};
		// The lambda copies info, so the reply stays valid after this method returns. The push
		// tells the client about the new phase, and the half second lets it arrive.
		server().answer<RequestTournamentState>([=](Player &, const RequestTournamentState &) { return info; });
		player().push(TournamentPhase{info.phase, 1});
		tick(0.5);
	}

	static inline const TestedScreen SCREENS[] = {
		{"ladder", [] { PvpEntry::showDlg(); }},
		{"ladder rules", [] { PvpIntroductionUI::showDlg(); }},
		{"next ladder reward",
		 [] {
			 PvpPositionRewardUI::showDlg(RewardItems{{RewardType::eGold, 5}});
		 }},
		{"tournament", [] { MarsUI::showDlg(); }},
		{"tournament champions", [] { MarsHallOfFameUI::showDlg(); }},
	};
	static constexpr int PHASES[] = {0, 1, 4};
};
}

TEST_F(MatchButtonsTest, EveryButtonCanBePressed)
{
	for(int phase : PHASES) {
		setTournamentPhase(phase);
		pressAll(SCREENS);
	}
}

TEST_F(MatchButtonsTest, NoScreenStaysLockedAfterALostConnection)
{
	for(int phase : PHASES) {
		setTournamentPhase(phase);
		disconnectDuringRequests(SCREENS);
	}
}

TEST_F(MatchButtonsTest, RefusedRequestsCanBeRepeated)
{
	// These replace the accepting replies from the constructor. The knockout reply there already
	// carries ret 1.
	server().answer<StartDuelMatching>(
		[](Player &, const StartDuelMatching &) { return DuelMatchingStarted{.ret = 1}; });
	server().answer<StartTournamentMatching>(
		[](Player &, const StartTournamentMatching &) { return TournamentMatchingStarted{.ret = 2}; });
	// The tournament window, SCREENS[3], appears twice: phase 1 is tested with btnMatch and phase
	// 4 with btnEnter.
	const struct {
		int phase;
		TestedScreen screen;
		const char *button;
	} cases[] = {{0, SCREENS[0], "btnMatch"}, {1, SCREENS[3], "btnMatch"}, {4, SCREENS[3], "btnEnter"}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.phase);
		setTournamentPhase(testCase.phase);
		openAndWait(testCase.screen);
		for(int times = 0; times < 2; times++) {
			tap(testCase.button);
			tick(0.3);
			hideAlert();
			EXPECT_FALSE(the<ScreenLock>().isLocked());
			EXPECT_TRUE(findVisibleNode(testCase.button));
		}
	}

	// 3 cases with 2 taps each make 6 requests. A smaller sum means that a refusal kept the next
	// tap from sending.
	EXPECT_EQ(server().countReceived<StartDuelMatching>() + server().countReceived<StartTournamentMatching>() +
				  server().countReceived<EnterKnockoutMatch>(),
			  6);
}
