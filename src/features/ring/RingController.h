#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_23.h"

// The ring: a ladder on which the player challenges copies of other players. The winner takes the loser's place. The
// server keeps the ranking.
class RingController {
public:
	static constexpr int REWARD_HOUR = 24; // the hour at which players get the daily reward for their rank

	void start();

	void query_info();
	void challenge(ObjId playerId);
	void buyChallengeTimes();
	void refreshDefenders();
	void clearCD();
	void queryRankReward();
	void takeRankReward();
	void didReadReport();

	// The defenders are sorted by rank, and the reports by time, with the latest first.
	const RingState &getRingInfo() const { return info; }
	const TimeLeft &getCooldown() const { return cooldown; }
	int getRefreshDefenderCost() const;
	const RingRankReward &getRankRewardInfo() const { return rankReward; }
	bool hasClaimableReward() const { return news.reward_flag == 1; }
	bool buysFightsUnasked = false; // true if the player doesn't want to be asked before buying fights

private:
	void subscribeToReplies();
	void storeRingInfo(const RingState &reply);
	void onDuelResult(const RingFightResult &result);

	RingState info;
	RingRankReward rankReward;
	RingNews news;
	TimeLeft cooldown;
	std::optional<RingOpponentChallenged> acceptedChallenge; // a challenge whose fight has not begun
};
