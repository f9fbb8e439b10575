/*
 * Keeps one ranking per function and settles the fights, reports, purchases and daily rewards that
 * depend on it. Ranks are positions in the shared list from playersByRank(), starting at 1, and a
 * swap in that list is how ranks change. checkChallenge() decides whether a fight may start, and
 * finishFight() later accepts its result once and updates ranks, remaining fights and the
 * cooldown. checkForNews() begins the reward day, which fixes the rank that claimDailyReward()
 * pays for. Across a restart only each player's own rank is stored, and createRanking() rebuilds
 * the list from these.
 */
#include "gameserver/Ladders.h"
#include "config/tables/RankRewards.h"
#include "config/tables/VipCfg.h"
#include "gameserver/Finery.h"
#include "gameserver/Guilds.h"
#include "gameserver/HeroGrowth.h"
#include "gameserver/Kept.h"

namespace {
// Bots are at most this many levels below the player. Being weaker, they can be beaten by new players.
constexpr int MAX_LEVELS_BELOW = 3;
// Reports are sorted from newest to oldest, so shortening the list to this size drops the oldest.
constexpr size_t MAX_REPORTS = 16;

struct Rankings {
	std::map<int, std::vector<ObjId>> byFunction; // everybody's ids, sorted by rank
};

struct Purchases {
	std::map<int, int> byFunction; // number of extra fights bought, by function
};

const Kept ladders("ladders", Ladder::serialize);

const Kept purchases("fightsBought", serializeToday<Purchases, &Purchases::byFunction>);
}

// All players of a server share one ranking per function. It is stored with the first bot.
std::vector<ObjId> &Ladder::playersByRank() const
{
	auto &ranking = bots(player.server).front()->data<Rankings>().byFunction[function];
	if(ranking.empty())
		ranking = createRanking();
	// A player who isn't listed yet starts at the last rank, so rank() finds the player
	// afterwards.
	if(std::ranges::find(ranking, player.id) == ranking.end())
		ranking.push_back(player.id);
	return ranking;
}

// Contains the bots, and the players whose ranks were saved before a restart.
std::vector<ObjId> Ladder::createRanking() const
{
	std::vector<ObjId> ranking;
	for(auto &bot : bots(player.server))
		ranking.push_back(bot->id);

	// A multimap, so that two roles saved with the same rank are both kept.
	std::multimap<int, ObjId> savedRanks;
	for(auto &[account, roles] : player.server.rolesByAccount())
		for(auto &role : roles) {
			const auto &records = role->data<Records>();
			const auto saved = records.find(function);
			if(saved != records.end() && saved->second.savedRank)
				savedRanks.emplace(saved->second.savedRank, role->id);
		}

	// The best are inserted first, because each insertion moves all lower ranks down.
	for(auto &[rank, playerId] : savedRanks) {
		// A saved rank 3 is inserted at index 2. If the list is shorter than the rank, the player
		// is appended: rank 50 in a list of 10 gives index 10.
		const int index = std::min<int>(rank - 1, std::ssize(ranking));
		ranking.insert(ranking.begin() + index, playerId);
	}
	return ranking;
}

int Ladder::rankOf(ObjId playerId) const
{
	const auto &ranking = playersByRank();
	// An id that isn't in the ranking gets the rank after the last one.
	return std::ranges::find(ranking, playerId) - ranking.begin() + 1;
}

ObjId Ladder::playerAtRank(int rank) const
{
	const auto &ranking = playersByRank();
	return rank >= 1 && rank <= std::ssize(ranking) ? ranking[rank - 1] : ObjId();
}

// Lists up to `count` ranks, starting `count * batch` above the player. At rank 10 with a count of
// 3, batch 1 gives 7, 8, 9 and batch 2 gives 4, 5, 6. At rank 2, batch 1 starts at 1, skips the
// player and gives 1, 3, 4.
std::vector<int> Ladder::opponentRanks(int count, int batch) const
{
	const int ownRank = rank();
	std::vector<int> ranks;
	int candidate = std::max(1, ownRank - count * batch);
	while(playerAtRank(candidate) && std::ssize(ranks) < count) {
		if(candidate != ownRank)
			ranks.push_back(candidate);
		candidate++;
	}
	return ranks;
}

