#pragma once
#include "ui/Screen.h"

class ListItem;
class RankRewards;
struct RankRewardRow;

// Base of the reward screens of ladders. They list the daily rewards for each rank, and the player can claim those for
// the own rank.
class LadderRewards : public DialogUI {
public:
	void initUI() override;
	void refresh() override;
	enum State { READY = 1, TAKEN }; // as sent by the server; with any other value there is nothing to claim

protected:
	struct Own {
		int rank, state; // a rank of 0 or less means none
	};

	// `ladder` is the prefix of its text keys, as in "ring". The rewards come at this hour of the day.
	LadderRewards(std::string ladder, const RankRewards &rewards, int hour);
	virtual Own own() const = 0;
	virtual void take() = 0; // the screen has to refresh after the reply: see `refreshOn`

private:
	void showOwn();
	void showBracket(ListItem &cell, const RankRewardRow &row) const;
	std::string say(const char *what) const;

	const std::string ladder;
	const RankRewards &rewards;
	const int hour;
};
