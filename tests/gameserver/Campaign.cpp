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
constexpr int PRICE_OF_ENTRY = 20;
constexpr int SWEEP_PACE = 100; // ticks from run to run
constexpr int SWEEP_TOKEN = 91210001; // goods id

struct Progress {
	std::map<int, uint8_t> stars; // by barrier; 0 before it was passed
	std::set<std::pair<int, int>> boxes; // claimed boxes, by chapter and required stars
	std::set<int> series; // ids of the series with a claimed reward
	// Hero level and day when the client last received the chapters. They change with both: barriers open with the
	// level, and each day brings new entries.
	int toldAtLevel = 0, toldOn = 0;
	int sweeps = 10; // free runs, which cost no token
	std::map<int, int> finds; // by barrier: how many possible rewards have dropped
	int cardsOf = 0; // the barrier passed last, for which the player can draw cards
	std::set<std::pair<bool, int>> cards;
	struct {
		int barrier = 0, left = 0, wait = 0; // left: remaining runs; wait: ticks until the next run
		bool drawsCards = false;
	} sweep;

	bool passed(int barrier) const
	{
		const auto it = stars.find(barrier);
		return it != stars.end() && it->second > 0;
	}
};

struct EliteEntries {
	std::map<int, int> used; // entries used today, by barrier
};

