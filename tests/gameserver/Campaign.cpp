#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/QTECfg.h"
#include "config/tables/SceneCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "core/Random.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Demons.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Modes.h"
#include "gameserver/Progress.h"
#include "gameserver/Targets.h"
#include "gameserver/Tasks.h"
#include "gameserver/Town.h"
#include "net/messages/pt_12.h"
#include <set>

// The campaign: passed barriers with their stars, claimed rewards, reward cards and sweeps.
namespace {
constexpr int BOXES_PER_CHAPTER = 3;
constexpr int ELITE_ENTRIES_PER_DAY = 3; // for each elite barrier
constexpr int ELITE_ENTRY_PRICE = 20; // in gold
constexpr int REWARD_CARDS = 4;
constexpr int TICKS_PER_SWEEP_RUN = 100;
constexpr int SWEEP_TOKEN = 91210001; // goods id

// A sweep plays a barrier several times by itself.
struct BarrierSweep {
	int barrier = 0;
	int remainingRuns = 0;
	int ticksToNextRun = 0;
	bool buysCards = false;
};

struct CampaignProgress {
	std::map<int, uint8_t> stars; // by barrier; 0 before it was passed
	std::set<std::pair<int, int>> claimedBoxes; // by chapter and required stars
	std::set<int> claimedSeries; // ids of the series with a claimed reward
	// Hero level and day when the client last received the chapters. They change with both: barriers open with the
	// level, and each day brings new entries.
	int reportedLevel = 0, reportedDay = 0;
	int freeSweeps = 10; // free runs, which cost no token
	std::map<int, int> possibleDrops; // how many rewards pickPossibleReward() has picked, by barrier
	int cardBarrier = 0; // the barrier passed last, for which the player can draw cards
	std::set<std::pair<bool, int>> drawnCards; // whether each was free, and its position
	BarrierSweep sweep;

