#pragma once
#include "ui/Screen.h"

class ListItem;
class RankRewards;
struct RankRewardRow;

// Base of the reward screens of ladders. They list the daily rewards for each rank. The player can claim the rewards of
// one rank: the rank that the player has reached.
class LadderRewards : public DialogUI {
public:
	void initUI() override;
	void refresh() override;
	enum State { READY = 1, TAKEN }; // as sent by the server; with any other value there is nothing to claim

protected:
	struct OwnRank {
		int rank, state; // a rank of 0 or less means none
	};

	// `textPrefix` is the prefix of the ladder's text keys, as in "ring". `rewardHour` is the hour of the day at which
	// the rewards are given out.
	LadderRewards(std::string textPrefix, const RankRewards &rewards, int rewardHour);
	virtual OwnRank getOwnRank() const = 0;
	virtual void claimRewards() = 0; // use `refreshOnReplies` to update the screen after the reply

private:
	void showOwnRewards();
	void renderRankRewards(ListItem &cell, const RankRewardRow &row) const;
	std::string getLadderText(const char *key) const;

	const std::string textPrefix;
	const RankRewards &rewards;
	const int rewardHour;
};
