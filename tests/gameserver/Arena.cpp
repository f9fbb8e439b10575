/*
 * Connects the client's arena requests to the ladder and adds what is special to the arena: coins
 * and points for fights, worship and celebrations. Ranks, fights, reports and the cooldown are
 * left to Ladder, which the handlers create anew through arenaLadder(). What a player did today is
 * in ArenaToday. Handlers that change something shown in the arena news send the news again after
 * the change, while a check on every tick catches the ladder's own news and the start of a new
 * day.
 */
#include "config/tables/ArenaCfg.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Ladders.h"

// The arena: players fight copies of other players, and worship the best three.
namespace {
constexpr int OFFERED_OPPONENTS = 5, OPPONENT_BATCHES = 2;
constexpr int REWARD_HOUR = 23;
constexpr int POINTS_WON = 60, POINTS_LOST = 20, COINS_WON = 3000, COINS_LOST = 1000;

constexpr int CHAMPIONS = 3; // the players who can be worshipped
// Coins for the worshipper, by the rank of the worshipped player.
constexpr int WORSHIP_COINS[CHAMPIONS] = {2000, 1500, 1000};
constexpr int WORSHIP_STRATEGY = 20; // strategy points for the worshipper, the same for every rank
constexpr int COINS_FOR_WORSHIPPED = 50; // coins for the worshipped player, each time
constexpr int CELEBRATION_PRICE = 50; // in gold

struct ArenaToday {
	// Counts from 1 to OPPONENT_BATCHES.
	int batch = 1; // which opponents are offered; see Ladder::opponentRanks()
	bool worshipped = false, celebrated = false;
	bool reported = false; // the client knows whether the player can worship today
};

struct Worshippers {
	int count = 0; // how often this player was worshipped
};

Ladder arenaLadder(Player &player)
{
	// A Ladder is a short-lived view here. Callers rely on a new one seeing what an earlier one
	// changed, as finishFight() does when it reads the rank.
	return {player, FunctionIDS::Arena};
}

ArenaNews makeArenaNews(Player &player)
{
	const Ladder ladder = arenaLadder(player);
	// Set wherever the news is built, so that updateArenaNews() doesn't push it again on the next
	// tick.
	player.dailyData<ArenaToday>().reported = true;
	// Here the flag means that the player can still worship. In the list of champions, the field
	// of the same name means the opposite: that the player already has.
	return {.admire_flag = !player.dailyData<ArenaToday>().worshipped,
			.unread_report_num = uint8_t(ladder.unreadReports()),
			.reward_flag = ladder.dailyRewardState() == Ladder::CLAIMABLE};
}

void sendArenaNews(Player &player)
{
	player.push(makeArenaNews(player));
}

void updateArenaNews(Player &player)
{
	// ArenaToday starts anew with the day, which clears `reported` and so causes one push that
	// tells the client about the new chance to worship. checkForNews() stands first so that it
	// runs on every tick.
	if(arenaLadder(player).checkForNews(REWARD_HOUR) || !player.dailyData<ArenaToday>().reported)
		sendArenaNews(player);
}

void markReportsRead(Player &player, const MarkArenaReportsRead &)
{
	arenaLadder(player).markReportsRead();
	sendArenaNews(player);
}

// ---------------------------------------------------------------- opponents and fights

std::vector<DATA_ARENA_DEFENDER> makeOpponentList(Player &player)
{
	const Ladder ladder = arenaLadder(player);
	std::vector<DATA_ARENA_DEFENDER> opponents;
	for(int rank : ladder.opponentRanks(OFFERED_OPPONENTS, player.dailyData<ArenaToday>().batch))
		opponents.push_back(ladder.describeDefender<DATA_ARENA_DEFENDER>(rank));
	return opponents;
}

ArenaState makeArenaState(Player &player, const RequestArenaState &)
{
	const Ladder ladder = arenaLadder(player);
	return {.rank = ladder.rank(),
			.remain_fight_times = ladder.remainingFights(),
			.remain_buy_times = ladder.remainingPurchases(),
			.buy_gold = Ladder::FIGHT_PRICE,
			.arena_defenders = makeOpponentList(player),
			.arena_reports = ladder.reports<DATA_ARENA_REPORT>(),
			.arena_point = *currencyAmount(player, RewardType::eArenaPoint),
			.remain_cd = ladder.cooldownSeconds()};
}

ArenaOpponentsRefreshed refreshOpponents(Player &player, const RefreshArenaOpponents &)
{
	int &batch = player.dailyData<ArenaToday>().batch;
	// Goes from 1 to 2 and from 2 back to 1.
	batch = batch % OPPONENT_BATCHES + 1;
	return {.arena_defenders = makeOpponentList(player)};
}

ArenaOpponentChallenged challengeOpponent(Player &player, const ChallengeArenaOpponent &request)
{
	Ladder ladder = arenaLadder(player);
	auto reply = ladder.challenge<ArenaOpponentChallenged>(ladder.playerAtRank(request.rank));
	// The ladder's reply is completed with the opponent's mount here. If the opponent isn't found,
	// the field keeps its value.
	if(const auto opponent = findPlayerById(player.server, reply.defender_id))
		reply.defender_mount_id = opponent->role.ga.mount_id;
	return reply;
}

std::optional<ArenaFightResult> finishFight(Player &player, const ReportArenaFight &request)
{
	// Any result other than 1 counts as a defeat.
	const bool won = request.result == 1;
	// If the ladder doesn't accept the key, there are no rewards and no result. Rewards must not
	// be given before this check.
	if(!arenaLadder(player).finishFight(request.cipher_key, won))
		return {};

	const std::vector<DATA_REWARD_ITEM> rewards{{RewardType::eCoin, won ? COINS_WON : COINS_LOST, 0},
												{RewardType::eArenaPoint, won ? POINTS_WON : POINTS_LOST, 0}};
	giveRewards(player, rewards);
	// The rank is read from a new ladder after the fight was recorded, so it includes a change
	// that the fight has caused.
	return ArenaFightResult{
		.result = uint8_t(won ? 1 : 2), .reward_items = rewards, .rank = arenaLadder(player).rank()};
}

ArenaChallengeBought buyChallenge(Player &player, const BuyArenaChallenge &)
{
	Ladder ladder = arenaLadder(player);
	const auto result = ladder.buyExtraFight();
	// The purchases left are read after buying, so the reply already counts this one.
	return {result, ladder.remainingPurchases(), Ladder::FIGHT_PRICE};
}

ArenaCooldownCleared clearCooldown(Player &player, const ClearArenaCooldown &)
{
	enum Refusal : uint8_t { NO_GOLD = 1, NO_COOLDOWN };
	Ladder ladder = arenaLadder(player);
	// Checked first so that nobody pays for a cooldown that is already over.
	if(!ladder.cooldownSeconds())
		return {NO_COOLDOWN};
	if(!ladder.endCooldown())
		return {NO_GOLD};
	return {};
}

// ---------------------------------------------------------------- rewards by rank

ArenaRankReward makeRankReward(Player &player, const RequestArenaRankReward &)
{
	const Ladder ladder = arenaLadder(player);
	return {ladder.dailyRewardRank(), ladder.dailyRewardState()};
}

ArenaRankRewardClaimed claimRankReward(Player &player, const ClaimArenaRankReward &)
{
	enum Refusal : uint8_t { NO_REWARD = 1 };
	const auto rewards = arenaLadder(player).claimDailyReward(table<ArenaCfg>());
	// Also sent when there was nothing to claim, which brings the client's reward flag up to date.
	sendArenaNews(player);
	if(rewards.empty())
		return {NO_REWARD};
	return {.reward_items = rewards};
}

// ---------------------------------------------------------------- worshipping the champions

int countWorshippers(Player &champion, int rank)
{
	constexpr int WORSHIPPERS_OF_BOTS[CHAMPIONS] = {128, 96, 41}; // by rank
	const int count = champion.data<Worshippers>().count;
	// Bots start with a number of invented worshippers, so a bot at rank 2 that was worshipped
	// twice shows 98. `rank` must be from 1 to CHAMPIONS, as it selects the array element.
	return isHuman(champion) ? count : count + WORSHIPPERS_OF_BOTS[rank - 1];
}

ArenaChampions makeChampionList(Player &player)
{
	const Ladder ladder = arenaLadder(player);
	ArenaChampions list{.admire_inspire_cost = CELEBRATION_PRICE,
						.admire_flag = player.dailyData<ArenaToday>().worshipped};
	for(int rank = 1; rank <= CHAMPIONS; rank++) {
		// Each of the first three ranks must be held by a player who can be found.
		const auto champion = findPlayerById(player.server, ladder.playerAtRank(rank));
		const auto &role = champion->role.ga;
		const int worshippers = countWorshippers(*champion, rank);
		list.admire_infos.push_back({.player_id = champion->id,
									 .name = role.name,
									 .career = role.career,
									 .gender = role.gender,
									 .admire_times = worshippers,
									 .reward_items = {{RewardType::eCoin, WORSHIP_COINS[rank - 1], 0},
													  {RewardType::eVitality, WORSHIP_STRATEGY, 0}}});
		// Only champions see what worship has brought them: 50 coins for each time, so 200 after
		// four. This is information for the client, as worshipChampion() has already given the
		// coins.
		if(worshippers && champion->id == player.id)
			list.admired_rewards = {{RewardType::eCoin, COINS_FOR_WORSHIPPED * worshippers, 0}};
	}
	return list;
}

ArenaChampionWorshipped worshipChampion(Player &player, const WorshipArenaChampion &request)
{
	enum Refusal : uint8_t { ALREADY_WORSHIPPED = 1, OWN_HERO = 3, NO_CHAMPION };
	// This copy holds the rewards for the champion's rank, and `champion` points into it, so it
	// must live until the reply is made.
	const auto champions = makeChampionList(player).admire_infos;
	const auto champion = std::ranges::find(champions, request.player_id, &DATA_ARENA_ADMIRE_INFO::player_id);
	if(player.dailyData<ArenaToday>().worshipped)
		return {ALREADY_WORSHIPPED};
	if(request.player_id == player.id)
		return {OWN_HERO};
	// The client names a player, not a rank, so somebody who has dropped out of the best three
	// since the list was shown is refused here.
	if(champion == champions.end())
		return {NO_CHAMPION};

	player.dailyData<ArenaToday>().worshipped = true;
	const auto worshipped = findPlayerById(player.server, request.player_id);
	worshipped->data<Worshippers>().count++;
	giveRewards(*worshipped, {{RewardType::eCoin, COINS_FOR_WORSHIPPED, 0}});
	giveRewards(player, champion->reward_items);
	// Must follow the change of `worshipped`, from which the news takes its flag.
	sendArenaNews(player);
	return {.reward_items = champion->reward_items};
}

ArenaCelebrationHeld celebrate(Player &player, const HoldArenaCelebration &)
{
	enum Refusal : uint8_t { NO_GOLD = 1, ALREADY_CELEBRATED };
	bool &celebrated = player.dailyData<ArenaToday>().celebrated;
	if(celebrated)
		return {ALREADY_CELEBRATED};
	// The last check, because it takes the gold. The day's celebration is used up only if the
	// payment succeeds.
	if(!pay(player, RewardType::eGold, CELEBRATION_PRICE))
		return {NO_GOLD};

	celebrated = true;
	return {};
}

// The batch and `reported` aren't saved. After loading, the player is offered the first batch
// again and is sent the news again.
const Kept today("arenaToday", serializeToday<ArenaToday, &ArenaToday::worshipped, &ArenaToday::celebrated>);

const Feature arena([](GameServer &server) {
	server.callOnPlayerEntered(sendArenaNews);
	server.callOnPlayerTick(updateArenaNews);
	server.answer<MarkArenaReportsRead>(markReportsRead);
	server.answer<RequestArenaState>(makeArenaState);
	server.answer<RefreshArenaOpponents>(refreshOpponents);
	server.answer<ChallengeArenaOpponent>(challengeOpponent);
	server.answer<ReportArenaFight>(finishFight);
	server.answer<BuyArenaChallenge>(buyChallenge);
	server.answer<ClearArenaCooldown>(clearCooldown);
	server.answer<RequestArenaRankReward>(makeRankReward);
	server.answer<ClaimArenaRankReward>(claimRankReward);
	server.answer<RequestArenaChampions>(
		[](Player &player, const RequestArenaChampions &) { return makeChampionList(player); });
	server.answer<WorshipArenaChampion>(worshipChampion);
	server.answer<HoldArenaCelebration>(celebrate);
});
}