	bool isPassed(int barrier) const
	{
		const auto it = stars.find(barrier);
		return it != stars.end() && it->second > 0;
	}
};

struct EliteEntries {
	std::map<int, int> used; // entries used today, by barrier
};

void appendRewards(std::vector<DATA_REWARD_ITEM> &target, const std::vector<DATA_REWARD_ITEM> &added)
{
	target.insert(target.end(), added.begin(), added.end());
}

// ---------------------------------------------------------------- barriers and their entries

bool isBarrierOpen(const CampaignProgress &progress, const Player &player, const BarrierRow &row)
{
	return player.role.ga.lv >= row.enable_lv && (!row.prev_barrier || progress.isPassed(row.prev_barrier));
}

bool isOfKind(const BarrierRow &row, int kind)
{
	const ChapterRow *chapter = table<ChapterCfg>().get(row.chapter_id);
	return chapter && chapter->type == kind;
}

bool isElite(const BarrierRow &row)
{
	return isOfKind(row, DungeonType::eElite);
}

int remainingBarrierEntries(Player &player, int barrier)
{
	return ELITE_ENTRIES_PER_DAY - player.dailyData<EliteEntries>().used[barrier];
}

// Adds entries for today, or takes them if `change` is negative.
void changeEliteEntries(Player &player, int barrier, int change)
{
	player.dailyData<EliteEntries>().used[barrier] -= change;
	player.push(EliteBarrierEntriesChanged{barrier, int16_t(remainingBarrierEntries(player, barrier))});
}

EliteBarrierEntriesBought buyEliteEntry(Player &player, const BuyEliteBarrierEntries &request)
{
	enum Refusal : uint8_t { NO_GOLD = 1 };
	const BarrierRow *row = table<BarrierCfg>().get(request.barrier_id);
	if(!row || !isElite(*row) || !pay(player, RewardType::eGold, ELITE_ENTRY_PRICE))
		return {NO_GOLD, request.barrier_id, ELITE_ENTRY_PRICE};

	changeEliteEntries(player, row->id, 1);
	return {.barrier_id = request.barrier_id, .buy_times_cost = ELITE_ENTRY_PRICE};
}

// ---------------------------------------------------------------- chapters, and the rewards for their stars

std::vector<DATA_REWARD_ITEM> starBoxRewards(int chapter, int box)
{
	const int chapterNumber = chapter % 100; // ids of elite chapters begin at 101
	return {{RewardType::eGold, 10 * box, 0}, {RewardType::eCoin, 2000 * box * chapterNumber, 0}};
}

DATA_CHAPTER_INFO makeChapterInfo(Player &player, const ChapterRow &chapter)
{
	const auto &progress = player.data<CampaignProgress>();
	DATA_CHAPTER_INFO info{.id = chapter.id};

	for(auto &[order, row] : table<BarrierCfg>().getBarriersInChapter(chapter.id)) {
		const auto stars = progress.stars.find(row->id);
		info.barrier_infos.push_back({.barrier_id = row->id,
									  .order = uint8_t(order),
									  .enable = isBarrierOpen(progress, player, *row),
									  .evaluation = stars == progress.stars.end() ? uint8_t(0) : stars->second,
									  .remain_times = uint8_t(remainingBarrierEntries(player, row->id)),
									  .buy_times_cost = ELITE_ENTRY_PRICE});
	}

	for(int box = 1; box <= BOXES_PER_CHAPTER; box++) {
		const int requiredStars = int(info.barrier_infos.size()) * box;
		const bool isClaimed = progress.claimedBoxes.contains({chapter.id, requiredStars});
		info.reward_states.push_back({uint8_t(requiredStars), isClaimed, starBoxRewards(chapter.id, box)});
	}
	return info;
}

void sendChapters(Player &player)
{
	auto &progress = player.data<CampaignProgress>();
	CampaignChapters message;
	for(auto &[id, chapter] : table<ChapterCfg>().all())
		message.chapter_infos.push_back(makeChapterInfo(player, chapter));
	message.series_reward_token = {progress.claimedSeries.begin(), progress.claimedSeries.end()};

	progress.reportedLevel = player.role.ga.lv;
	progress.reportedDay = the<Days>().dayNumber();
	player.push(message);
}

void sendChangedChapters(Player &player)
{
	const auto &progress = player.data<CampaignProgress>();
	if(progress.reportedLevel != player.role.ga.lv || progress.reportedDay != the<Days>().dayNumber())
		sendChapters(player);
}

int sumStars(const CampaignProgress &progress, const std::vector<int> &barriers)
{
	int sum = 0;
	for(int barrier : barriers) {
		const auto stars = progress.stars.find(barrier);
		if(stars != progress.stars.end())
			sum += stars->second;
	}
	return sum;
}

ChapterStarRewardClaimed claimStarBox(Player &player, const ClaimChapterStarReward &request)
{
	enum Refusal : uint8_t { NOT_REACHED = 1 };
	auto &progress = player.data<CampaignProgress>();
	std::vector<int> barriers;
	for(auto &[order, row] : table<BarrierCfg>().getBarriersInChapter(request.chapter_id))
		barriers.push_back(row->id);

	const int starsPerBox = barriers.size();
	const int box = starsPerBox ? request.star / starsPerBox : 0;
	const bool isReached =
		box >= 1 && request.star == box * starsPerBox && sumStars(progress, barriers) >= request.star;
	if(!isReached || progress.claimedBoxes.contains({request.chapter_id, request.star}))
		return {NOT_REACHED, request.chapter_id, request.star};

	progress.claimedBoxes.insert({request.chapter_id, request.star});
	const auto rewards = starBoxRewards(request.chapter_id, box);
	giveRewards(player, rewards);
	return {.chapter_id = request.chapter_id, .star = request.star, .rewards = rewards};
}

BarrierSeriesRewardClaimed claimSeriesReward(Player &player, const ClaimBarrierSeriesReward &request)
{
	enum Refusal : uint8_t { NOT_REACHED = 1 };
	constexpr int MAX_STARS = 3; // for each barrier
	auto &progress = player.data<CampaignProgress>();
	const BarrierSeriesRow *row = table<BarrierSeriesCfg>().get(request.serie_id);
	if(!row || sumStars(progress, row->barrier_list) < MAX_STARS * int(row->barrier_list.size()) ||
	   progress.claimedSeries.contains(request.serie_id))
		return {NOT_REACHED, request.serie_id};

	progress.claimedSeries.insert(request.serie_id);
	giveRewards(player, rewardsForCareer(row->reward, player.role.ga.career));
	return {.serie_id = request.serie_id};
}

// ---------------------------------------------------------------- rewards of a barrier

// Rewards of every run, also of sweeps.
std::vector<DATA_REWARD_ITEM> usualBarrierRewards(Player &player, const BarrierRow &row)
{
	return addGuildSkillBonus(player, rewardsForCareer(row.reward, player.role.ga.career));
}

// Rewards of a victory. The first victory over a barrier brings more.
std::vector<DATA_REWARD_ITEM> victoryRewards(Player &player, const BarrierRow &row)
{
	auto rewards = usualBarrierRewards(player, row);
	if(!player.data<CampaignProgress>().isPassed(row.id)) {
		appendRewards(rewards, rewardsForCareer(row.boss_reward, player.role.ga.career));
		appendRewards(rewards, rewardsForCareer(row.first_pass_reward, player.role.ga.career));
	}

	constexpr int RUNS_PER_LAMP = 3; // on average
	for(const int lamp : lampsDroppedInBarriers())
		if(the<GameRandom>().fromOneTo(RUNS_PER_LAMP) == 1)
			rewards.push_back({RewardType::eGoods, 1, lamp});
	return rewards;
}

// Picks one of the barrier's possible rewards. They drop in turn, so that players soon get the one that they need. The
// last reward of the list drops first, because players mostly need that one.
std::vector<DATA_REWARD_ITEM> pickPossibleReward(Player &player, const BarrierRow &row)
{
	const auto items = rewardsForCareer(row.possible_reward, player.role.ga.career);
	if(items.empty())
		return {};

	int &dropCount = player.data<CampaignProgress>().possibleDrops[row.id];
	const size_t indexFromEnd = dropCount % items.size();
	dropCount++;
	return {items[items.size() - 1 - indexFromEnd]};
}

// Lists the rewards that the client shows after a victory. They are given later, in passBarrier(). The client reports
// the extra ones there, together with the drops of the fight.
BarrierRewards makeBarrierRewards(Player &player, const RequestBarrierRewards &request)
{
	const BarrierRow *row = table<BarrierCfg>().get(request.barrier_id);
	if(!row)
		return {.extra_reward_items = request.extra_reward_items};

	BarrierRewards reply{.reward_items = rewardsForCareer(row->reward, player.role.ga.career),
						 .extra_reward_items = request.extra_reward_items};
	if(!isOfKind(*row, DungeonType::eSingle)) // normal barriers have reward cards instead
		appendRewards(reply.extra_reward_items, pickPossibleReward(player, *row));
	return reply;
}

// Gives the rewards of a boss's quick-time event, unless the client reports more than is possible.
QuickTimeRewardsAccepted giveQuickTimeRewards(Player &player, const ReportQuickTimeRewards &request)
{
	enum Refusal : uint8_t { NOT_IN_BARRIER = 2, WRONG_BOSS, WRONG_NUMBER };
	constexpr int MAX_DROPS = 135;
	if(player.scene == TOWN)
		return {NOT_IN_BARRIER};
	if(!table<QTECfg>().getQTEByMonId(request.mon_id))
		return {WRONG_BOSS};
	const int drops = request.coin_num + request.experience_num;
	if(drops > MAX_DROPS || (!drops && request.coin + request.experience))
		return {WRONG_NUMBER};

	const SceneRow *scene = table<SceneCfg>().get(player.scene.value());
	if(scene && scene->sceneType != SceneType::stCopy) // in a barrier, these rewards are part of the result
		giveRewards(player, {{RewardType::eCoin, request.coin}, {RewardType::eExperience, request.experience}});
	return {};
}

// ---------------------------------------------------------------- victories

void countBarrierForTasks(Player &player, const BarrierRow &row)
{
	countTaskProgress(player, "finish_barrier", row.id);
	countDailyTaskProgress(player, 0);
	if(isElite(row))
		countDailyTaskProgress(player, FunctionIDS::EliteDungeon);
}

// The first dungeon of a new role isn't a barrier.
void passFirstDungeon(Player &player, const std::vector<DATA_REWARD_ITEM> &drops)
{
	constexpr int TROUSERS = 81400101;
	player.newcomer = false;
	giveRewards(player, {{RewardType::eExp, 80, 0}, {RewardType::eGoods, 1, TROUSERS}});
	giveRewards(player, drops);
	sendChapters(player);
}

void sendUnlockedBarriers(Player &player, int passedBarrier)
{
	const auto &progress = player.data<CampaignProgress>();
	for(auto &[id, row] : table<BarrierCfg>().all())
		if(row.prev_barrier == passedBarrier && isBarrierOpen(progress, player, row))
			player.push(BarrierUnlocked{id});
}

BarrierWon passBarrier(Player &player, const ReportBarrierWon &request)
{
	if(!request.barrier_id) {
		passFirstDungeon(player, request.reward_items);
		return {};
	}

	enum Refusal : uint8_t { NOT_OPEN = 1, NO_STAMINA = 3 };
	auto &progress = player.data<CampaignProgress>();
	auto &remainingDrills = player.dailyData<ModeTimes>().remaining[FunctionIDS::ExpDungeon];
	const BarrierRow *row = table<BarrierCfg>().get(request.barrier_id);
	if(!row || !isBarrierOpen(progress, player, *row))
		return {NOT_OPEN, request.barrier_id};
	const bool isDrill = isOfKind(*row, DungeonType::eExp);
	if((isElite(*row) && remainingBarrierEntries(player, row->id) < 1) || (isDrill && !remainingDrills))
		return {NOT_OPEN, request.barrier_id};
	if(!pay(player, RewardType::ePs, row->phy_strength))
		return {NO_STAMINA, request.barrier_id};

	if(isElite(*row))
		changeEliteEntries(player, row->id, -1);
	if(isDrill)
		remainingDrills--;
	giveRewards(player, victoryRewards(player, *row));
	giveRewards(player, request.reward_items); // drops from the fight, as the client reports them

	const bool isFirstVictory = !progress.isPassed(row->id);
	uint8_t &stars = progress.stars[row->id];
	stars = std::max(stars, request.evaluation);
	progress.cardBarrier = row->id;
	progress.drawnCards.clear();

	sendChapters(player);
	if(isFirstVictory)
		sendUnlockedBarriers(player, row->id);
	countBarrierForTasks(player, *row);
	findDemonByChance(player);
	return {.barrier_id = row->id, .evaluation = stars};
}

// ---------------------------------------------------------------- reward cards

bool hasCards(const BarrierRow &row)
{
	return !row.free_draw_reward[0].empty(); // elite barriers and drills have none
}

// Draws one of a card's possible rewards by their weights, which are in `career`.
std::vector<DATA_REWARD_ITEM> drawCardReward(Player &player, const std::vector<RewardEntry> &possibleRewards)
{
	int totalWeight = 0;
	for(auto &entry : possibleRewards)
		totalWeight += entry.career;

	int random = the<GameRandom>().fromOneTo(totalWeight);
	for(auto &entry : possibleRewards) {
		random -= entry.career;
		if(random <= 0) {
			const RewardEntry reward{entry.type, entry.num, entry.goods_id}; // for all careers
			return addGuildSkillBonus(player, rewardsForCareer({reward}, player.role.ga.career));
		}
	}
	return {};
}

bool payForCard(Player &player, const BarrierRow &row)
{
	const DrawPrice &price = row.gold_draw_need;
	return pay(player, price.currency == 1 ? RewardType::eGold : RewardType::eCoin, price.amount);
}

int allowedCardDraws(const Player &player, bool isFree)
{
	const VipRow *vip = table<VipCfg>().get(player.role.ga.vip);
	if(!vip)
		return isFree ? 1 : 0;
	return isFree ? vip->free_barrier_draw_times : vip->gold_barrier_draw_times;
}

BarrierCardDrawn drawRewardCard(Player &player, const DrawBarrierCard &request)
{
	enum Refusal : uint8_t { TOO_LITTLE_MONEY = 1, NO_DRAWS_LEFT = 4 };
	auto &progress = player.data<CampaignProgress>();
	const BarrierRow *row = table<BarrierCfg>().get(progress.cardBarrier);
	const bool isFree = request.is_free;
	const int drawnCount = std::ranges::count_if(progress.drawnCards, [&](auto &card) { return card.first == isFree; });
	if(!row || !hasCards(*row) || request.position < 1 || request.position > REWARD_CARDS ||
	   drawnCount >= allowedCardDraws(player, isFree) || progress.drawnCards.contains({isFree, request.position}))
		return {NO_DRAWS_LEFT, request.is_free, request.position};
	if(!isFree && !payForCard(player, *row))
		return {TOO_LITTLE_MONEY, request.is_free, request.position};

	progress.drawnCards.insert({isFree, request.position});
	const auto &rewardsByPosition = isFree ? row->free_draw_reward : row->gold_draw_reward;
	const auto rewards = drawCardReward(player, rewardsByPosition[request.position - 1]);
	giveRewards(player, rewards);
	return {.is_free = request.is_free, .position = request.position, .reward_items = rewards};
}

FreeBarrierCardsDrawn drawFreeCards(Player &player, const DrawFreeBarrierCards &)
{
	FreeBarrierCardsDrawn reply;
	for(uint8_t position = 1; position <= REWARD_CARDS; position++) {
		const auto card = drawRewardCard(player, {.is_free = 1, .position = position});
		if(card.ret == 0)
			reply.datas.push_back({position, card.reward_items});
	}
	return reply;
}

// ---------------------------------------------------------------- sweeps

int countSweepTokens(Player &player)
{
	return player.data<CampaignProgress>().freeSweeps + player.data<Bag>().count(SWEEP_TOKEN);
}

BarrierSweepStarted startSweep(Player &player, const StartBarrierSweep &request)
{
	enum Refusal : uint8_t {
		NOT_OPEN = 1,
		TOO_FEW_STARS = 2,
		NO_STAMINA = 3,
		NO_ENTRIES_LEFT = 4,
		ALREADY_SWEEPING = 6,
		NO_TOKEN = 8
	};
	auto &progress = player.data<CampaignProgress>();
	const BarrierRow *row = table<BarrierCfg>().get(request.barrier_id);
	if(progress.sweep.remainingRuns > 0)
		return {ALREADY_SWEEPING};
	if(!row || request.num < 1 || !isBarrierOpen(progress, player, *row))
		return {NOT_OPEN};
	if(progress.stars[row->id] < DungeonEvaluation::eFirstGrade)
		return {TOO_FEW_STARS};
	if(countSweepTokens(player) < 1)
		return {NO_TOKEN};
	if(isElite(*row) && remainingBarrierEntries(player, row->id) < request.num)
		return {NO_ENTRIES_LEFT};
	if(player.role.ga.ps < row->phy_strength * request.num)
		return {NO_STAMINA};

	progress.sweep = {.barrier = row->id,
					  .remainingRuns = request.num,
					  .ticksToNextRun = TICKS_PER_SWEEP_RUN,
					  .buysCards = request.auto_coin_draw != 0};
	return {};
}

BarrierSweepStopped stopSweep(Player &player, const StopBarrierSweep &)
{
	enum Refusal : uint8_t { NOT_SWEEPING = 1 };
	int &remainingRuns = player.data<CampaignProgress>().sweep.remainingRuns;
	if(!remainingRuns)
		return {NOT_SWEEPING};

	remainingRuns = 0;
	return {};
}

// The rewards of a run. It turns over a free card, and on request also a paid one.
std::vector<DATA_REWARD_ITEM> drawSweepRewards(Player &player, const BarrierRow &row, bool buysCard)
{
	auto rewards = usualBarrierRewards(player, row);
	appendRewards(rewards, pickPossibleReward(player, row));
	if(!hasCards(row))
		return rewards;

	const int cardIndex = the<GameRandom>().fromOneTo(REWARD_CARDS) - 1;
	appendRewards(rewards, drawCardReward(player, row.free_draw_reward[cardIndex]));
	if(buysCard && payForCard(player, row))
		appendRewards(rewards, drawCardReward(player, row.gold_draw_reward[cardIndex]));
	return rewards;
}

// Does the next run of the sweep when it is due. The sweep pauses while the player fights, so that it doesn't use up
// the stamina that a victory costs. It ends when the stamina is too low for another run.
void updateBarrierSweep(Player &player)
{
	auto &progress = player.data<CampaignProgress>();
	BarrierSweep &sweep = progress.sweep;
	if(sweep.remainingRuns < 1 || !isTown(player.scene))
		return;
	sweep.ticksToNextRun--;
	if(sweep.ticksToNextRun > 0)
		return;

	const BarrierRow &row = *table<BarrierCfg>().get(sweep.barrier);
	const bool hasNoEntries = isElite(row) && remainingBarrierEntries(player, row.id) < 1;
	if(hasNoEntries || !pay(player, RewardType::ePs, row.phy_strength)) {
		sweep.remainingRuns = 0;
		player.push(BarrierSweepProgress{.remain_tools = countSweepTokens(player)});
		return;
	}

	sweep.ticksToNextRun = TICKS_PER_SWEEP_RUN;
	if(progress.freeSweeps > 0)
		progress.freeSweeps--;
	else
		takeFromBag(player, SWEEP_TOKEN, 1);
	sweep.remainingRuns = countSweepTokens(player) ? sweep.remainingRuns - 1 : 0;
	if(isElite(row))
		changeEliteEntries(player, row.id, -1);

	const auto rewards = drawSweepRewards(player, row, sweep.buysCards);
	giveRewards(player, rewards);
	player.push(BarrierSweepProgress{int16_t(sweep.remainingRuns), rewards, countSweepTokens(player)});
	countBarrierForTasks(player, row);
}

SweepTokenCount makeSweepTokenCount(Player &player, const RequestSweepTokenCount &)
{
	return {countSweepTokens(player)};
}

// ---------------------------------------------------------------- registration

// The first elite chapters once had five bosses and three. Now they have four each, so their boxes require other stars.
void convertOldEliteBoxes(std::set<std::pair<int, int>> &claimedBoxes)
{
	constexpr struct {
		int chapter, oldStars, newStars;
	} CHANGES[] = {{101, 5, 4}, {101, 10, 8}, {101, 15, 12}, {102, 3, 4}, {102, 6, 8}, {102, 9, 12}};

	for(auto &change : CHANGES)
		if(claimedBoxes.erase({change.chapter, change.oldStars}))
			claimedBoxes.insert({change.chapter, change.newStars});
}

const Kept progress("progress", [](Player &player, Archive &archive) {
	auto &progress = player.data<CampaignProgress>();
	archive(progress.stars, progress.claimedBoxes, progress.claimedSeries, progress.freeSweeps, progress.possibleDrops);
	convertOldEliteBoxes(progress.claimedBoxes);
});

const Kept entries("eliteEntries", serializeToday<EliteEntries, &EliteEntries::used>);

const Feature campaign([](GameServer &server) {
	server.callOnPlayerEntered(sendChapters);
	server.callOnPlayerTick(updateBarrierSweep);
	server.callOnPlayerTick(sendChangedChapters);
	server.answer<BuyEliteBarrierEntries>(buyEliteEntry);
	server.answer<ClaimChapterStarReward>(claimStarBox);
	server.answer<ClaimBarrierSeriesReward>(claimSeriesReward);
	server.answer<RequestBarrierRewards>(makeBarrierRewards);
	server.answer<ReportQuickTimeRewards>(giveQuickTimeRewards);
	server.answer<ReportBarrierWon>(passBarrier);
	server.ignoreMessage<ReportBarrierLost>();
	server.answer<DrawBarrierCard>(drawRewardCard);
	server.answer<DrawFreeBarrierCards>(drawFreeCards);
	server.answer<StartBarrierSweep>(startSweep);
	server.answer<StopBarrierSweep>(stopSweep);
	server.answer<RequestSweepTokenCount>(makeSweepTokenCount);
});
}

int remainingEliteEntries(Player &player)
{
	int sum = 0;
	for(auto &[id, row] : table<BarrierCfg>().all())
		if(isElite(row) && isBarrierOpen(player.data<CampaignProgress>(), player, row))
			sum += remainingBarrierEntries(player, id);
	return sum;
}

bool hasPassedBarrier(Player &player, int barrier)
{
	return player.data<CampaignProgress>().isPassed(barrier);
}
