/*
 * Checks the shipped campaign tables against each other: chapters with barriers and maps, main
 * tasks with the experience and items they yield, goods with their listed sources, and features
 * with their opening levels. The tests walk the rows of one table from loadTable() and look up
 * what these refer to in another. Nearly all checks are expectations that print an id or a name,
 * so one run reports many bad rows.
 */
#include "config/ShippedTables.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/DailyTaskCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/PlayingMethodCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/TargetCfg.h"
#include "config/tables/TaskCfg.h"
#include "config/tables/TipsCfg.h"
#include "core/Enums.h"

class CampaignData : public ShippedTables {};

TEST_F(CampaignData, EveryLevelHasAChapterAndMaps)
{
	const auto &barriers = loadTable<BarrierCfg>();
	const auto &dungeons = loadTable<DungeonCfg>();
	const auto &series = loadTable<BarrierSeriesCfg>();
	size_t barriersInChapters = 0;

	for(auto &[id, chapter] : loadTable<ChapterCfg>().all()) {
		EXPECT_NE(chapter.type, 0) << id;
		const auto chapterBarriers = barriers.getBarriersInChapter(id);
		// The orders must have no gap: with 1, 2 and 4 the count stops at 2, while the size is 3.
		EXPECT_EQ(countKeysUntilGap(chapterBarriers), static_cast<int>(chapterBarriers.size())) << id;
		barriersInChapters += chapterBarriers.size();

		for(auto &[order, barrier] : chapterBarriers) {
			EXPECT_TRUE(dungeons.getBaseDungeon(barrier->id, 1)) << barrier->id;
			if(chapter.type == DungeonType::eSingle) {
				// A barrier without a series gives null here, so the pointer is tested before its
				// chapter.
				const BarrierSeriesRow *barrierSeries = series.get(series.getSerieByBarrierId(barrier->id));
				EXPECT_TRUE(barrierSeries && barrierSeries->chapter_id == id) << barrier->id;
			}
		}
	}
	// A barrier whose chapter doesn't exist is missing from the sum, which is then smaller than
	// the table.
	EXPECT_EQ(barriersInChapters, barriers.all().size());

	for(const TeamBarrierRow *barrier : loadTable<MultiCopyCfg>().getAllBarrier())
		EXPECT_TRUE(dungeons.getBaseDungeon(barrier->id, 1)) << barrier->id;
}

// Winning each barrier once and completing each main task must give enough experience for the next one. It must also
// give enough spirits for the first sacred weapon and the first general by the time they are unlocked.
TEST_F(CampaignData, TheMainTasksLeadANewPlayerThroughTheChapters)
{
	const auto &barriers = loadTable<BarrierCfg>();
	const auto &levels = loadTable<ExpCfg>();
	const auto &functions = loadTable<OpenFunctionCfg>();
	const GoodsNum bell = loadTable<SacredWeaponCfg>().get_base_star(30901, 0)->required_goods[0];
	const GeneralRow &general = *loadTable<GeneralCfg>().get(1);
	std::map<int, int> bag;
	double exp = 0;
	int level = 1, lastBarrier = 0;
	// `exp` is the progress within the current level, and one gain can pass several levels. If
	// levels 1 and 2 need 100 and 200, a gain of 350 leads from level 1 to level 3 with 50 left.
	// The loop also ends at a level without a row.
	const auto gainExp = [&](double amount) {
		exp += amount;
		while(levels.get(level) && exp >= levels.get(level)->exp) {
			exp -= levels.get(level)->exp;
			level++;
		}
	};

	for(auto &[id, task] : loadTable<TaskCfg>().all()) {
		if(task.type != TaskType::eMainTask)
			continue;
		// Checked before this task's own gains, so the earlier tasks alone must have raised the
		// player far enough.
		EXPECT_GE(level, task.minLv) << id;
		if(task.content.kind == "finish_barrier") {
			const BarrierRow *barrier = barriers.get(task.content.a);
			ASSERT_TRUE(barrier) << id;
			// The barriers must form one chain in the order of the tasks. It starts from 0, so the
			// first one must have no predecessor.
			EXPECT_EQ(barrier->prev_barrier, lastBarrier) << id;
			EXPECT_GE(level, barrier->enable_lv) << id;
			lastBarrier = barrier->id;
			// Items are counted only from the first-pass reward, and experience only from the
			// normal reward.
			for(const RewardEntry &item : barrier->first_pass_reward)
				bag[item.goods_id] += item.num;
			for(const RewardEntry &item : barrier->reward)
				if(item.type == RewardType::eExp)
					gainExp(item.num);
		}

		gainExp(task.exp);
		// Nothing is ever taken out of the bag, so its contents can only grow. A shortage shows at
		// the first task that reaches the opening level.
		if(level >= functions.get(FunctionIDS::SacredWeapon)->open_lv) {
			EXPECT_GE(bag[bell.goods_id], bell.num) << id;
		}
		if(level >= functions.get(FunctionIDS::General)->open_lv) {
			EXPECT_GE(bag[general.spirit_id], general.active_spirit_need) << id;
		}
	}
	// The chain must end at this barrier. If the campaign gets a new last main task, this id has
	// to change with it.
	EXPECT_EQ(lastBarrier, 41000309);
}

