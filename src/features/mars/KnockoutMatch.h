#pragma once
#include "core/TimeLeft.h"
#include "features/duel/Duel.h"
#include "net/messages/pt_58.h"

class Role;

// A match in the tournament's knockout phase. It has several rounds. The server begins and ends each round, and decides
// who has won the match.
class KnockoutMatch : public HostedDuel {
public:
	KnockoutMatch(const DATA_MARS_DEFENDER &opponent, const TimeLeft &untilRound);

	void onHeroEntered() override;
	bool askToLeave() override;
	void begin(const SCMD58011 &round);
	void end(const SCMD58013 &result);

private:
	void showCaption(bool on) const; // explains what the clock counts down to
	void place(const SCMD58011 &round) const;

	const TimeLeft untilRound;
	int round = 0;
	bool fightsAlone = false; // auto-fight was on, so turn it on again in the next round
	std::optional<SCMD58011> early; // a round that began before the scene was loaded
};
