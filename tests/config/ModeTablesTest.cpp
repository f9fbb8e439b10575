/*
 * Checks the tables of the game modes with a few rows per test. A test describes its rows in a
 * short notation, writeTable turns them into an ini file, and loadTable loads a table class and
 * returns it for the lookups. Messages that the tables log are collected in one string, so a test
 * can check both that good data logs nothing and that bad data is named. Tables that depend on
 * others must be loaded after them.
 */
#include "TestFiles.h"
#include "config/tables/AbyssCfg.h"
#include "config/tables/ArenaCfg.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/BarrierSeriesCfg.h"
#include "config/tables/CampCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/DungeonFailCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/GuildCfg.h"
#include "config/tables/MultiCopyCfg.h"
#include "config/tables/PlayingMethodCfg.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "net/messages/pt_45.h"
#include <sstream>

// The tables of the game modes. Each test writes the rows that it needs.
namespace {
class ModeTablesTest : public testing::Test {
protected:
	ModeTablesTest()
	{
		// The runtime is a member and already exists when this body runs, so its log can be used
		// here. The messages are collected from now on, including those logged during loading.
		the<Log>().notifyException = [this](const std::string &line) { errors += line + "\n"; };
	}

	// Each row is written as "11: chapter_id=1 chapter_order=2", where 11 is its id.
	void writeTable(const std::string &name, const std::string &rows)
	{
		// A word that ends with a colon starts a new row, any other word becomes a line of it:
		// "11: chapter_id=1" gives "[11]" and "chapter_id=1". Since spaces separate the words, a
		// value can't contain any.
		std::string content, word;
		std::istringstream words(rows);
		while(words >> word) {
			const bool isId = word.ends_with(':');
			content += isId ? "[" + word.substr(0, word.size() - 1) + "]\n" : word + "\n";
		}
		files.write("ini/" + name + ".ini", content);
	}
	// Write the files first; rows written after this call aren't seen until the table is loaded
	// again.
	template <class Cfg> const Cfg &loadTable()
	{
		the<Cfg>().load();
		return the<Cfg>();
	}
	// Keeps the order of the rows, so comparing the ids also checks how a table sorts.
	template <class Row> static std::vector<int> ids(const std::vector<const Row *> &rows)
	{
		std::vector<int> list;
		for(const Row *row : rows)
			list.push_back(row->id);
		return list;
	}

	Runtime run;
	TestFiles files;
	std::string errors; // logged so far
};

// A suite for each game mode, so that a filter with its name finds the tests.
using AbyssTablesTest = ModeTablesTest;
using ArenaTablesTest = ModeTablesTest;
using CampTablesTest = ModeTablesTest;
using DungeonTablesTest = ModeTablesTest;
using GuildTablesTest = ModeTablesTest;
using MultiCopyTablesTest = ModeTablesTest;
using PlayingMethodTablesTest = ModeTablesTest;
using TrialTablesTest = ModeTablesTest;
}

// ---------------------------------------------------------------- the campaign

TEST_F(DungeonTablesTest, BarriersOfAChapterAreFoundByTheirOrder)
{
	// The second barrier is written first, and one of another chapter is added, so neither the
	// order in the file nor the number of rows gives the right answer by chance.
	constexpr int CHAPTER = 1, FIRST = 11, SECOND = 12;
	writeTable("base_barrier", R"(
		12: chapter_id=1 chapter_order=2
		11: chapter_id=1 chapter_order=1
		21: chapter_id=2 chapter_order=1)");
	const auto barriers = loadTable<BarrierCfg>().getBarriersInChapter(CHAPTER);
	ASSERT_EQ(barriers.size(), 2u);
	// The keys are the values of chapter_order, which start at 1.
	EXPECT_EQ(barriers.at(1)->id, FIRST);
	EXPECT_EQ(barriers.at(2)->id, SECOND);
}

