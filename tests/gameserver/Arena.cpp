#include "config/tables/ArenaCfg.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Ladders.h"

// The arena: players fight copies of other players, and worship the best three.
namespace {
enum Refusal : uint8_t { none, NOTHING_WAITS = 1, SHARED = 2, RESTED = 2, NO_GOLD = 1, DONE = 1, HIMSELF = 3, GONE };
constexpr int DEFENDERS_OFFERED = 5, REWARD_HOUR = 23, SHRINES = 3, PRICE_FOR_ALL = 50;
constexpr int POINTS_WON = 60, POINTS_LOST = 20, COINS_WON = 3000, COINS_LOST = 1000;
// Coins for the worshipper, by the rank of the worshipped player.
constexpr int WORSHIP_COINS[SHRINES] = {2000, 1500, 1000};
constexpr int WORSHIP_STRATEGY = 20; // strategy points for the worshipper, the same for every rank
constexpr int COINS_FOR_WORSHIPPED = 50; // coins for the worshipped player, each time

struct ArenaToday {
	int batch = 1;
	bool worshipped = false, sharedWithAll = false;
	bool reported = false; // the client knows whether the player can worship today
};
struct Admirers {
	int count = 0;
};

Ladder arenaLadder(Player &player)
{
	return {player, FunctionIDS::Arena};
}

std::vector<DATA_ARENA_DEFENDER> makeDefenderList(Player &player)
{
	const Ladder ladder = arenaLadder(player);
	std::vector<DATA_ARENA_DEFENDER> all;
	for(int rank : ladder.opponentRanks(DEFENDERS_OFFERED, player.dailyData<ArenaToday>().batch))
		all.push_back(ladder.describeDefender<DATA_ARENA_DEFENDER>(rank));
	return all;
}

ArenaNews makeArenaNews(Player &player)
{
	const Ladder ladder = arenaLadder(player);
	player.dailyData<ArenaToday>().reported = true;
	return {!player.dailyData<ArenaToday>().worshipped, uint8_t(ladder.unreadReports()),
			ladder.dailyRewardState() == 1};
}

int countAdmirers(Player &player, int rank)
{
	constexpr int ALREADY[SHRINES] = {128, 96, 41};
	return (isHuman(player) ? 0 : ALREADY[rank - 1]) + player.data<Admirers>().count;
}

ArenaChampions makeShrineList(Player &player)
{
	const Ladder ladder = arenaLadder(player);
	ArenaChampions list{.admire_inspire_cost = PRICE_FOR_ALL, .admire_flag = player.dailyData<ArenaToday>().worshipped};
	for(int rank = 1; rank <= SHRINES; rank++) {
		const auto worshipped = findPlayerById(player.server, ladder.playerAtRank(rank));
		const auto &role = worshipped->role.ga;
		list.admire_infos.push_back({.player_id = worshipped->id,
									 .name = role.name,
									 .career = role.career,
									 .gender = role.gender,
									 .admire_times = countAdmirers(*worshipped, rank),
									 .reward_items = {{RewardType::eCoin, WORSHIP_COINS[rank - 1], 0},
													  {RewardType::eVitality, WORSHIP_STRATEGY, 0}}});
		if(const int times = countAdmirers(*worshipped, rank); times && worshipped->id == player.id)
			list.admired_rewards = {{RewardType::eCoin, COINS_FOR_WORSHIPPED * times, 0}};
	}
	return list;
}

ArenaChampionWorshipped worshipPlayer(Player &player, ObjId worshippedId)
{
	const auto shrineInfos = makeShrineList(player).admire_infos;
	const auto it = std::ranges::find(shrineInfos, worshippedId, &DATA_ARENA_ADMIRE_INFO::player_id);
	if(player.dailyData<ArenaToday>().worshipped)
		return {.ret = DONE};
	if(worshippedId == player.id)
		return {.ret = HIMSELF};
	if(it == shrineInfos.end())
		return {.ret = GONE};
	player.dailyData<ArenaToday>().worshipped = true;
	const auto admired = findPlayerById(player.server, worshippedId);
	admired->data<Admirers>().count++;
	giveRewards(*admired, {{RewardType::eCoin, COINS_FOR_WORSHIPPED, 0}});
	giveRewards(player, it->reward_items);
	player.push(makeArenaNews(player));
	return {.reward_items = it->reward_items};
}

const Kept today("arenaToday", serializeToday<ArenaToday, &ArenaToday::worshipped, &ArenaToday::sharedWithAll>);

const Feature arena([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.push(makeArenaNews(player)); });
	server.callOnPlayerTick([](Player &player) {
		if(arenaLadder(player).checkForNews(REWARD_HOUR) || !player.dailyData<ArenaToday>().reported)
			player.push(makeArenaNews(player));
	});
	server.answer<RequestArenaState>([](Player &player, const RequestArenaState &) {
		const Ladder ladder = arenaLadder(player);
		return ArenaState{.rank = ladder.rank(),
						  .remain_fight_times = ladder.remainingFights(),
						  .remain_buy_times = ladder.remainingPurchases(),
						  .buy_gold = Ladder::FIGHT_PRICE,
						  .arena_defenders = makeDefenderList(player),
						  .arena_reports = ladder.reports<DATA_ARENA_REPORT>(),
						  .arena_point = *currencyAmount(player, RewardType::eArenaPoint),
						  .remain_cd = ladder.cooldownSeconds()};
	});
	server.answer<ChallengeArenaOpponent>([](Player &player, const ChallengeArenaOpponent &asked) {
		Ladder ladder = arenaLadder(player);
		auto accepted = ladder.challenge<ArenaOpponentChallenged>(ladder.playerAtRank(asked.rank));
		if(const auto other = findPlayerById(player.server, accepted.defender_id))
			accepted.defender_mount_id = other->role.ga.mount_id;
		return accepted;
	});
	server.answer<ReportArenaFight>(
		[](Player &player, const ReportArenaFight &report) -> std::optional<ArenaFightResult> {
			const bool won = report.result == 1;
			if(!arenaLadder(player).finishFight(report.cipher_key, won))
				return {};
			const std::vector<DATA_REWARD_ITEM> gains{{RewardType::eCoin, won ? COINS_WON : COINS_LOST, 0},
													  {RewardType::eArenaPoint, won ? POINTS_WON : POINTS_LOST, 0}};
			giveRewards(player, gains);
			return ArenaFightResult{uint8_t(won ? 1 : 2), gains, arenaLadder(player).rank()};
		});
	server.answer<RequestArenaRankReward>([](Player &player, const RequestArenaRankReward &) {
		const Ladder ladder = arenaLadder(player);
		return ArenaRankReward{ladder.dailyRewardRank(), uint8_t(ladder.dailyRewardState())};
	});
	server.answer<ClaimArenaRankReward>([](Player &player, const ClaimArenaRankReward &) {
		const auto wage = arenaLadder(player).claimDailyReward(table<ArenaCfg>());
		player.push(makeArenaNews(player));
		return ArenaRankRewardClaimed{wage.empty() ? NOTHING_WAITS : none, wage};
	});
	server.answer<BuyArenaChallenge>([](Player &player, const BuyArenaChallenge &) {
		return ArenaChallengeBought{arenaLadder(player).buyExtraFight(), arenaLadder(player).remainingPurchases(),
									Ladder::FIGHT_PRICE};
	});
	server.answer<RequestArenaChampions>(
		[](Player &player, const RequestArenaChampions &) { return makeShrineList(player); });
	server.answer<WorshipArenaChampion>(
		[](Player &player, const WorshipArenaChampion &asked) { return worshipPlayer(player, asked.player_id); });
	server.answer<HoldArenaCelebration>([](Player &player, const HoldArenaCelebration &) {
		bool &done = player.dailyData<ArenaToday>().sharedWithAll;
		if(done)
			return ArenaCelebrationHeld{SHARED};
		done = pay(player, RewardType::eGold, PRICE_FOR_ALL);
		return ArenaCelebrationHeld{done ? none : NO_GOLD};
	});
	server.answer<MarkArenaReportsRead>([](Player &player, const MarkArenaReportsRead &) {
		arenaLadder(player).markReportsRead();
		player.push(makeArenaNews(player));
	});
	server.answer<ClearArenaCooldown>([](Player &player, const ClearArenaCooldown &) {
		Ladder ladder = arenaLadder(player);
		return ArenaCooldownCleared{!ladder.cooldownSeconds() ? RESTED : ladder.endCooldown() ? none : NO_GOLD};
	});
	server.answer<RefreshArenaOpponents>([](Player &player, const RefreshArenaOpponents &) {
		int &batch = player.dailyData<ArenaToday>().batch;
		batch = batch % 2 + 1;
		return ArenaOpponentsRefreshed{.arena_defenders = makeDefenderList(player)};
	});
});
}
