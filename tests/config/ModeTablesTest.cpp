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

class ModeTables : public testing::Test {
protected:
	template <class Cfg> Cfg &loadTable()
	{
		the<Cfg>().load();
		return the<Cfg>();
	}
	template <class Row> static std::vector<int> ids(const std::vector<const Row *> &rows)
	{
		std::vector<int> list;
		for(const Row *row : rows)
			list.push_back(row->id);
		return list;
	}

	Runtime run;
	TestFiles files;
};

TEST_F(ModeTables, FindsRewardsByRankAndAdviceByLevel)
{
	files.write("ini/base_arena_reward.ini", "[1]\nstart_rank=1\nend_rank=3\nrewards={2,500,0}\n"
											 "[2]\nstart_rank=4\nend_rank=10\nrewards={14,30,0}\n");
	auto &arena = loadTable<ArenaCfg>();
	ASSERT_TRUE(arena.getRewardByRank(3));
	EXPECT_EQ(arena.getRewardByRank(3)->at(0).num, 500);
	EXPECT_EQ(arena.getRewardByRank(4)->at(0).num, 30);
	EXPECT_FALSE(arena.getRewardByRank(0));
	EXPECT_FALSE(arena.getRewardByRank(11));

	files.write("ini/base_dungeon_fail_recommend.ini", "[1]\nmin_lv=1\nmax_lv=9\nfunction_ids=2002;2004\n");
	auto &advice = loadTable<DungeonFailCfg>();
	ASSERT_TRUE(advice.getDungeonFailRecommend(9));
	EXPECT_EQ(advice.getDungeonFailRecommend(9)->function_ids, (std::vector{2002, 2004}));
	EXPECT_FALSE(advice.getDungeonFailRecommend(10));
}

TEST_F(ModeTables, FindsTheChapterAndMapsOfACampaignLevel)
{
	files.write("ini/base_barrier.ini", "[12]\nchapter_id=1\nchapter_order=2\ngold_draw_need=[2,5000]\n"
										"[11]\nchapter_id=1\nchapter_order=1\ngold_draw_reward_4={2,50,0,70}\n"
										"[21]\nchapter_id=2\nchapter_order=1\n");
	files.write("ini/base_barrier_series.ini", "[5]\nchapter_id=1\nbarrier_list=[11,12]\n");
	files.write("ini/base_dungeon.ini", "[1]\nbarrier_id=11\nbarrier_order=2\nscene_res_id=72\n"
										"[2]\nbarrier_id=11\nbarrier_order=1\nscene_res_id=71\n");
	const auto &barriers = loadTable<BarrierCfg>();
	const auto chapter = barriers.getBarriersInChapter(1);
	ASSERT_EQ(countKeysUntilGap(chapter), 2);
	EXPECT_EQ(chapter.at(2)->gold_draw_need.amount, 5000);
	EXPECT_EQ(chapter.at(1)->gold_draw_need.currency, RewardType::eGold);
	EXPECT_EQ(chapter.at(1)->gold_draw_need.amount, 20);
	EXPECT_EQ(chapter.at(1)->gold_draw_reward[3].at(0).num, 50);

	std::string errors;
	the<Log>().notifyException = [&](const std::string &line) { errors += line; };
	const auto &series = loadTable<BarrierSeriesCfg>();
	EXPECT_EQ(series.getSerieByBarrierId(12), 5);
	EXPECT_EQ(errors, "");
	EXPECT_EQ(series.getSerieByBarrierId(21), 0);
	EXPECT_NE(errors.find("barrier 21"), errors.npos);

	const auto &dungeons = loadTable<DungeonCfg>();
	EXPECT_EQ(dungeons.getBaseDungeon(11, 1)->scene_res_id, 71);
	EXPECT_EQ(dungeons.getLastDungeonsInBarrier(11)->scene_res_id, 72);
	EXPECT_EQ(ids(dungeons.getAllDungeonsInBarrier(11)), (std::vector{2, 1}));
	EXPECT_FALSE(dungeons.getLastDungeonsInBarrier(12));
}

TEST_F(ModeTables, FindsCampaignLevelsThatDropGivenEquipment)
{
	files.write("ini/base_goods.ini", "[81310101]\ntype=81\nsubtype=31\n[81200101]\ntype=81\nsubtype=20\n"
									  "[80200101]\ntype=80\nsubtype=20\n");
	files.write("ini/base_chapter.ini", "[1]\ntype=1\n[2]\ntype=2\n");
	files.write("ini/base_barrier.ini",
				"[10]\nchapter_id=1\nchapter_order=1\npossible_reward={3,1,81300101}\n"
				"[21]\nchapter_id=2\nchapter_order=1\npossible_reward={3,1,81300101}{3,1,80300101}\n"
				"[22]\nchapter_id=2\nchapter_order=2\npossible_reward={3,1,81200101,2}{3,1,80200101}\n"
				"[24]\nchapter_id=2\nchapter_order=4\npossible_reward={3,1,81300101}\n");
	files.write("ini/base_team_barrier.ini",
				"[1]\nlv=30\nreward={3,1,81300101}\n[2]\nlv=30\nfirst_reward={3,1,81200101}\n"
				"[3]\nlv=40\n[4]\nlv=30\nreward={2,9}\nfirst_reward={3,1,81300101}\n");
	loadTable<GoodsCfg>();
	loadTable<BarrierCfg>();
	const auto &chapters = loadTable<ChapterCfg>();
	// Only elite barriers before the first gap in a chapter count, and no rewards for a single career.
	EXPECT_EQ(ids(chapters.getEliteBarriers(GoodType::eEquip, 3)), std::vector{21});
	EXPECT_TRUE(chapters.getEliteBarriers(GoodType::eEquip, 2).empty());
	// A reward of career 0, like 80300101, counts for every career.
	EXPECT_EQ(ids(chapters.getEliteBarriers(GoodType::eEquipFragment, 80320101)), std::vector{21});
	EXPECT_EQ(ids(chapters.getEliteBarriers(GoodType::eEquipFragment, 80200101)), std::vector{22});

	const auto &team = loadTable<MultiCopyCfg>();
	EXPECT_EQ(ids(team.getMultiCopyBarriersByEquipSubtype(3)), (std::vector{1, 4}));
	ASSERT_EQ(team.getAllGroup().size(), 2u);
	EXPECT_EQ(ids(team.getAllGroup()[0]), (std::vector{1, 2, 4}));
	EXPECT_EQ(ids(team.getAllGroup()[1]), std::vector{3});
	EXPECT_EQ(team.get_barrier(3)->name, "0");
}