TEST_F(DungeonTablesTest, CardDrawCostsTwentyGoldUnlessTheBarrierHasAPrice)
{
	// Row 2 is empty on purpose: it exists, but all its values are defaults.
	constexpr int WITH_PRICE = 1, WITHOUT_PRICE = 2;
	writeTable("base_barrier", R"(
		1: gold_draw_need=[2,5000]
		2:)");
	const auto &barriers = loadTable<BarrierCfg>();
	// The two numbers are the currency and the amount, so [2,5000] is 5000 coins. The default
	// differs in both.
	EXPECT_EQ(barriers.get(WITH_PRICE)->gold_draw_need.currency, RewardType::eCoin);
	EXPECT_EQ(barriers.get(WITH_PRICE)->gold_draw_need.amount, 5000);
	EXPECT_EQ(barriers.get(WITHOUT_PRICE)->gold_draw_need.currency, RewardType::eGold);
	EXPECT_EQ(barriers.get(WITHOUT_PRICE)->gold_draw_need.amount, 20);
}

TEST_F(DungeonTablesTest, EachCardHasItsOwnRewards)
{
	constexpr int BARRIER = 11;
	writeTable("base_barrier", "11: gold_draw_reward_4={2,50,0,70}");
	// The keys count the cards from 1 and the array from 0, so gold_draw_reward_4 is at index 3.
	// Cards without a key have no rewards.
	const DrawPools &pools = loadTable<BarrierCfg>().get(BARRIER)->gold_draw_reward;
	ASSERT_EQ(pools[3].size(), 1u);
	EXPECT_EQ(pools[3][0].num, 50);
	EXPECT_TRUE(pools[0].empty());
}

TEST_F(DungeonTablesTest, SeriesIsFoundByItsBarriers)
{
	constexpr int SERIES = 5;
	writeTable("base_barrier_series", "5: barrier_list=[11,12]");
	const auto &series = loadTable<BarrierSeriesCfg>();
	// Looks for the second barrier of the list, so checking the first one wouldn't be enough.
	EXPECT_EQ(series.getSerieByBarrierId(12), SERIES);
	EXPECT_EQ(errors, "");
}

TEST_F(DungeonTablesTest, BarrierWithoutASeriesIsLogged)
{
	writeTable("base_barrier_series", "5: barrier_list=[11,12]");
	const auto &series = loadTable<BarrierSeriesCfg>();
	// Nothing may be logged while loading, so that the message below must come from the lookup.
	ASSERT_EQ(errors, "");
	// An unknown barrier gives 0 instead of a series id, and the message names the barrier.
	EXPECT_EQ(series.getSerieByBarrierId(21), 0);
	EXPECT_NE(errors.find("barrier 21"), errors.npos) << errors;
}

TEST_F(DungeonTablesTest, MapsOfABarrierAreSortedByTheirOrder)
{
	constexpr int BARRIER = 11, BARRIER_WITHOUT_MAPS = 12, FIRST_MAP = 2, LAST_MAP = 1;
	// The ids run against the order: map 1 is the second of its barrier and map 2 the first. Map 3
	// belongs to a barrier that isn't asked for.
	writeTable("base_dungeon", R"(
		1: barrier_id=11 barrier_order=2
		2: barrier_id=11 barrier_order=1
		3: barrier_id=13 barrier_order=1)");
	const auto &maps = loadTable<DungeonCfg>();
	EXPECT_EQ(ids(maps.getAllDungeonsInBarrier(BARRIER)), (std::vector{FIRST_MAP, LAST_MAP}));
	EXPECT_EQ(maps.getBaseDungeon(BARRIER, 1)->id, FIRST_MAP);
	// The last map is the one with the highest order, not the one with the highest id.
	EXPECT_EQ(maps.getLastDungeonsInBarrier(BARRIER)->id, LAST_MAP);
	EXPECT_FALSE(maps.getLastDungeonsInBarrier(BARRIER_WITHOUT_MAPS));
}

TEST_F(DungeonTablesTest, AdviceAfterADefeatDependsOnTheLevel)
{
	// Both limits belong to the range, so levels 2 and 9 get advice while 1 and 10 don't.
	writeTable("base_dungeon_fail_recommend", "1: min_lv=2 max_lv=9 function_ids=2002;2004");
	const auto &advice = loadTable<DungeonFailCfg>();
	EXPECT_FALSE(advice.getDungeonFailRecommend(1));
	ASSERT_TRUE(advice.getDungeonFailRecommend(2));
	ASSERT_TRUE(advice.getDungeonFailRecommend(9));
	EXPECT_FALSE(advice.getDungeonFailRecommend(10));
	// The ids in the list are separated by semicolons, and 2002 and 2004 are the functions for
	// skills and strengthening.
	EXPECT_EQ(advice.getDungeonFailRecommend(9)->function_ids,
			  (std::vector<int>{FunctionIDS::Skill, FunctionIDS::Strengthen}));
}

