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
enum Refusal : uint8_t { REFUSED = 1, NO_STAMINA = 3, NO_CARD_LEFT = 4, NO_ENTRY = 4, SWEEPING = 6, NO_TOKEN = 8 };
constexpr int BOXES = 3, ELITE_ENTRIES = 3, CARDS = 4;
constexpr int ENTRY_PRICE = 20;
constexpr int TICKS_PER_SWEEP = 100; // ticks from run to run
constexpr int SWEEP_TOKEN = 91210001; // goods id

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
	std::set<std::pair<bool, int>> drawnCards;
	struct {
		int barrier = 0, left = 0, wait = 0; // left: remaining runs; wait: ticks until the next run
		bool drawsCards = false;
	} sweep;

	bool isPassed(int barrier) const
	{
		const auto it = stars.find(barrier);
		return it != stars.end() && it->second > 0;
	}
};

struct EliteEntries {
	std::map<int, int> used; // entries used today, by barrier
};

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
	return ELITE_ENTRIES - player.dailyData<EliteEntries>().used[barrier];
}

void useEliteEntries(Player &player, int barrier, int times = 1)
{
	player.dailyData<EliteEntries>().used[barrier] += times;
	player.push(EliteBarrierEntriesChanged{barrier, int16_t(remainingBarrierEntries(player, barrier))});
}

std::vector<DATA_REWARD_ITEM> starBoxRewards(int chapter, int box)
{
	const int number = chapter % 100; // ids of elite chapters begin at 101
	return {{RewardType::eGold, 10 * box, 0}, {RewardType::eCoin, 2000 * box * number, 0}};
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
									  .buy_times_cost = ENTRY_PRICE});
	}
	for(int box = 1; box <= BOXES; box++) {
		const int stars = int(info.barrier_infos.size()) * box;
		info.reward_states.push_back(
			{uint8_t(stars), progress.claimedBoxes.contains({chapter.id, stars}), starBoxRewards(chapter.id, box)});
	}
	return info;
}

void sendChapters(Player &player)
{
	CampaignChapters message;
	for(auto &[id, chapter] : table<ChapterCfg>().all())
		message.chapter_infos.push_back(makeChapterInfo(player, chapter));
	const auto &series = player.data<CampaignProgress>().claimedSeries;
	message.series_reward_token = {series.begin(), series.end()};
	player.data<CampaignProgress>().reportedLevel = player.role.ga.lv;
	player.data<CampaignProgress>().reportedDay = the<Days>().dayNumber();
	player.push(message);
}

int sumStars(const CampaignProgress &progress, const std::vector<int> &barriers)
{
	int stars = 0;
	for(int barrier : barriers)
		if(const auto it = progress.stars.find(barrier); it != progress.stars.end())
			stars += it->second;
	return stars;
}

// Rewards of every run, also of sweeps.
std::vector<DATA_REWARD_ITEM> usualBarrierRewards(Player &player, const BarrierRow &row)
{
	return addGuildSkillBonus(player, rewardsForCareer(row.reward, player.role.ga.career));
}

// Rewards of a victory. The first victory over a barrier brings more.
std::vector<DATA_REWARD_ITEM> victoryRewards(Player &player, const BarrierRow &row)
{
	auto prize = usualBarrierRewards(player, row);
	if(!player.data<CampaignProgress>().isPassed(row.id))
		for(auto *more : {&row.boss_reward, &row.first_pass_reward})
			for(auto &item : rewardsForCareer(*more, player.role.ga.career))
				prize.push_back(item);
	constexpr int RARE = 3; // one run in three brings a lamp
	for(const int lamp : lampsDroppedInBarriers())
		if(the<GameRandom>().fromOneTo(RARE) == 1)
			prize.push_back({RewardType::eGoods, 1, lamp});
	return prize;
}

// Picks one of the barrier's possible rewards. They drop in turn, so that players soon get the one that they need. The
// last reward of the list drops first, because players mostly need that one.
std::vector<DATA_REWARD_ITEM> pickPossibleReward(Player &player, const BarrierRow &row)
{
	const auto items = rewardsForCareer(row.possible_reward, player.role.ga.career);
	if(items.empty())
		return {};
	return {items[items.size() - 1 - player.data<CampaignProgress>().possibleDrops[row.id]++ % items.size()]};
}