DATA_BATTLE_ATTR Ladder::attributesAtRank(int rank) const
{
	DATA_BATTLE_ATTR attributes;
	const auto opponent = findPlayerById(player.server, playerAtRank(rank));
	if(opponent && isHuman(*opponent)) {
		// Another player fights with their own attributes, but with full life.
		attributes = opponent->role.ba;
		attributes.hp = attributes.hpLim;
	} else {
		// A bot's strength follows the player's level: one level below at rank 1, two at rank 2,
		// three from rank 3 on, but at least level 1. A missing opponent is treated the same way.
		const int levelsBelow = std::min(rank, MAX_LEVELS_BELOW);
		fillAttributeRecord(attributes, heroAttributesAtLevel(std::max(1, player.role.ga.lv - levelsBelow)));
	}
	return attributes;
}

int Ladder::remainingPurchases() const
{
	int purchasesPerDay = PURCHASES_PER_DAY;
	// For the arena, the limit of the VIP level replaces the general one. Without a row in the
	// table, the general limit stays.
	if(function == FunctionIDS::Arena)
		if(const VipRow *vip = table<VipCfg>().get(player.role.ga.vip))
			purchasesPerDay = vip->arena_buy_fight_times;
	return std::max(0, purchasesPerDay - player.dailyData<Purchases>().byFunction[function]);
}

Ladder::PurchaseResult Ladder::buyExtraFight()
{
	if(!remainingPurchases())
		return NO_PURCHASES_LEFT;
	if(!pay(player, RewardType::eGold, FIGHT_PRICE))
		return NO_GOLD;

	player.dailyData<Purchases>().byFunction[function]++;
	player.dailyData<ModeTimes>().remaining[function]++;
	return BOUGHT;
}

bool Ladder::endCooldown()
{
	if(!pay(player, RewardType::eGold, COOLDOWN_PRICE))
		return false;
	record.cooldownEnd = 0;
	return true;
}

// Changes nothing. The first reason that applies is returned, so the order decides which refusal
// the player sees.
Ladder::ChallengeResult Ladder::checkChallenge(const Player *opponent) const
{
	if(cooldownSeconds() > 0)
		return COOLING_DOWN;
	if(!remainingFights())
		return NO_FIGHTS_LEFT;
	if(!opponent || opponent == &player)
		return OPPONENT_GONE;
	if(isFighting(opponent->id))
		return OPPONENT_FIGHTING;
	return STARTED;
}

// Fights expire, because a client that was closed during a fight never reports its end.
bool Ladder::isFighting(ObjId playerId) const
{
	constexpr double MAX_FIGHT_SECONDS = 300;
	for(auto &challenger : player.server.onlinePlayers()) {
		const Record &fight = challenger->data<Records>()[function];
		const bool isRunning = fight.opponentId && now() < fight.startTime + MAX_FIGHT_SECONDS;
		const bool isInFight = challenger->id == playerId || fight.opponentId == playerId;
		// The player's own unfinished fight is skipped, so it doesn't block a new challenge.
		if(challenger.get() != &player && isRunning && isInFight)
			return true;
	}
	return false;
}

bool Ladder::finishFight(int fightKey, bool won)
{
	if(!record.opponentId || fightKey != record.fightKey)
		return false;

	// Clearing the opponent makes a second report of the same fight fail the check above.
	const ObjId opponentId = std::exchange(record.opponentId, {});
	// Both ranks are read before the swap, because the reports need the old ones.
	const int oldRank = rank(), opponentRank = rankOf(opponentId);
	// Winning from rank 8 against rank 5 exchanges the two places. Beating someone ranked lower
	// changes nothing.
	if(won && opponentRank < oldRank)
		std::swap(playersByRank()[oldRank - 1], playersByRank()[opponentRank - 1]);

	player.dailyData<ModeTimes>().remaining[function]--;
	countDailyTaskProgress(player, function);
	record.cooldownEnd = now() + COOLDOWN_SECONDS;

	// Must follow the swap, since addReport() reads the new rank from the ranking.
	addReport(opponentId, true, won, oldRank);
	const auto opponent = findPlayerById(player.server, opponentId);
	if(isHuman(*opponent))
		Ladder(*opponent, function).addReport(player.id, false, !won, opponentRank);
	return true;
}