// ---------------------------------------------------------------- where the player can get equipment

// The goods are a cloth, a hat and a fragment of the hat. In rewards, 81300101 stands for the cloth of the player's
// career, and 80300101 for its fragment.
class DungeonRewardTablesTest : public ModeTablesTest {
protected:
	// The fourth digit is the career: 80320101 is the fragment for career 2, and rewards write it
	// as 80300101 with a 0 there.
	static constexpr int CLOTH_FRAGMENT_OF_A_CAREER = 80320101, HAT_FRAGMENT = 80200101;

	// The base class is constructed first, so the files and the runtime are ready. The goods are
	// loaded here, before the tables whose rewards refer to them.
	DungeonRewardTablesTest()
	{
		writeTable("base_goods", R"(
			81310101: type=81 subtype=31
			81200101: type=81 subtype=20
			80200101: type=80 subtype=20)");
		loadTable<GoodsCfg>();
	}
};

TEST_F(DungeonRewardTablesTest, EliteBarriersAreFoundByTheirEquipment)
{
	// Barrier 10 is in a normal chapter, and 24 isn't in use, because the third barrier of its chapter is missing. The
	// hat of barrier 22 is only for one career, so it doesn't count.
	constexpr int WITH_CLOTH = 21, WITH_HAT_FRAGMENT = 22;
	writeTable("base_chapter", R"(
		1: type=1
		2: type=2)");
	// In barrier 22 the fourth number of the hat's reward limits it to a career, while its
	// fragment has no such number.
	writeTable("base_barrier", R"(
		10: chapter_id=1 chapter_order=1 possible_reward={3,1,81300101}
		21: chapter_id=2 chapter_order=1 possible_reward={3,1,81300101}{3,1,80300101}
		22: chapter_id=2 chapter_order=2 possible_reward={3,1,81200101,2}{3,1,80200101}
		24: chapter_id=2 chapter_order=4 possible_reward={3,1,81300101})");
	// The chapters look for equipment in the rewards of the barriers, so the barriers are loaded
	// first.
	loadTable<BarrierCfg>();
	const auto &chapters = loadTable<ChapterCfg>();
	const auto findBarriers = [&](int goodsType, int id) { return ids(chapters.getEliteBarriers(goodsType, id)); };
	// Equipment is searched by its subtype, but fragments by the id of the goods.
	EXPECT_EQ(findBarriers(GoodType::eEquip, EquipSubtype::eCloth), std::vector{WITH_CLOTH});
	EXPECT_EQ(findBarriers(GoodType::eEquip, EquipSubtype::eHat), std::vector<int>());
	// The reward contains 80300101, and the fragment of one career must still find it.
	EXPECT_EQ(findBarriers(GoodType::eEquipFragment, CLOTH_FRAGMENT_OF_A_CAREER), std::vector{WITH_CLOTH});
	EXPECT_EQ(findBarriers(GoodType::eEquipFragment, HAT_FRAGMENT), std::vector{WITH_HAT_FRAGMENT});
}

TEST_F(DungeonRewardTablesTest, TeamDungeonsAreFoundByTheirEquipment)
{
	constexpr int WITH_CLOTH = 1, WITH_CLOTH_ON_FIRST_VICTORY = 3;
	// Dungeon 3 has the cloth only among the rewards of the first victory, dungeon 2 has a hat,
	// and dungeon 4 has no rewards at all. Both kinds of rewards are searched.
	writeTable("base_team_barrier", R"(
		1: reward={3,1,81300101}
		2: first_reward={3,1,81200101}
		3: reward={2,9} first_reward={3,1,81300101}
		4:)");
	EXPECT_EQ(ids(loadTable<MultiCopyCfg>().getMultiCopyBarriersByEquipSubtype(EquipSubtype::eCloth)),
			  (std::vector{WITH_CLOTH, WITH_CLOTH_ON_FIRST_VICTORY}));
}