bool isOpen(const Progress &progress, const Player &player, const BarrierRow &row)
{
	return player.role.ga.lv >= row.enable_lv && (!row.prev_barrier || progress.passed(row.prev_barrier));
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

int entriesLeft(Player &player, int barrier)
{
	return ELITE_ENTRIES - player.today<EliteEntries>().used[barrier];
}

void enterElite(Player &player, int barrier, int times = 1)
{
	player.today<EliteEntries>().used[barrier] += times;
	player.push(SCMD12507{barrier, int16_t(entriesLeft(player, barrier))});
}

std::vector<DATA_REWARD_ITEM> boxOf(int chapter, int box)
{
	const int number = chapter % 100; // ids of elite chapters begin at 101
	return {{RewardType::eGold, 10 * box, 0}, {RewardType::eCoin, 2000 * box * number, 0}};
}

DATA_CHAPTER_INFO chapterOf(Player &player, const ChapterRow &chapter)
{
	const auto &progress = player.its<Progress>();
	DATA_CHAPTER_INFO info{.id = chapter.id};
	for(auto &[order, row] : table<BarrierCfg>().getBarriersInChapter(chapter.id)) {
		const auto stars = progress.stars.find(row->id);
		info.barrier_infos.push_back({.barrier_id = row->id,
									  .order = uint8_t(order),
									  .enable = isOpen(progress, player, *row),
									  .evaluation = stars == progress.stars.end() ? uint8_t(0) : stars->second,
									  .remain_times = uint8_t(entriesLeft(player, row->id)),
									  .buy_times_cost = PRICE_OF_ENTRY});
	}
	for(int box = 1; box <= BOXES; box++) {
		const int stars = int(info.barrier_infos.size()) * box;
		info.reward_states.push_back(
			{uint8_t(stars), progress.boxes.contains({chapter.id, stars}), boxOf(chapter.id, box)});
	}
	return info;
}

void tellChapters(Player &player)
{
	SCMD12500 told;
	for(auto &[id, chapter] : table<ChapterCfg>().all())
		told.chapter_infos.push_back(chapterOf(player, chapter));
	const auto &series = player.its<Progress>().series;
	told.series_reward_token = {series.begin(), series.end()};
	player.its<Progress>().toldAtLevel = player.role.ga.lv;
	player.its<Progress>().toldOn = the<Days>().today();
	player.push(told);
}

int starsIn(const Progress &progress, const std::vector<int> &barriers)
{
	int stars = 0;
	for(int barrier : barriers)
		if(const auto it = progress.stars.find(barrier); it != progress.stars.end())
			stars += it->second;
	return stars;
}

// Rewards of every run, also of sweeps.
std::vector<DATA_REWARD_ITEM> usualPrize(Player &player, const BarrierRow &row)
{
	return withStudies(player, rewardsOf(row.reward, player.role.ga.career));
}

// Rewards of a victory. The first victory over a barrier brings more.
std::vector<DATA_REWARD_ITEM> prizeOf(Player &player, const BarrierRow &row)
{
	auto prize = usualPrize(player, row);
	if(!player.its<Progress>().passed(row.id))
		for(auto *more : {&row.boss_reward, &row.first_pass_reward})
			for(auto &item : rewardsOf(*more, player.role.ga.career))
				prize.push_back(item);
	constexpr int RARE = 3; // one run in three brings a lamp
	for(const int lamp : lampsInBarriers())
		if(the<GameRandom>().fromOneTo(RARE) == 1)
			prize.push_back({RewardType::eGoods, 1, lamp});
	return prize;
}

// Picks one of the barrier's possible rewards. They drop in turn, so that players soon get the one that they need. This
// is mostly the last one, so it drops first.
std::vector<DATA_REWARD_ITEM> findIn(Player &player, const BarrierRow &row)
{
	const auto items = rewardsOf(row.possible_reward, player.role.ga.career);
	if(items.empty())
		return {};
	return {items[items.size() - 1 - player.its<Progress>().finds[row.id]++ % items.size()]};
}

void countForTasks(Player &player, const BarrierRow &passed)
{
	taskDone(player, "finish_barrier", passed.id);
	everydayTaskDone(player, 0);
	if(isElite(passed))
		everydayTaskDone(player, FunctionIDS::EliteDungeon);
}

SCMD12503 pass(Player &player, const CCMD12503 &asked)
{
	auto &progress = player.its<Progress>();
	if(!asked.barrier_id) { // the first dungeon of a new role
		player.newcomer = false;
		constexpr int TROUSERS = 81400101;
		give(player, {{RewardType::eExp, 80, 0}, {RewardType::eGoods, 1, TROUSERS}});
		give(player, asked.reward_items);
		tellChapters(player);
		return {};
	}
	const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
	const bool drill = row && isOfKind(*row, DungeonType::eExp);
	auto &drills = player.today<ModeTimes>().left[FunctionIDS::ExpDungeon];
	if(!row || !isOpen(progress, player, *row) || (isElite(*row) && entriesLeft(player, row->id) < 1) ||
	   (drill && !drills))
		return {REFUSED, asked.barrier_id};
	if(!pay(player, RewardType::ePs, row->phy_strength))
		return {NO_STAMINA, asked.barrier_id};
	if(isElite(*row))
		enterElite(player, row->id);
	drills -= drill;
	give(player, prizeOf(player, *row));
	give(player, asked.reward_items); // drops from the fight, as the client reports them
	const bool first = !progress.passed(row->id);
	uint8_t &stars = progress.stars[row->id];
	stars = std::max(stars, asked.evaluation);
	progress.cardsOf = row->id;
	progress.cards.clear();
	tellChapters(player);
	for(auto &[id, next] : table<BarrierCfg>().all())
		if(first && next.prev_barrier == row->id && isOpen(progress, player, next))
			player.push(SCMD12515{id});
	countForTasks(player, *row);
	searchForDemon(player);
	return {0, row->id, stars};
}

std::vector<DATA_REWARD_ITEM> drawFrom(const BarrierRow &row, bool free, int position, int career)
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

SCMD12511 draw(Player &player, const CCMD12511 &asked)
{
	auto &progress = player.its<Progress>();
	const BarrierRow *row = table<BarrierCfg>().get(progress.cardsOf);
	const VipRow *vip = table<VipCfg>().get(player.role.ga.vip);
	const bool free = asked.is_free;
	const int allowed = vip ? (free ? vip->free_barrier_draw_times : vip->gold_barrier_draw_times) : free;
	const int drawn =
		std::count_if(progress.cards.begin(), progress.cards.end(), [&](auto &card) { return card.first == free; });
	if(!row || asked.position < 1 || asked.position > CARDS || drawn >= allowed ||
	   progress.cards.contains({free, asked.position}))
		return {NO_CARD_LEFT, asked.is_free, asked.position};
	if(!free && !payForCard(player, *row))
		return {REFUSED, asked.is_free, asked.position};
	progress.cards.insert({free, asked.position});
	const auto items = drawFrom(*row, free, asked.position, player.role.ga.career);
	give(player, items);
	return {0, asked.is_free, asked.position, items};
}

int sweepTokens(Player &player)
{
	return player.its<Progress>().sweeps + player.its<Bag>().count(SWEEP_TOKEN);
}

SCMD12504 startSweep(Player &player, const CCMD12504 &asked)
{
	auto &progress = player.its<Progress>();
	const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
	if(progress.sweep.left > 0)
		return {SWEEPING};
	if(!row || asked.num < 1 || progress.stars[asked.barrier_id] < DungeonEvaluation::eFirstGrade)
		return {REFUSED};
	if(sweepTokens(player) < 1)
		return {NO_TOKEN};
	if(isElite(*row) && entriesLeft(player, row->id) < asked.num)
		return {NO_ENTRY};
	if(player.role.ga.ps < row->phy_strength * asked.num)
		return {NO_STAMINA};
	progress.sweep = {row->id, asked.num, SWEEP_PACE, asked.auto_coin_draw != 0};
	return {};
}

// Does the next run of the sweep. The sweep pauses while the player fights, because it would use up the stamina that a
// victory costs. So the stamina may be too low for the next run when the player returns to town.
void updateBarrierSweep(Player &player)
{
	auto &progress = player.its<Progress>();
	auto &run = progress.sweep;
	if(run.left < 1 || !isTown(player.scene) || --run.wait > 0)
		return;
	const BarrierRow &row = *table<BarrierCfg>().get(run.barrier);
	if((isElite(row) && entriesLeft(player, row.id) < 1) || !pay(player, RewardType::ePs, row.phy_strength)) {
		run.left = 0;
		return player.push(SCMD12505{.remain_tools = sweepTokens(player)});
	}
	run.wait = SWEEP_PACE;
	if(progress.sweeps > 0)
		progress.sweeps--;
	else
		takeFromBag(player, SWEEP_TOKEN, 1);
	run.left = sweepTokens(player) ? run.left - 1 : 0;
	if(isElite(row))
		enterElite(player, row.id);
	auto prize = usualPrize(player, row);
	if(run.drawsCards && payForCard(player, row))
		for(auto &item : drawFrom(row, false, 1, player.role.ga.career))
			prize.push_back(item);
	for(auto &item : findIn(player, row))
		prize.push_back(item);
	give(player, prize);
	player.push(SCMD12505{int16_t(run.left), prize, sweepTokens(player)});
	countForTasks(player, row);
}

// Gives the rewards of a boss's quick-time event, unless the client reports more than is possible.
SCMD12516 slashed(Player &player, const CCMD12516 &told)
{
	enum : uint8_t { NOT_THERE = 2, WRONG_BOSS, WRONG_NUMBER };
	constexpr int DROPS = 135;
	if(player.scene == TOWN)
		return {NOT_THERE};
	if(!table<QTECfg>().getQTEByMonId(told.mon_id))
		return {WRONG_BOSS};
	const int drops = told.coin_num + told.experience_num;
	if(drops > DROPS || (!drops && told.coin + told.experience))
		return {WRONG_NUMBER};
	const SceneRow *scene = table<SceneCfg>().get(player.scene.value());
	if(scene && scene->sceneType != SceneType::stCopy) // in a barrier, these rewards are part of the result
		give(player, {{RewardType::eCoin, told.coin}, {RewardType::eExperience, told.experience}});
	return {};
}

const Kept progress("progress", [](Player &player, Chest &archive) {
	auto &progress = player.its<Progress>();
	archive(progress.stars, progress.boxes, progress.series, progress.sweeps);
});

const Kept entries("eliteEntries", keepToday<EliteEntries, &EliteEntries::used>);

const Feature campaign([](GameServer &server) {
	server.greet(tellChapters);
	server.answer<CCMD12516>(slashed);
	server.answer<CCMD12518>([](Player &player, const CCMD12518 &asked) {
		const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
		if(!row)
			return SCMD12518{.extra_reward_items = asked.extra_reward_items};
		SCMD12518 granted{0, rewardsOf(row->reward, player.role.ga.career), asked.extra_reward_items};
		if(!isOfKind(*row, DungeonType::eSingle)) // normal barriers have reward cards instead
			for(auto &item : findIn(player, *row))
				granted.extra_reward_items.push_back(item); // given when the client reports all drops
		return granted;
	});
	server.answer<CCMD12503>(pass);
	server.answer<CCMD12511>(draw);
	server.answer<CCMD12512>([](Player &player, const CCMD12512 &) {
		SCMD12512 cards;
		for(uint8_t position = 1; position <= CARDS; position++)
			if(const auto card = draw(player, {1, position}); card.ret == 0)
				cards.datas.push_back({position, card.reward_items});
		return cards;
	});
	server.answer<CCMD12502>([](Player &player, const CCMD12502 &asked) {
		auto &progress = player.its<Progress>();
		std::vector<int> barriers;
		for(auto &[order, row] : table<BarrierCfg>().getBarriersInChapter(asked.chapter_id))
			barriers.push_back(row->id);
		const int box = barriers.empty() ? 0 : asked.star / int(barriers.size());
		if(box < 1 || starsIn(progress, barriers) < asked.star ||
		   !progress.boxes.insert({asked.chapter_id, asked.star}).second)
			return SCMD12502{REFUSED, asked.chapter_id, asked.star};
		give(player, boxOf(asked.chapter_id, box));
		return SCMD12502{0, asked.chapter_id, asked.star, boxOf(asked.chapter_id, box)};
	});
	server.answer<CCMD12513>([](Player &player, const CCMD12513 &asked) {
		auto &progress = player.its<Progress>();
		const BarrierSeriesRow *row = table<BarrierSeriesCfg>().get(asked.serie_id);
		if(!row || starsIn(progress, row->barrier_list) < 3 * int(row->barrier_list.size()) ||
		   !progress.series.insert(asked.serie_id).second)
			return SCMD12513{REFUSED, asked.serie_id};
		give(player, rewardsOf(row->reward, player.role.ga.career));
		return SCMD12513{0, asked.serie_id};
	});
	server.answer<CCMD12554>([](Player &player, const CCMD12554 &) { return SCMD12554{sweepTokens(player)}; });
	server.answer<CCMD12504>(startSweep);
	server.go(updateBarrierSweep);
	server.go([](Player &player) {
		const auto &progress = player.its<Progress>();
		if(progress.toldAtLevel != player.role.ga.lv || progress.toldOn != the<Days>().today())
			tellChapters(player);
	});
	server.answer<CCMD12506>([](Player &player, const CCMD12506 &) {
		return SCMD12506{std::exchange(player.its<Progress>().sweep.left, 0) ? uint8_t(0) : uint8_t(REFUSED)};
	});
	server.answer<CCMD12514>([](Player &player, const CCMD12514 &asked) {
		const BarrierRow *row = table<BarrierCfg>().get(asked.barrier_id);
		if(!row || !isElite(*row) || !pay(player, RewardType::eGold, PRICE_OF_ENTRY))
			return SCMD12514{REFUSED, asked.barrier_id, PRICE_OF_ENTRY};
		enterElite(player, row->id, -1);
		return SCMD12514{0, asked.barrier_id, PRICE_OF_ENTRY};
	});
	server.ignore<CCMD12560>();
});
}

int elitesLeft(Player &player)
{
	int all = 0;
	for(auto &[id, row] : table<BarrierCfg>().all())
		if(isElite(row) && isOpen(player.its<Progress>(), player, row))
			all += entriesLeft(player, id);
	return all;
}

bool hasPassed(Player &player, int barrier)
{
	return player.its<Progress>().passed(barrier);
}
