/*
 * Checks the lookups of the story, minigame and reward tables against a few rows written for each
 * test. A test creates a Runtime and TestFiles, writes the ini files and then calls load(), which
 * has to come after the writing and before any lookup. The rows are chosen so that file order,
 * gaps and absent fields matter to the results.
 */
#include "TestFiles.h"
#include "config/tables/HuntCfg.h"
#include "config/tables/ParkourCfg.h"
#include "config/tables/QTECfg.h"
#include "config/tables/StoryCfg.h"
#include "core/Enums.h"

TEST(StoryTables, FindsAStoryAndItsStepsBySceneAndStage)
{
	Runtime run;
	TestFiles files;
	// This section is named x, which is no number: a step is found by its step_id.
	files.write("ini/storysteps.ini",
				"[x]\nstep_id=1001\naction=walkTo\nparams=(0,1,2);;(3,4,5);\ndialogues=one#two\n");
	files.write("ini/storys.ini", "[1]\nscene_id=7\nstage=0\nsteps=1001;1002\n[2]\nscene_id=7\nstage=11\nsteps=1003\n");
	auto &storys = the<StoryCfg>();
	storys.load();
	const StoryStepRow *step = storys.getStoryStepData(1001);
	ASSERT_TRUE(step);
	// Splitting at the semicolons gives four parts. The empty ones, inside the double semicolon
	// and after the last one, are dropped.
	EXPECT_EQ(step->params, (std::vector<std::string>{"(0,1,2)", "(3,4,5)"}));
	EXPECT_EQ(step->dialogues.size(), 2u);
	// A story keeps the ids of its steps as written: 1002 is listed here although it has no row,
	// and looking it up below finds nothing.
	EXPECT_EQ(storys.getStoryByScene(7, 0)->steps, (std::vector{1001, 1002}));
	EXPECT_EQ(storys.getStoryByScene(7, 11)->steps, std::vector{1003});
	EXPECT_FALSE(storys.getStoryByScene(7, 1));
	EXPECT_FALSE(storys.getStoryStepData(1002));
}

TEST(StoryTables, ReadsRewardsOfTheMiniGames)
{
	Runtime run;
	TestFiles files;
	files.write("ini/qte_config.ini", "[1]\nmon_id=5\nreward=[200,50]\n[2]\nmon_id=6\nreward=[300]\n[3]\nmon_id=7\n");
	// The scores are out of order, 100, 900, 300, while the lookup returns them from highest to
	// lowest. So the last entry is the first section, the one with two rewards.
	files.write("ini/base_parkour_reward.ini", "[1]\nbarrier_lv=10\npoints=100\nrewards=[{2,500,0},{3,1,82010101}]\n"
											   "[2]\nbarrier_lv=10\npoints=900\n[3]\nbarrier_lv=10\npoints=300\n");
	files.write("ini/base_hunt_reward.ini", "[12]\nground_id=1\nrequire_point=150\nrewards={2,20,0}\n"
											"[11]\nground_id=1\nrequire_point=60\nrewards={2,10,0}\n"
											"[21]\nground_id=2\nrequire_point=10\nrewards={2,99,0}\n");
	files.write("ini/base_hunt_refresh_rule.ini", "[1]\nmin_num=3\n[2]\nmin_num=4\n[4]\nmin_num=5\n");

	auto &qte = the<QTECfg>();
	qte.load();
	ASSERT_EQ(qte.getQTEByMonId(5)->reward.size(), 2u);
	// The position in the list decides the type: the second number is experience.
	EXPECT_EQ(qte.getQTEByMonId(5)->reward[1].type, RewardType::eExperience);
	EXPECT_EQ(qte.getQTEByMonId(6)->reward.size(), 1u);
	EXPECT_TRUE(qte.getQTEByMonId(7)->reward.empty());
	EXPECT_FALSE(qte.getQTEByMonId(8));

	auto &parkour = the<ParkourCfg>();
	parkour.load();
	parkour.load(); // a second loading adds nothing
	const auto *steps = parkour.getScoreRewardsByLevel(10);
	ASSERT_TRUE(steps && steps->size() == 3);
	EXPECT_EQ(steps->front().score, 900);
	EXPECT_EQ(steps->back().reward.at(1).goods_id, 82010101);
	EXPECT_FALSE(parkour.getScoreRewardsByLevel(11));

	auto &hunt = the<HuntCfg>();
	hunt.load();
	// Section 3 is missing, so the waves counted from 1 end at 2, although there are three rows
	// and the highest is 4.
	EXPECT_EQ(hunt.get_max_waves(), 2);
	EXPECT_EQ(hunt.get_refresh_animal_num_range(2).first, 4);
	// Thresholds are inclusive and rewards add up: 59 points miss the first one at 60, while 150
	// points earn both, the lower one first.
	EXPECT_TRUE(hunt.getRewardByPoint(59, 1).empty());
	ASSERT_EQ(hunt.getRewardByPoint(150, 1).size(), 2u);
	EXPECT_EQ(hunt.getRewardByPoint(150, 1)[0].num, 10);
	EXPECT_EQ(hunt.getRequirePoint(1), (std::vector{60, 150}));
}