// ---------------------------------------------------------------- other modes

TEST_F(MultiCopyTablesTest, TeamDungeonsOfTheSameLevelFormAGroup)
{
	// Dungeon 4 has the level of the first two but comes after one of another level, so grouping
	// neighbours alone would give three groups.
	writeTable("base_team_barrier", R"(
		1: lv=30
		2: lv=30
		3: lv=40
		4: lv=30)");
	const auto &groups = loadTable<MultiCopyCfg>().getAllGroup();
	ASSERT_EQ(groups.size(), 2u);
	EXPECT_EQ(ids(groups[0]), (std::vector{1, 2, 4}));
	EXPECT_EQ(ids(groups[1]), std::vector{3});
}

TEST_F(MultiCopyTablesTest, MissingNameIsReadAsZero)
{
	constexpr int WITHOUT_NAME = 1, WITH_NAME = 2;
	writeTable("base_team_barrier", R"(
		1:
		2: name=a)");
	const auto &dungeons = loadTable<MultiCopyCfg>();
	// The text "0" stands for a missing name, so code that shows names can't test for an empty
	// one.
	EXPECT_EQ(dungeons.get_barrier(WITHOUT_NAME)->name, "0");
	EXPECT_EQ(dungeons.get_barrier(WITH_NAME)->name, "a");
}

TEST_F(ArenaTablesTest, RewardIsFoundByRank)
{
	constexpr int FOR_TOP_THREE = 500, FOR_TOP_TEN = 30;
	// The ranges include both ends: ranks 1 to 3 get 500 and 4 to 10 get 30.
	writeTable("base_arena_reward", R"(
		1: start_rank=1 end_rank=3 rewards={2,500,0}
		2: start_rank=4 end_rank=10 rewards={14,30,0})");
	const auto &arena = loadTable<ArenaCfg>();
	// Ranks outside of all ranges give null, below the first as well as above the last.
	EXPECT_FALSE(arena.getRewardByRank(0));
	// Checks both ends of each range. The first element is a spelled out pair so that the type of
	// the list can be deduced.
	for(auto [rank, amount] : {std::pair(1, FOR_TOP_THREE), {3, FOR_TOP_THREE}, {4, FOR_TOP_TEN}, {10, FOR_TOP_TEN}}) {
		ASSERT_TRUE(arena.getRewardByRank(rank)) << rank;
		EXPECT_EQ(arena.getRewardByRank(rank)->at(0).num, amount) << rank;
	}
	EXPECT_FALSE(arena.getRewardByRank(11));
}

TEST_F(TrialTablesTest, DungeonsOfATrialAreFoundByDifficulty)
{
	constexpr int TRIAL = 1, EASY = 101, HARD = 102;
	writeTable("base_trial_barrier", "1:");
	// The type of a dungeon is the id of its trial, which is why the trial needs a row even if it
	// is empty. The harder dungeon is written first, but the key is the difficulty.
	writeTable("base_trial_dungeon", R"(
		102: type=1 difficulty=2
		101: type=1 difficulty=1)");
	const auto &dungeons = loadTable<TrialBarrierCfg>().get_barrier(TRIAL)->dungeons;
	ASSERT_EQ(dungeons.size(), 2u);
	EXPECT_EQ(dungeons.at(1)->id, EASY);
	EXPECT_EQ(dungeons.at(2)->id, HARD);
	EXPECT_EQ(errors, "");
}

TEST_F(TrialTablesTest, DungeonOfAnUnknownTrialIsLogged)
{
	constexpr int TRIAL = 1;
	writeTable("base_trial_barrier", "1:");
	writeTable("base_trial_dungeon", R"(
		101: type=1 difficulty=1
		901: type=9 difficulty=2)");
	const auto &trials = loadTable<TrialBarrierCfg>();
	// Trial 9 has no row, so its dungeon is reported by id and left out.
	EXPECT_NE(errors.find("901"), errors.npos) << errors;
	// The faulty row doesn't affect the dungeon that was read before it.
	EXPECT_EQ(trials.get_barrier(TRIAL)->dungeons.size(), 1u);
}

