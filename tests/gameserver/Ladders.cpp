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
constexpr size_t MAX_REPORTS = 16;

struct PlayersByRank {
	std::map<int, std::vector<ObjId>> byFunction;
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
	const auto all = bots(player.server);
	auto &players = all.front()->data<PlayersByRank>().byFunction[function];
	if(players.empty()) {
		for(auto &it : all)
			players.push_back(it->id);
		// Saved ranks. The best are inserted first, because each insertion moves all lower ranks down.
		std::multimap<int, ObjId> savedRanks;
		for(auto &[account, roles] : player.server.rolesByAccount())
			for(auto &it : roles)
				if(const auto &records = it->data<Records>();
				   records.contains(function) && records.at(function).savedRank)
					savedRanks.emplace(records.at(function).savedRank, it->id);
		for(auto &[rank, playerId] : savedRanks)
			players.insert(players.begin() + std::min<int>(rank - 1, std::ssize(players)), playerId);
	}
	if(std::ranges::find(players, player.id) == players.end())
		players.push_back(player.id);
	return players;
}

int Ladder::rankOf(ObjId playerId) const
{
	const auto &all = playersByRank();
	return std::ranges::find(all, playerId) - all.begin() + 1;
}

ObjId Ladder::playerAtRank(int rank) const
{
	const auto &all = playersByRank();
	return rank >= 1 && rank <= std::ssize(all) ? all[rank - 1] : ObjId();
}

std::vector<int> Ladder::opponentRanks(int count, int batch) const
{
	const int ownRank = rank();
	std::vector<int> ranks;
	for(int candidate = std::max(1, ownRank - count * batch); playerAtRank(candidate) && std::ssize(ranks) < count;
		candidate++)
		if(candidate != ownRank)
			ranks.push_back(candidate);
	return ranks;
}

DATA_BATTLE_ATTR Ladder::attributesAtRank(int rank) const
{
	DATA_BATTLE_ATTR attr;
	if(const auto opponent = findPlayerById(player.server, playerAtRank(rank)); opponent && isHuman(*opponent)) {
		attr = opponent->role.ba;
		attr.hp = attr.hpLim;
		return attr;
	}
	fillAttributeRecord(attr, heroAttributesAtLevel(std::max(1, player.role.ga.lv - std::min(rank, MAX_LEVELS_BELOW))));
	return attr;
}

int Ladder::remainingPurchases() const
{
	const VipRow *vip = function == FunctionIDS::Arena ? table<VipCfg>().get(player.role.ga.vip) : nullptr;
	return std::max(0, (vip ? vip->arena_buy_fight_times : PURCHASES_PER_DAY) -
						   player.dailyData<Purchases>().byFunction[function]);
}

Ladder::Purchase Ladder::buyExtraFight()
{
	if(!remainingPurchases())
		return LIMIT;
	if(!pay(player, RewardType::eGold, FIGHT_PRICE))
		return NO_GOLD;
	player.dailyData<Purchases>().byFunction[function]++;
	player.dailyData<ModeTimes>().remaining[function]++;
	return bought;
}

bool Ladder::endCooldown()
{
	if(!pay(player, RewardType::eGold, COOLDOWN_PRICE))
		return false;
	record.cooldownEnd = 0;
	return true;
}

Ladder::Refusal Ladder::refusalFor(const Player *opponent) const
{
	if(cooldownSeconds() > 0)
		return TOO_SOON;
	if(!remainingFights())
		return NO_TIMES;
	if(!opponent || opponent == &player)
		return MOVED;
	return isFighting(opponent->id) ? FIGHTS : none;
}

// Fights expire, because a client that was closed during a fight never reports its end.
bool Ladder::isFighting(ObjId playerId) const
{
	constexpr double MAX_FIGHT_SECONDS = 300;
	return std::ranges::any_of(player.server.onlinePlayers(), [&](auto &it) {
		const Record &fight = it->template data<Records>()[function];
		return it.get() != &player && fight.opponentId && (fight.opponentId == playerId || it->id == playerId) &&
			   the<WallClock>().now() < fight.startTime + MAX_FIGHT_SECONDS;
	});
}

bool Ladder::finishFight(int fightKey, bool won)
{
	if(!record.opponentId || fightKey != record.fightKey)
		return false;
	const ObjId opponentId = std::exchange(record.opponentId, {});
	const int oldRank = rank(), opponentRank = rankOf(opponentId);
	if(won && opponentRank < oldRank)
		std::swap(playersByRank()[oldRank - 1], playersByRank()[opponentRank - 1]);
	player.dailyData<ModeTimes>().remaining[function]--;
	countDailyTaskProgress(player, function);
	record.cooldownEnd = the<WallClock>().now() + COOLDOWN_SECONDS;
	addReport(opponentId, true, won, oldRank);
	if(const auto defender = findPlayerById(player.server, opponentId); isHuman(*defender))
		Ladder(*defender, function).addReport(player.id, false, !won, opponentRank);
	return true;
}

void Ladder::addReport(ObjId opponentId, bool hasAttacked, bool won, int oldRank)
{
	record.reports.insert(record.reports.begin(),
						  {.time = int(the<WallClock>().now()),
						   .defender_id = opponentId,
						   .defender_name = findPlayerById(player.server, opponentId)->role.ga.name,
						   .fight_flag = uint8_t(hasAttacked ? 1 : 2),
						   .fight_result = uint8_t(won ? 1 : 2),
						   .old_rank = oldRank,
						   .new_rank = rank()});
	if(hasAttacked)
		return;
	record.unreadReports++;
	record.hasNewAttack = true;
}

bool Ladder::checkForNews(int rewardHour)
{
	const bool isNewDay = startRewardDay(rewardHour);
	return std::exchange(record.hasNewAttack, false) || isNewDay;
}

bool Ladder::startRewardDay(int rewardHour)
{
	const int day = the<Days>().dayNumber() + (the<Days>().date().tm_hour >= rewardHour);
	const int last = std::exchange(record.rewardDay, day);
	if(!last || last == day)
		return false;
	record.rewardRank = rank();
	if(function == FunctionIDS::Arena && record.rewardRank == 1)
		giveTitle(player, BEST_OF_ARENA);
	record.rewardClaimed = false;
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
	const bool won = record.rewardDay % 2;
	if(!won)
		std::swap(playersByRank()[ownRank - 1], playersByRank()[ownRank]);
	addReport(attacker->id, false, won, ownRank);
}

std::vector<DATA_REWARD_ITEM> Ladder::claimDailyReward(const RankRewards &rewards)
{
	const auto *reward = rewards.getRewardByRank(record.rewardRank);
	if(dailyRewardState() != 1 || !reward)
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
	archive.serializeKeys(records);
	for(auto &[function, record] : records) {
		archive(record.savedRank, record.reports, record.unreadReports, record.rewardDay, record.rewardRank,
				record.rewardClaimed);
		// A message can't hold an unlimited number of reports.
		record.reports.resize(std::min(record.reports.size(), MAX_REPORTS));
	}
	std::map<int, double> cooldownEnds;
	for(auto &[function, record] : records)
		cooldownEnds[function] = record.cooldownEnd;
	archive(cooldownEnds);
	for(auto &[function, until] : cooldownEnds)
		records[function].cooldownEnd = until;
}
