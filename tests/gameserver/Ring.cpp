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

SCMD23206 makeBadgeState(Player &player)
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
	server.answer<CCMD23200>([](Player &player, const CCMD23200 &) {
		const Ladder ladder = ringLadder(player);
		return SCMD23200{.rank = ladder.rank(),
						 .cd = ladder.cooldownSeconds(),
						 .arena_point = *currencyAmount(player, RewardType::eArenaPoint),
						 .remain_fight_times = ladder.remainingFights(),
						 .remain_buy_times = ladder.remainingPurchases(),
						 .buy_gold = Ladder::FIGHT_PRICE,
						 .refresh_defender_times = player.dailyData<Refreshes>().times,
						 .ring_defenders = currentOpponents(player),
						 .ring_reports = ladder.reports<DATA_RING_REPORT>()};
	});
	server.answer<CCMD23201>([](Player &player, const CCMD23201 &asked) {
		return ringLadder(player).challenge<SCMD23201>(asked.player_id);
	});
	server.answer<CCMD23202>([](Player &player, const CCMD23202 &told) -> std::optional<SCMD23202> {
		const bool won = told.result == 1;
		if(!ringLadder(player).finishFight(told.cipher_key, won))
			return {};
		const std::vector<DATA_REWARD_ITEM> gains{{RewardType::eArenaPoint, won ? POINTS_WON : POINTS_LOST, 0}};
		giveRewards(player, gains);
		return SCMD23202{uint8_t(won ? 1 : 2), gains, ringLadder(player).rank(), Ladder::COOLDOWN_SECONDS};
	});
	server.answer<CCMD23203>([](Player &player, const CCMD23203 &) {
		const Ladder ladder = ringLadder(player);
		return SCMD23203{ladder.dailyRewardRank(), uint8_t(ladder.dailyRewardState())};
	});
	server.answer<CCMD23204>([](Player &player, const CCMD23204 &) {
		const auto wage = ringLadder(player).claimDailyReward(table<RingCfg>());
		player.push(makeBadgeState(player));
		return SCMD23204{wage.empty() ? NOTHING_WAITS : none, wage};
	});
	server.answer<CCMD23205>([](Player &player, const CCMD23205 &) {
		return SCMD23205{ringLadder(player).buyExtraFight(), ringLadder(player).remainingPurchases(),
						 Ladder::FIGHT_PRICE};
	});
	server.answer<CCMD23207>([](Player &player, const CCMD23207 &) {
		int &refreshes = player.dailyData<Refreshes>().times;
		if(!pay(player, RewardType::eCoin, REFRESH_PRICE_STEP * (refreshes + 1)))
			return SCMD23207{.ret = NO_COINS};
		refreshes++;
		player.push(SCMD23208{currentOpponents(player)});
		return SCMD23207{.refresh_defender_times = refreshes};
	});
	server.answer<CCMD23209>([](Player &player, const CCMD23209 &) {
		Ladder ladder = ringLadder(player);
		return SCMD23209{!ladder.cooldownSeconds() ? RESTED : ladder.endCooldown() ? none : NO_GOLD};
	});
	server.answer<CCMD23210>([](Player &player, const CCMD23210 &) {
		ringLadder(player).markReportsRead();
		player.push(makeBadgeState(player));
	});
});
}