TEST_F(TrialTablesTest, VipBonusIsAShareOfARewardOrAdditionalRewards)
{
	constexpr int WITH_SHARE = 1, WITHOUT_BONUS = 2, WITH_ADDITIONAL_REWARDS = 3;
	// The type decides how params is read: type 1 has a currency and a share of it, type 2 a list
	// of rewards.
	writeTable("base_trial_barrier_vip_welfare", R"(
		1: trial_barrier_id=1 type=1 params=[2,0.5]
		2: trial_barrier_id=3 type=2 params={3,5,88050001})");
	const auto &trials = loadTable<TrialBarrierCfg>();
	const TrialVipWelfareRow *share = trials.getBarrierVipWelfare(WITH_SHARE);
	ASSERT_TRUE(share);
	EXPECT_EQ(share->params.rewardType, RewardType::eCoin);
	EXPECT_EQ(share->params.percentage, 0.5);

	// The key is trial_barrier_id, so trial 3 finds the row with id 2.
	const TrialVipWelfareRow *additional = trials.getBarrierVipWelfare(WITH_ADDITIONAL_REWARDS);
	ASSERT_TRUE(additional);
	ASSERT_EQ(additional->params.rewards.size(), 1u);
	EXPECT_EQ(additional->params.rewards[0].num, 5);

	// A row with the id 2 exists, but it belongs to trial 3, so trial 2 has no bonus.
	EXPECT_FALSE(trials.getBarrierVipWelfare(WITHOUT_BONUS));
}

TEST_F(PlayingMethodTablesTest, ModesAreListedByTypeAndFunction)
{
	// Type 1 goes to the play items and type 2 to the battle items. Both are keyed by act_id, the
	// function that opens the mode.
	writeTable("base_playingmethod", R"(
		1: type=1 act_id=2005
		2: type=2 act_id=2014)");
	const auto &modes = loadTable<PlayingMethodCfg>();
	ASSERT_EQ(modes.getPlayItems().size(), 1u);
	EXPECT_TRUE(modes.getPlayItems().contains(FunctionIDS::Arena));
	ASSERT_EQ(modes.getBattleItems().size(), 1u);
	EXPECT_TRUE(modes.getBattleItems().contains(FunctionIDS::EliteDungeon));
}

TEST_F(PlayingMethodTablesTest, ModeWithoutATimeTableIsAlwaysOpen)
{
	constexpr int HOUR = 3600;
	// A time table of 0 means no times at all, not midnight. The other times are seconds of the
	// day, so 36000 is 10 * 3600 or ten o'clock.
	writeTable("base_playingmethod", R"(
		1: type=1 act_id=2005 time_table=0
		2: type=1 act_id=2014 time_table=36000,72000)");
	const auto modes = loadTable<PlayingMethodCfg>().getPlayItems();
	EXPECT_TRUE(modes.at(FunctionIDS::Arena)->time_table.empty());
	EXPECT_EQ(modes.at(FunctionIDS::EliteDungeon)->time_table, (std::vector{10 * HOUR, 20 * HOUR}));
}

TEST_F(CampTablesTest, FieldOpensAtTheFirstLevelThatHasIt)
{
	// Levels 3 and 4 both have two fields, so field 2 opens at 3, the first of them. Level 6 is
	// missing, and field 4 appears only after that gap.
	writeTable("base_camp", R"(
		1: facility_field_num=1
		2: facility_field_num=1
		3: facility_field_num=2
		4: facility_field_num=2
		5: facility_field_num=3
		7: facility_field_num=4)");
	const auto &camp = loadTable<CampCfg>();
	EXPECT_EQ(camp.get_field_open_lv(2), 3);
	EXPECT_EQ(camp.get_field_open_lv(3), 5);
	// A field that can't be reached gives 0 and not the level of the row.
	EXPECT_EQ(camp.get_field_open_lv(4), 0) << "level 7 can't be reached without level 6";
}

