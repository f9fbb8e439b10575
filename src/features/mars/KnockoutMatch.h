#pragma once
#include "core/TimeLeft.h"
#include "features/duel/Duel.h"
#include "net/messages/pt_58.h"

class Role;

// Two of the best in the tournament's rounds. The server begins and ends each, and says who has won the match.
class KnockoutMatch : public HostedDuel {
public:
	KnockoutMatch(const DATA_MARS_DEFENDER &opponent, const TimeLeft &untilRound);

	void entered() override;
	bool askToLeave() override;
	void begin(const SCMD58011 &round);
	void end(const SCMD58013 &result);

private:
	void showCaption(bool on) const; // what the clock counts to
	void place(const SCMD58011 &round) const;

	const TimeLeft untilRound;
	int round = 0;
	bool fightsAlone = false; // again in the next one
	std::optional<SCMD58011> early; // a round that began while he was on his way
};
