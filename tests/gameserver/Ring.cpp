/*
 * Answers the client's requests about the ring and tells it about changes. Ranks, fights,
 * cooldowns and daily rewards are left to a Ladder, which each handler gets from ringLadder();
 * this code adds the paid refresh of opponents, the points for a fight and the messages. A
 * challenge starts a fight that the client plays and then reports, and only a report that the
 * ladder accepts is rewarded.
 */
#include "config/tables/RingCfg.h"
#include "gameserver/Kept.h"
#include "gameserver/Ladders.h"

// The ring: a ranking like the arena's, but the player controls the hero in the fights.
namespace {
constexpr int OFFERED_OPPONENTS = 3, OPPONENT_BATCHES = 3;
constexpr int REFRESH_PRICE_STEP =
	500; // coins for the first refresh of the opponents; each further one costs as much more
constexpr int REWARD_HOUR = 24;
constexpr int POINTS_WON = 60, POINTS_LOST = 20;

// The number sets both the price of the next refresh and the batch of opponents that is shown.
struct Refreshes {
	int times = 0; // how often the player has paid for new opponents today
};

Ladder ringLadder(Player &player)
{
	return {player, FunctionIDS::Ring};
}

void sendRingNews(Player &player)
{
	const Ladder ladder = ringLadder(player);
	player.push(RingNews{.unread_report_num = uint8_t(ladder.unreadReports()),
						 .reward_flag = ladder.dailyRewardState() == Ladder::CLAIMABLE});
}

// Runs in every tick, so it sends only when the ladder reports something new.
void updateRingNews(Player &player)
{
	if(ringLadder(player).checkForNews(REWARD_HOUR))
		sendRingNews(player);
}

void markReportsRead(Player &player, const MarkRingReportsRead &)
{
	// The reports have to be marked first, because the news contains the number of unread ones.
	ringLadder(player).markReportsRead();
	sendRingNews(player);
}

// ---------------------------------------------------------------- opponents and fights

std::vector<DATA_RING_DEFENDER> makeOpponentList(Player &player)
{
	const Ladder ladder = ringLadder(player);
	// The batches take turns: 0 refreshes give batch 1, then come 2 and 3, and the third refresh
	// leads back to 1. The list depends on the count and the ladder alone, so opening the ring
	// again doesn't offer a free new batch.
	const int batch = 1 + player.dailyData<Refreshes>().times % OPPONENT_BATCHES;
	std::vector<DATA_RING_DEFENDER> opponents;
	for(int rank : ladder.opponentRanks(OFFERED_OPPONENTS, batch)) {
		auto opponent = ladder.describeDefender<DATA_RING_DEFENDER>(rank);
		// Each offered rank must belong to a player on this server, since the result is used
		// without a check. The looks are copied from that player's current role.
		const auto &role = findPlayerById(player.server, opponent.player_id)->role.ga;
		opponent.wing_id = role.wing_id;
		opponent.shining_weapon = role.shining_weapon;
		opponents.push_back(opponent);
	}
	return opponents;
}

RingState makeRingState(Player &player, const RequestRingState &)
{
	const Ladder ladder = ringLadder(player);
	return {.rank = ladder.rank(),
			.cd = ladder.cooldownSeconds(),
			.arena_point = *currencyAmount(player, RewardType::eArenaPoint),
			.remain_fight_times = ladder.remainingFights(),
			.remain_buy_times = ladder.remainingPurchases(),
			.buy_gold = Ladder::FIGHT_PRICE,
			.refresh_defender_times = player.dailyData<Refreshes>().times,
			.ring_defenders = makeOpponentList(player),
			.ring_reports = ladder.reports<DATA_RING_REPORT>()};
}

RingOpponentsRefreshed refreshOpponents(Player &player, const RefreshRingOpponents &)
{
	enum Refusal : uint8_t { NO_COINS = 1 };
	int &refreshes = player.dailyData<Refreshes>().times;
	// The price rises by one step each time: 500 coins, then 1000, then 1500. A refused payment
	// leaves the count and the opponents unchanged.
	if(!pay(player, RewardType::eCoin, REFRESH_PRICE_STEP * (refreshes + 1)))
		return {NO_COINS};

	// Must come before the list is made, or the player would pay and get the old batch again.
	refreshes++;
	player.push(RingOpponents{makeOpponentList(player)});
	return {.refresh_defender_times = refreshes};
}

RingOpponentChallenged challengeOpponent(Player &player, const ChallengeRingOpponent &request)
{
	return ringLadder(player).challenge<RingOpponentChallenged>(request.player_id);
}

std::optional<RingFightResult> finishFight(Player &player, const ReportRingFight &request)
{
	// Any result other than 1 counts as a defeat. The reply uses 1 for a victory and 2 for a
	// defeat.
	const bool won = request.result == 1;
	// The ladder gets the key from the report and decides whether the fight counts. If it refuses,
	// there are no points and no result.
	if(!ringLadder(player).finishFight(request.cipher_key, won))
		return {};

	const std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eArenaPoint, won ? POINTS_WON : POINTS_LOST, 0}};
	giveRewards(player, rewards);
	// The rank is read after the ladder has finished the fight, so a change of rank is already
	// included.
	return RingFightResult{.result = uint8_t(won ? 1 : 2),
						   .reward_items = rewards,
						   .rank = ringLadder(player).rank(),
						   .cd = Ladder::COOLDOWN_SECONDS};
}