TEST_F(CampTablesTest, VisitorIsFoundByTypeAndQuality)
{
	constexpr int QUALITY = 2;
	// Type 3 is the recruit. The row id is 1, so a lookup by id would fail here.
	writeTable("base_camp_visitor", "1: type=3 color=2 name=a");
	const auto &camp = loadTable<CampCfg>();
	ASSERT_TRUE(camp.get_base_visitor_by_type_and_color(VisitorType::VISITOR_TYPE_RECRUIT, QUALITY));
	EXPECT_EQ(camp.get_base_visitor_by_type_and_color(VisitorType::VISITOR_TYPE_RECRUIT, QUALITY)->name, "a");
	// The type alone isn't enough: the same visitor with quality 1 has no row.
	EXPECT_FALSE(camp.get_base_visitor_by_type_and_color(VisitorType::VISITOR_TYPE_RECRUIT, QUALITY - 1));
}

TEST_F(CampTablesTest, VisitorTypeHasSeveralFigures)
{
	// The figures are found by visitor_type, and their ids are separated by semicolons.
	writeTable("base_camp_visitor_res", "1: visitor_type=3 res_ids=301;302;303");
	const auto *figures = loadTable<CampCfg>().getVisitorFigures(VisitorType::VISITOR_TYPE_RECRUIT);
	ASSERT_TRUE(figures);
	EXPECT_EQ(figures->res_ids, (std::vector{301, 302, 303}));
}

TEST_F(GuildTablesTest, SkillIsFoundByLevel)
{
	constexpr int SKILL = UnionTechAddType::eExp, UNKNOWN_SKILL = UnionTechAddType::eCoin;
	// Level 2 is written before level 1, so the lowest level isn't simply the first row.
	writeTable("base_guild_skill", R"(
		1: skill_id=2 skill_lv=2 buff_param=[2,4]
		2: skill_id=2 skill_lv=1 buff_param=[2,3]
		3: skill_id=3 skill_lv=1)");
	const auto &guild = loadTable<GuildCfg>();
	ASSERT_TRUE(guild.getSkill(SKILL, 2));
	// The second number of the pair is the value, so [2,4] gives 4.
	EXPECT_EQ(guild.getSkill(SKILL, 2)->buff_param, 4);
	// A level above the highest one gives null, while level 0 falls back to the lowest row.
	EXPECT_FALSE(guild.getSkill(SKILL, 3));
	ASSERT_TRUE(guild.getSkill(SKILL, 0));
	EXPECT_EQ(guild.getSkill(SKILL, 0)->skill_lv, 1) << "a skill that isn't learned has the row of its lowest level";
	// The fallback for level 0 needs at least one row of the skill.
	EXPECT_FALSE(guild.getSkill(UNKNOWN_SKILL, 0));
}

TEST_F(AbyssTablesTest, BarrierTakesPlaceInItsFirstScene)
{
	constexpr int WITH_SCENES = 1, WITHOUT_SCENES = 2, UNKNOWN = 3, FIRST_SCENE = 5007001;
	// A scene is a pair whose first number is its id. The second barrier has a row but no scenes.
	writeTable("base_abyss_barrier", R"(
		1: scenes={5007001,60}{5007002,40}
		2:)");
	const auto &abyss = loadTable<AbyssCfg>();
	EXPECT_EQ(abyss.getSceneByBarrier(WITH_SCENES), FIRST_SCENE);
	// A barrier without scenes and one without a row both give 0, so callers can't tell them
	// apart.
	EXPECT_EQ(abyss.getSceneByBarrier(WITHOUT_SCENES), 0);
	EXPECT_EQ(abyss.getSceneByBarrier(UNKNOWN), 0);
}

TEST_F(AbyssTablesTest, BarrierNeedsSeveralTickets)
{
	constexpr int BARRIER = 1, TICKET = 91300001;
	writeTable("base_abyss_barrier", "1: ticket={91300001,2}");
	// The pair is the id of the goods and how many of them are needed.
	const AbyssTicket &ticket = loadTable<AbyssCfg>().getBarrierByID(BARRIER)->ticket;
	EXPECT_EQ(ticket.ticketId, TICKET);
	EXPECT_EQ(ticket.requiredNum, 2);
}