void countBarrierForTasks(Player &player, const BarrierRow &passed)
{
	countTaskProgress(player, "finish_barrier", passed.id);
	countDailyTaskProgress(player, 0);
	if(isElite(passed))
		countDailyTaskProgress(player, FunctionIDS::EliteDungeon);
}

BarrierWon passBarrier(Player &player, const ReportBarrierWon &asked)
{
	auto &progress = player.data<CampaignProgress>();
	if(!asked.barrier_id) { // the first dungeon of a new role
		player.newcomer = false;
		constexpr int TROUSERS = 81400101;
		giveRewards(player, {{RewardType::eExp, 80, 0}, {RewardType::eGoods, 1, TROUSERS}});
		giveRewards(player, asked.reward_items);
		sendChapters(player);
		return {};
	}
	const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
	const bool drill = row && isOfKind(*row, DungeonType::eExp);
	auto &drills = player.dailyData<ModeTimes>().remaining[FunctionIDS::ExpDungeon];
	if(!row || !isBarrierOpen(progress, player, *row) ||
	   (isElite(*row) && remainingBarrierEntries(player, row->id) < 1) || (drill && !drills))
		return {REFUSED, asked.barrier_id};
	if(!pay(player, RewardType::ePs, row->phy_strength))
		return {NO_STAMINA, asked.barrier_id};
	if(isElite(*row))
		useEliteEntries(player, row->id);
	drills -= drill;
	giveRewards(player, victoryRewards(player, *row));
	giveRewards(player, asked.reward_items); // drops from the fight, as the client reports them
	const bool first = !progress.isPassed(row->id);
	uint8_t &stars = progress.stars[row->id];
	stars = std::max(stars, asked.evaluation);
	progress.cardBarrier = row->id;
	progress.drawnCards.clear();
	sendChapters(player);
	for(auto &[id, next] : table<BarrierCfg>().all())
		if(first && next.prev_barrier == row->id && isBarrierOpen(progress, player, next))
			player.push(BarrierUnlocked{id});
	countBarrierForTasks(player, *row);
	findDemonByChance(player);
	return {0, row->id, stars};
}

std::vector<DATA_REWARD_ITEM> drawCardReward(const BarrierRow &row, bool free, int position, int career)
{
	const auto &pool = (free ? row.free_draw_reward : row.gold_draw_reward)[position - 1];
	if(pool.empty())
		return {{RewardType::eCoin, 200, 0}};
	const RewardEntry &entry = pool[the<GameRandom>().fromOneTo(pool.size()) - 1];
	return {{uint8_t(entry.type), entry.num, goodsIdForCareer(entry.goods_id, career)}};
}

bool payForCard(Player &player, const BarrierRow &row)
{
	const DrawPrice &price = row.gold_draw_need;
	return pay(player, price.currency == 1 ? RewardType::eGold : RewardType::eCoin, price.amount);
}

BarrierCardDrawn drawRewardCard(Player &player, const DrawBarrierCard &asked)
{
	auto &progress = player.data<CampaignProgress>();
	const BarrierRow *row = table<BarrierCfg>().get(progress.cardBarrier);
	const VipRow *vip = table<VipCfg>().get(player.role.ga.vip);
	const bool free = asked.is_free;
	const int allowed = vip ? (free ? vip->free_barrier_draw_times : vip->gold_barrier_draw_times) : free;
	const int drawn = std::count_if(progress.drawnCards.begin(), progress.drawnCards.end(),
									[&](auto &card) { return card.first == free; });
	if(!row || asked.position < 1 || asked.position > CARDS || drawn >= allowed ||
	   progress.drawnCards.contains({free, asked.position}))
		return {NO_CARD_LEFT, asked.is_free, asked.position};
	if(!free && !payForCard(player, *row))
		return {REFUSED, asked.is_free, asked.position};
	progress.drawnCards.insert({free, asked.position});
	const auto items = drawCardReward(*row, free, asked.position, player.role.ga.career);
	giveRewards(player, items);
	return {0, asked.is_free, asked.position, items};
}

int countSweepTokens(Player &player)
{
	return player.data<CampaignProgress>().freeSweeps + player.data<Bag>().count(SWEEP_TOKEN);
}

