#pragma once
#include "core/TimeLeft.h"
#include "features/duel/Duel.h"
#include "net/messages/pt_58.h"

class Role;

// A match in the tournament's knockout phase. It has several rounds. The server begins and ends each round, and
// chooses the winner of the match.
class KnockoutMatch : public HostedDuel {
public:
	KnockoutMatch(const DATA_MARS_DEFENDER &opponent, const TimeLeft &timeToRound);

	void onHeroEntered() override;
	bool askWhetherToLeave() override;
	void beginRound(const KnockoutRoundStarted &round);
	void endRound(const KnockoutFightResult &result);

private:
	void setCountdownCaptionVisible(bool visible) const; // explains what the clock counts down to
	void placeFighters(const KnockoutRoundStarted &round) const;
	void stopAutoFight();
	static void showMatchResult(const KnockoutFightResult &result);
	static void showRoundResult(const KnockoutFightResult &result);

	const TimeLeft timeToRound;
	int roundChanges = 0; // counts the starts and ends of rounds, to tell whether a round is still the same
	bool usesAutoFight = false; // whether to turn auto-fight on again in the next round
	std::optional<KnockoutRoundStarted> earlyRound; // a round that began before the scene was loaded
};