void Ladder::addReport(ObjId opponentId, bool hasAttacked, bool won, int oldRank)
{
	record.reports.insert(record.reports.begin(),
						  {.time = int(now()),
						   .defender_id = opponentId,
						   .defender_name = findPlayerById(player.server, opponentId)->role.ga.name,
						   .fight_flag = uint8_t(hasAttacked ? 1 : 2),
						   .fight_result = uint8_t(won ? 1 : 2),
						   .old_rank = oldRank,
						   .new_rank = rank()});
	if(!hasAttacked) {
		record.unreadReports++;
		record.hasNewAttack = true;
	}
}

bool Ladder::checkForNews(int rewardHour)
{
	// Comes first, because a new reward day can bring a bot's attack, which the next line then
	// reports at once. Both results are stored before they are combined, as `||` would otherwise
	// skip clearing the flag.
	const bool hasNewReward = startRewardDay(rewardHour);
	const bool wasAttacked = std::exchange(record.hasNewAttack, false);
	return hasNewReward || wasAttacked;
}

// A reward day begins at the given hour. Returns whether a new one has begun.
bool Ladder::startRewardDay(int rewardHour)
{
	const bool isAfterRewardHour = the<Days>().date().tm_hour >= rewardHour;
	// With reward hour 21, day 100 counts as 100 until 20:59 and as 101 from 21:00 until 20:59 of
	// the next day.
	const int today = the<Days>().dayNumber() + (isAfterRewardHour ? 1 : 0);
	const int lastDay = std::exchange(record.rewardDay, today);
	// On the first call there is no previous day, so the day is only remembered.
	if(!lastDay || lastDay == today)
		return false;

	// Fixed before the bot attacks, so a lost place doesn't reduce this reward.
	record.rewardRank = rank();
	record.rewardClaimed = false;
	if(function == FunctionIDS::Arena && record.rewardRank == 1)
		giveTitle(player, BEST_OF_ARENA);
	letBotAttack();
	return true;
}

// If a bot ranks next below the player, it attacks. It wins every other day.
void Ladder::letBotAttack()
{
	const int ownRank = rank();
	const auto attacker = findPlayerById(player.server, playerAtRank(ownRank + 1));
	if(!attacker || isHuman(*attacker))
		return;

	// Relies on startRewardDay() having stored the new day: the player wins on odd days and loses
	// the place on even ones.
	const bool hasPlayerWon = record.rewardDay % 2;
	if(!hasPlayerWon)
		std::swap(playersByRank()[ownRank - 1], playersByRank()[ownRank]);
	addReport(attacker->id, false, hasPlayerWon, ownRank);
}

Ladder::RewardState Ladder::dailyRewardState() const
{
	if(!record.rewardRank)
		return NO_REWARD;
	return record.rewardClaimed ? CLAIMED : CLAIMABLE;
}

// Returns an empty list if nothing can be claimed or the table has no reward for the rank.
std::vector<DATA_REWARD_ITEM> Ladder::claimDailyReward(const RankRewards &rewards)
{
	const auto *reward = rewards.getRewardByRank(record.rewardRank);
	if(dailyRewardState() != CLAIMABLE || !reward)
		return {};

	record.rewardClaimed = true;
	const auto items = rewardsForCareer(*reward, player.role.ga.career);
	giveRewards(player, items);
	return items;
}

void Ladder::serialize(Player &player, Archive &archive)
{
	auto &records = player.data<Records>();
	for(auto &[function, record] : records)
		record.savedRank = Ladder(player, function).rank();

	// The keys come first, so that the loop below finds the same records, in the same order, when
	// restoring.
	archive.serializeKeys(records);
	for(auto &[function, record] : records) {
		archive(record.savedRank, record.reports, record.unreadReports, record.rewardDay, record.rewardRank,
				record.rewardClaimed);
		// A message can't hold an unlimited number of reports.
		record.reports.resize(std::min(record.reports.size(), MAX_REPORTS));
	}

	// Stored as a separate map after the records. If the saved text ends before it, the map comes
	// back empty and the cooldowns stay unchanged.
	std::map<int, double> cooldownEnds;
	for(auto &[function, record] : records)
		cooldownEnds[function] = record.cooldownEnd;
	archive(cooldownEnds);
	for(auto &[function, cooldownEnd] : cooldownEnds)
		records[function].cooldownEnd = cooldownEnd;
}