BarrierSweepStarted startSweep(Player &player, const StartBarrierSweep &asked)
{
	auto &progress = player.data<CampaignProgress>();
	const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
	if(progress.sweep.left > 0)
		return {SWEEPING};
	if(!row || asked.num < 1 || progress.stars[asked.barrier_id] < DungeonEvaluation::eFirstGrade)
		return {REFUSED};
	if(countSweepTokens(player) < 1)
		return {NO_TOKEN};
	if(isElite(*row) && remainingBarrierEntries(player, row->id) < asked.num)
		return {NO_ENTRY};
	if(player.role.ga.ps < row->phy_strength * asked.num)
		return {NO_STAMINA};
	progress.sweep = {row->id, asked.num, TICKS_PER_SWEEP, asked.auto_coin_draw != 0};
	return {};
}

// Does the next run of the sweep when it is due. The sweep pauses while the player fights, so that it doesn't use up
// the stamina that a victory costs. It ends when the stamina is too low for another run.
void updateBarrierSweep(Player &player)
{
	auto &progress = player.data<CampaignProgress>();
	auto &run = progress.sweep;
	if(run.left < 1 || !isTown(player.scene) || --run.wait > 0)
		return;
	const BarrierRow &row = *table<BarrierCfg>().get(run.barrier);
	if((isElite(row) && remainingBarrierEntries(player, row.id) < 1) ||
	   !pay(player, RewardType::ePs, row.phy_strength)) {
		run.left = 0;
		return player.push(BarrierSweepProgress{.remain_tools = countSweepTokens(player)});
	}
	run.wait = TICKS_PER_SWEEP;
	if(progress.freeSweeps > 0)
		progress.freeSweeps--;
	else
		takeFromBag(player, SWEEP_TOKEN, 1);
	run.left = countSweepTokens(player) ? run.left - 1 : 0;
	if(isElite(row))
		useEliteEntries(player, row.id);
	auto prize = usualBarrierRewards(player, row);
	if(run.drawsCards && payForCard(player, row))
		for(auto &item : drawCardReward(row, false, 1, player.role.ga.career))
			prize.push_back(item);
	for(auto &item : pickPossibleReward(player, row))
		prize.push_back(item);
	giveRewards(player, prize);
	player.push(BarrierSweepProgress{int16_t(run.left), prize, countSweepTokens(player)});
	countBarrierForTasks(player, row);
}

// Gives the rewards of a boss's quick-time event, unless the client reports more than is possible.
QuickTimeRewardsAccepted giveQuickTimeRewards(Player &player, const ReportQuickTimeRewards &report)
{
	enum : uint8_t { NOT_THERE = 2, WRONG_BOSS, WRONG_NUMBER };
	constexpr int DROPS = 135;
	if(player.scene == TOWN)
		return {NOT_THERE};
	if(!table<QTECfg>().getQTEByMonId(report.mon_id))
		return {WRONG_BOSS};
	const int drops = report.coin_num + report.experience_num;
	if(drops > DROPS || (!drops && report.coin + report.experience))
		return {WRONG_NUMBER};
	const SceneRow *scene = table<SceneCfg>().get(player.scene.value());
	if(scene && scene->sceneType != SceneType::stCopy) // in a barrier, these rewards are part of the result
		giveRewards(player, {{RewardType::eCoin, report.coin}, {RewardType::eExperience, report.experience}});
	return {};
}

const Kept progress("progress", [](Player &player, Archive &archive) {
	auto &progress = player.data<CampaignProgress>();
	archive(progress.stars, progress.claimedBoxes, progress.claimedSeries, progress.freeSweeps);
});

const Kept entries("eliteEntries", serializeToday<EliteEntries, &EliteEntries::used>);

