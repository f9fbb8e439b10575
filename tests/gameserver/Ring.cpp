#include "config/tables/RingCfg.h"
#include "gameserver/Kept.h"
#include "gameserver/Ladders.h"

// The ring: a ranking like the arena's, but the player controls the hero in the fights.
namespace {
enum Refusal : uint8_t { none, NO_COINS = 1, NOTHING_WAITS = 1, RESTED = 1, NO_GOLD };
// The player chooses from OPPONENTS opponents, and can pay coins for new ones. Each time this costs REFRESH_PRICE_STEP
// more.
constexpr int OPPONENTS = 3, REFRESH_PRICE_STEP = 500;
constexpr int POINTS_WON = 60, POINTS_LOST = 20;

struct Refreshes {
	int times = 0;
};

Ladder ringLadder(Player &player)
{
	return {player, FunctionIDS::Ring};
}

std::vector<DATA_RING_DEFENDER> currentOpponents(Player &player)
{
	const Ladder ladder = ringLadder(player);
	std::vector<DATA_RING_DEFENDER> all;
	for(int rank : ladder.opponentRanks(OPPONENTS, 1 + player.dailyData<Refreshes>().times % OPPONENTS)) {
		auto defender = ladder.describeDefender<DATA_RING_DEFENDER>(rank);
		const auto &role = findPlayerById(player.server, defender.player_id)->role.ga;
		defender.wing_id = role.wing_id;
		defender.shining_weapon = role.shining_weapon;
		all.push_back(defender);
	}
	return all;
}

RingNews makeBadgeState(Player &player)
{
	const Ladder ladder = ringLadder(player);
	return {uint8_t(ladder.unreadReports()), ladder.dailyRewardState() == 1};
}

const Kept refreshes("ringRefreshes", serializeToday<Refreshes, &Refreshes::times>);

const Feature ring([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.push(makeBadgeState(player)); });
	server.callOnPlayerTick([](Player &player) {
		if(ringLadder(player).checkForNews(24))
			player.push(makeBadgeState(player));
	});
	server.answer<RequestRingState>([](Player &player, const RequestRingState &) {
		const Ladder ladder = ringLadder(player);
		return RingState{.rank = ladder.rank(),
						 .cd = ladder.cooldownSeconds(),
						 .arena_point = *currencyAmount(player, RewardType::eArenaPoint),
						 .remain_fight_times = ladder.remainingFights(),
						 .remain_buy_times = ladder.remainingPurchases(),
						 .buy_gold = Ladder::FIGHT_PRICE,
						 .refresh_defender_times = player.dailyData<Refreshes>().times,
						 .ring_defenders = currentOpponents(player),
						 .ring_reports = ladder.reports<DATA_RING_REPORT>()};
	});
	server.answer<ChallengeRingOpponent>([](Player &player, const ChallengeRingOpponent &asked) {
		return ringLadder(player).challenge<RingOpponentChallenged>(asked.player_id);
	});
	server.answer<ReportRingFight>([](Player &player, const ReportRingFight &told) -> std::optional<RingFightResult> {
		const bool won = told.result == 1;
		if(!ringLadder(player).finishFight(told.cipher_key, won))
			return {};
		const std::vector<DATA_REWARD_ITEM> gains{{RewardType::eArenaPoint, won ? POINTS_WON : POINTS_LOST, 0}};
		giveRewards(player, gains);
		return RingFightResult{uint8_t(won ? 1 : 2), gains, ringLadder(player).rank(), Ladder::COOLDOWN_SECONDS};
	});
	server.answer<RequestRingRankReward>([](Player &player, const RequestRingRankReward &) {
		const Ladder ladder = ringLadder(player);
		return RingRankReward{ladder.dailyRewardRank(), uint8_t(ladder.dailyRewardState())};
	});
	server.answer<ClaimRingRankReward>([](Player &player, const ClaimRingRankReward &) {
		const auto wage = ringLadder(player).claimDailyReward(table<RingCfg>());
		player.push(makeBadgeState(player));
		return RingRankRewardClaimed{wage.empty() ? NOTHING_WAITS : none, wage};
	});
	server.answer<BuyRingChallenge>([](Player &player, const BuyRingChallenge &) {
		return RingChallengeBought{ringLadder(player).buyExtraFight(), ringLadder(player).remainingPurchases(),
								   Ladder::FIGHT_PRICE};
	});
	server.answer<RefreshRingOpponents>([](Player &player, const RefreshRingOpponents &) {
		int &refreshes = player.dailyData<Refreshes>().times;
		if(!pay(player, RewardType::eCoin, REFRESH_PRICE_STEP * (refreshes + 1)))
			return RingOpponentsRefreshed{.ret = NO_COINS};
		refreshes++;
		player.push(RingOpponents{currentOpponents(player)});
		return RingOpponentsRefreshed{.refresh_defender_times = refreshes};
	});
	server.answer<ClearRingCooldown>([](Player &player, const ClearRingCooldown &) {
		Ladder ladder = ringLadder(player);
		return RingCooldownCleared{!ladder.cooldownSeconds() ? RESTED : ladder.endCooldown() ? none : NO_GOLD};
	});
	server.answer<MarkRingReportsRead>([](Player &player, const MarkRingReportsRead &) {
		ringLadder(player).markReportsRead();
		player.push(makeBadgeState(player));
	});
});
}