TEST_F(ModeTables, TrialDungeonOfAnUnknownTrialIsLoggedAndSkipped)
{
	files.write("ini/base_trial_barrier.ini", "[1]\nname=a\n");
	files.write("ini/base_trial_dungeon.ini",
				"[102]\ntype=1\ndifficulty=2\n[101]\ntype=1\ndifficulty=1\n[901]\ntype=9\n");
	files.write("ini/base_trial_barrier_vip_welfare.ini", "[1]\ntrial_barrier_id=1\ntype=1\nparams=[2,0.5]\n"
														  "[2]\ntrial_barrier_id=3\ntype=2\nparams={3,5,88050001}\n");
	std::string errors;
	the<Log>().notifyException = [&](const std::string &line) { errors += line; };
	auto &trials = loadTable<TrialBarrierCfg>();
	EXPECT_NE(errors.find("901"), errors.npos);
	const auto &dungeons = trials.get_barrier(1)->dungeons;
	ASSERT_EQ(countKeysUntilGap(dungeons), 2);
	EXPECT_EQ(dungeons.at(2)->id, 102);
	EXPECT_EQ(trials.getBarrierVipWelfare(1)->params.rewardType, RewardType::eCoin);
	EXPECT_EQ(trials.getBarrierVipWelfare(1)->params.percentage, 0.5);
	EXPECT_EQ(trials.getBarrierVipWelfare(3)->params.rewards.at(0).num, 5);
	EXPECT_FALSE(trials.getBarrierVipWelfare(2));
}

TEST_F(ModeTables, ModesWithoutATimeTableAreAlwaysOpen)
{
	files.write("ini/base_playingmethod.ini", "[1]\ntype=1\nact_id=2005\ntime_table=0\n"
											  "[2]\ntype=2\nact_id=2014\ntime_table=36000,72000\n");
	auto &modes = loadTable<PlayingMethodCfg>();
	ASSERT_EQ(modes.getPlayItems().size(), 1u);
	EXPECT_TRUE(modes.getPlayItems().at(2005)->time_table.empty());
	EXPECT_EQ(modes.getBattleItems().at(2014)->time_table, (std::vector{36000, 72000}));
}

TEST_F(ModeTables, BarracksFacilitiesOpenAtGivenLevels)
{
	files.write("ini/base_camp.ini",
				"[1]\nfacility_field_num=1\n[2]\nfacility_field_num=1\n[3]\nfacility_field_num=2\n"
				"[4]\nfacility_field_num=2\n[5]\nfacility_field_num=3\n[7]\nfacility_field_num=4\n");
	files.write("ini/base_camp_visitor.ini", "[1]\ntype=3\ncolor=2\nname=a\n");
	files.write("ini/base_camp_visitor_res.ini", "[x]\nvisitor_type=3\nres_ids=301;302;303\n");
	auto &camp = loadTable<CampCfg>();
	EXPECT_EQ(camp.get_field_open_lv(2), 3);
	EXPECT_EQ(camp.get_field_open_lv(3), 5);
	EXPECT_EQ(camp.get_field_open_lv(4), 0); // the row lies beyond a gap
	EXPECT_EQ(camp.get_base_visitor_by_type_and_color(3, 2)->name, "a");
	EXPECT_FALSE(camp.get_base_visitor_by_type_and_color(3, 1));
	EXPECT_EQ(camp.getVisitorFigures(3)->res_ids, (std::vector{301, 302, 303}));
}

TEST_F(ModeTables, FindsGuildSkillsByLevelAndScenesOfTheAbyss)
{
	files.write("ini/base_guild_skill.ini",
				"[1]\nskill_id=2\nskill_lv=2\nbuff_param=[2,4]\n"
				"[2]\nskill_id=2\nskill_lv=1\nbuff_param=[2,3]\n[3]\nskill_id=3\nskill_lv=1\n");
	auto &guild = loadTable<GuildCfg>();
	EXPECT_EQ(guild.getSkill(2, 2)->buff_param, 4);
	EXPECT_EQ(guild.getSkill(2, 0)->skill_lv, 1);
	EXPECT_FALSE(guild.getSkill(2, 3));
	EXPECT_FALSE(guild.getSkill(1, 0));

	files.write("ini/base_abyss_barrier.ini",
				"[1]\nserie_id=1\nscenes={5007001,60}{5007002,40}\nticket={91300001,2}\n[2]\n");
	auto &abyss = loadTable<AbyssCfg>();
	EXPECT_EQ(abyss.getSceneByBarrier(1), 5007001);
	EXPECT_EQ(abyss.getBarrierByID(1)->ticket.requiredNum, 2);
	EXPECT_EQ(abyss.getSceneByBarrier(2), 0);
	EXPECT_EQ(abyss.getSceneByBarrier(3), 0);
}