TEST_F(CampaignData, EveryItemDropsInTheLevelsListedAsItsSource)
{
	const auto &barriers = loadTable<BarrierCfg>();
	for(auto &[id, goods] : loadTable<GoodsCfg>().all()) {
		// The career is the fifth digit from the right: 85230300 / 10000 is 8523, and its last
		// digit is 3.
		const int career = id / 10000 % 10;
		const auto containGoods = [&](const std::vector<RewardEntry> &rewards) {
			return std::ranges::any_of(
				rewards, [&](const RewardEntry &item) { return goodsIdForCareer(item.goods_id, career) == id; });
		};
		for(const std::string &barrierId : goods.from_barriers) {
			const BarrierRow *barrier = barriers.get(std::atoi(barrierId.c_str()));
			// Sources that are no barriers of this table are skipped, and so is text that isn't a
			// number, which atoi() reads as 0.
			if(!barrier)
				continue;
			// The first two rewards are plain lists, but the draws are lists of lists, so there
			// containGoods is applied to each inner list.
			const bool dropsGoods = containGoods(barrier->possible_reward) || containGoods(barrier->boss_reward) ||
									std::ranges::any_of(barrier->free_draw_reward, containGoods) ||
									std::ranges::any_of(barrier->gold_draw_reward, containGoods);
			EXPECT_TRUE(dropsGoods) << "barrier " << barrierId << " doesn't drop " << goods.goods_name << " " << id;
		}
	}
}

// A tip like "灯芯：荒村夜雾" names a barrier as the source of an item, so players go there to get it.
TEST_F(CampaignData, TipsNameOnlyLevelsThatDropTheItem)
{
	const auto &barriers = loadTable<BarrierCfg>();
	int tipCount = 0;
	for(auto &[line, tip] : loadTable<TipsCfg>().all())
		for(auto &[id, goods] : loadTable<GoodsCfg>().all()) {
			// The colon belongs to the comparison, so a name that is only the beginning of a
			// longer name doesn't match.
			if(!tip.source.starts_with(goods.goods_name + "："))
				continue;
			for(auto &[barrierId, barrier] : barriers.all())
				if(tip.source.find(barrier.name) != std::string::npos) {
					EXPECT_TRUE(std::ranges::count(goods.from_barriers, std::to_string(barrierId))) << tip.source;
					tipCount++;
				}
		}
	// Without this, the test would pass without checking anything if the wording of the tips
	// changed.
	EXPECT_GT(tipCount, 0);
}

TEST_F(CampaignData, FeaturesGoalsAndGameModesHaveValidData)
{
	const auto &functions = loadTable<OpenFunctionCfg>();
	for(int id = FunctionIDS::Pack; id <= FunctionIDS::DrawGolden2; id++) {
		const bool unassigned = id == 2008 || id == 2016 || id == 2061;
		// Works both ways: the three unassigned ids must have no row, and every other id in the
		// range must have one.
		EXPECT_EQ(functions.get(id) == nullptr, unassigned) << id;
	}
	for(auto &[id, target] : loadTable<TargetCfg>().all())
		EXPECT_NE(target.typeNumber(), 0) << id;
	for(auto &[id, mode] : loadTable<PlayingMethodCfg>().all())
		EXPECT_EQ(mode.need_level, functions.get(mode.act_id)->open_lv) << id;
}

// Each of these functions starts a guide when it opens. While one guide runs, only one other can wait.
TEST_F(CampaignData, NoPlayerLevelUnlocksMoreThanTwoTutorials)
{
	using namespace FunctionIDS;
	const auto &functions = loadTable<OpenFunctionCfg>();
	const int functionsWithGuides[] = {
		Pack,		  Skill,	  Strengthen,	Reward,	 Draw,		   DrawGolden,	  StrengthenUpgradeQuality,
		EatingGame,	  Mount,	  SacredWeapon, General, EliteDungeon, ExpDungeon,	  TrialBarrier,
		GuardBarrier, AttForm,	  Arena,		Wing,	 Camp,		   DailyTask,	  TrialBarrier_QILIN,
		WorldBoss,	  Expedition, Team3v3,		Union,	 TeamDungeon,  ShiningWeapon, TrialBarrier_WUSHEN,
		Pvp};
	std::map<int, int> functionsByLevel; // how many of them open at each level
	for(int id : functionsWithGuides) {
		const int level = functions.get(id)->open_lv;
		// Counted before the check, so the message names the third function that opens at a level.
		functionsByLevel[level]++;
		EXPECT_LE(functionsByLevel[level], 2) << functions.get(id)->name;
	}
}

// The title and the star boxes above a page belong to a single chapter.
TEST_F(CampaignData, EliteChaptersFillWholePages)
{
	constexpr size_t BARRIERS_PER_PAGE = 4;
	const auto &barriers = loadTable<BarrierCfg>();
	for(auto &[id, chapter] : loadTable<ChapterCfg>().all()) {
		if(chapter.type != DungeonType::eElite)
			continue;
		// Eight barriers fill two pages, while ten would leave two places to the next chapter.
		EXPECT_EQ(barriers.getBarriersInChapter(id).size() % BARRIERS_PER_PAGE, 0) << chapter.name;
	}
}

TEST_F(CampaignData, BoardGameCellsReferToExistingCitiesAndBoxes)
{
	constexpr int BOX = 2, CITY = 3, MIRROR = 7, FIRST_BOX = 85200300;
	const auto &board = loadTable<DailyTaskCfg>();
	const auto &goods = loadTable<GoodsCfg>();
	for(auto &[position, cell] : board.getRichCellCfg()) {
		// The meaning of other_data depends on the type: it is the id of a city, or an offset for
		// a box, where 3 stands for goods 85200303.
		EXPECT_TRUE(cell.type >= 0 && cell.type <= MIRROR) << position;
		EXPECT_TRUE(cell.type != CITY || board.getRichCityCfgById(cell.other_data)) << position;
		EXPECT_TRUE(cell.type != BOX || goods.get(FIRST_BOX + cell.other_data)) << position;
	}
}