const Feature campaign([](GameServer &server) {
	server.callOnPlayerEntered(sendChapters);
	server.answer<ReportQuickTimeRewards>(giveQuickTimeRewards);
	server.answer<RequestBarrierRewards>([](Player &player, const RequestBarrierRewards &asked) {
		const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
		if(!row)
			return BarrierRewards{.extra_reward_items = asked.extra_reward_items};
		BarrierRewards granted{0, rewardsForCareer(row->reward, player.role.ga.career), asked.extra_reward_items};
		if(!isOfKind(*row, DungeonType::eSingle)) // normal barriers have reward cards instead
			for(auto &item : pickPossibleReward(player, *row))
				granted.extra_reward_items.push_back(item); // given later, when the client reports all drops
		return granted;
	});
	server.answer<ReportBarrierWon>(passBarrier);
	server.answer<DrawBarrierCard>(drawRewardCard);
	server.answer<DrawFreeBarrierCards>([](Player &player, const DrawFreeBarrierCards &) {
		FreeBarrierCardsDrawn cards;
		for(uint8_t position = 1; position <= CARDS; position++)
			if(const auto card = drawRewardCard(player, {1, position}); card.ret == 0)
				cards.datas.push_back({position, card.reward_items});
		return cards;
	});
	server.answer<ClaimChapterStarReward>([](Player &player, const ClaimChapterStarReward &asked) {
		auto &progress = player.data<CampaignProgress>();
		std::vector<int> barriers;
		for(auto &[order, row] : table<BarrierCfg>().getBarriersInChapter(asked.chapter_id))
			barriers.push_back(row->id);
		const int box = barriers.empty() ? 0 : asked.star / int(barriers.size());
		if(box < 1 || sumStars(progress, barriers) < asked.star ||
		   !progress.claimedBoxes.insert({asked.chapter_id, asked.star}).second)
			return ChapterStarRewardClaimed{REFUSED, asked.chapter_id, asked.star};
		giveRewards(player, starBoxRewards(asked.chapter_id, box));
		return ChapterStarRewardClaimed{0, asked.chapter_id, asked.star, starBoxRewards(asked.chapter_id, box)};
	});
	server.answer<ClaimBarrierSeriesReward>([](Player &player, const ClaimBarrierSeriesReward &asked) {
		auto &progress = player.data<CampaignProgress>();
		const BarrierSeriesRow *row = table<BarrierSeriesCfg>().get(asked.serie_id);
		if(!row || sumStars(progress, row->barrier_list) < 3 * int(row->barrier_list.size()) ||
		   !progress.claimedSeries.insert(asked.serie_id).second)
			return BarrierSeriesRewardClaimed{REFUSED, asked.serie_id};
		giveRewards(player, rewardsForCareer(row->reward, player.role.ga.career));
		return BarrierSeriesRewardClaimed{0, asked.serie_id};
	});
	server.answer<RequestSweepTokenCount>(
		[](Player &player, const RequestSweepTokenCount &) { return SweepTokenCount{countSweepTokens(player)}; });
	server.answer<StartBarrierSweep>(startSweep);
	server.callOnPlayerTick(updateBarrierSweep);
	server.callOnPlayerTick([](Player &player) {
		const auto &progress = player.data<CampaignProgress>();
		if(progress.reportedLevel != player.role.ga.lv || progress.reportedDay != the<Days>().dayNumber())
			sendChapters(player);
	});
	server.answer<StopBarrierSweep>([](Player &player, const StopBarrierSweep &) {
		return BarrierSweepStopped{std::exchange(player.data<CampaignProgress>().sweep.left, 0) ? uint8_t(0)
																								: uint8_t(REFUSED)};
	});
	server.answer<BuyEliteBarrierEntries>([](Player &player, const BuyEliteBarrierEntries &asked) {
		const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
		if(!row || !isElite(*row) || !pay(player, RewardType::eGold, ENTRY_PRICE))
			return EliteBarrierEntriesBought{REFUSED, asked.barrier_id, ENTRY_PRICE};
		useEliteEntries(player, row->id, -1);
		return EliteBarrierEntriesBought{0, asked.barrier_id, ENTRY_PRICE};
	});
	server.ignoreMessage<ReportBarrierLost>();
});
}

int remainingEliteEntries(Player &player)
{
	int all = 0;
	for(auto &[id, row] : table<BarrierCfg>().all())
		if(isElite(row) && isBarrierOpen(player.data<CampaignProgress>(), player, row))
			all += remainingBarrierEntries(player, id);
	return all;
}

bool hasPassedBarrier(Player &player, int barrier)
{
	return player.data<CampaignProgress>().isPassed(barrier);
}