RingChallengeBought buyChallenge(Player &player, const BuyRingChallenge &)
{
	Ladder ladder = ringLadder(player);
	// Buying comes first, so the reply contains the purchases that remain afterwards. The ladder's
	// result is passed on as the return code.
	const auto result = ladder.buyExtraFight();
	return {result, ladder.remainingPurchases(), Ladder::FIGHT_PRICE};
}

RingCooldownCleared clearCooldown(Player &player, const ClearRingCooldown &)
{
	enum Refusal : uint8_t { NO_COOLDOWN = 1, NO_GOLD };
	Ladder ladder = ringLadder(player);
	// Checked before endCooldown(), so that a player without a cooldown gets their own refusal and
	// isn't told that gold is missing.
	if(!ladder.cooldownSeconds())
		return {NO_COOLDOWN};
	if(!ladder.endCooldown())
		return {NO_GOLD};
	return {};
}

// ---------------------------------------------------------------- rewards by rank

RingRankReward makeRankReward(Player &player, const RequestRingRankReward &)
{
	const Ladder ladder = ringLadder(player);
	return {ladder.dailyRewardRank(), ladder.dailyRewardState()};
}

RingRankRewardClaimed claimRankReward(Player &player, const ClaimRingRankReward &)
{
	enum Refusal : uint8_t { NO_REWARD = 1 };
	// No rewards means that there was nothing to claim. The news is sent after claiming in either
	// case, so the client's reward flag matches the ladder again.
	const auto rewards = ringLadder(player).claimDailyReward(table<RingCfg>());
	sendRingNews(player);
	if(rewards.empty())
		return {NO_REWARD};
	return {.reward_items = rewards};
}

const Kept refreshes("ringRefreshes", serializeToday<Refreshes, &Refreshes::times>);

// Players get the full news once when they enter; after that, the tick sends it only on changes.
const Feature ring([](GameServer &server) {
	server.callOnPlayerEntered(sendRingNews);
	server.callOnPlayerTick(updateRingNews);
	server.answer<MarkRingReportsRead>(markReportsRead);
	server.answer<RequestRingState>(makeRingState);
	server.answer<RefreshRingOpponents>(refreshOpponents);
	server.answer<ChallengeRingOpponent>(challengeOpponent);
	server.answer<ReportRingFight>(finishFight);
	server.answer<BuyRingChallenge>(buyChallenge);
	server.answer<ClearRingCooldown>(clearCooldown);
	server.answer<RequestRingRankReward>(makeRankReward);
	server.answer<ClaimRingRankReward>(claimRankReward);
});
}
