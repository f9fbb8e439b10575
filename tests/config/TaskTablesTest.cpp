/*
 * Tests how rows of the task, tips, alert and prompt tables are parsed, grouped and selected by
 * level. Most tests write ini files under a fresh Runtime, load the table and query it; the one
 * for goal types works on bare rows and needs neither. Grouping depends on the order of the rows
 * in a file, so that order is part of the test data.
 */
#include "TestFiles.h"
#include "config/tables/AlertCfg.h"
#include "config/tables/TargetCfg.h"
#include "config/tables/TaskCfg.h"
#include "config/tables/TipsCfg.h"
#include "config/tables/UserPromptsCfg.h"
#include <set>

TEST(TaskTables, ReadsGoalsAndRewardsOfTasks)
{
	Runtime run;
	TestFiles files;
	// Row 2 has a kind without numbers. Empty braces in row 3 and the missing field in row 4 both
	// lead to an empty kind.
	files.write("ini/base_task.ini",
				"[1]\ncontent={finish_barrier,41000201,3}\n[2]\ncontent={equip_level}\n[3]\ncontent={}\n[4]\n");
	files.write("ini/base_everyday_task.ini",
				"[1]\ntitle=a\nfunction_id=0\nrewards={2,500,0}{3,1,81310101,1}{7,10}\n[2]\nbase_exp=80\n");
	auto &tasks = the<TaskCfg>();
	tasks.load();
	EXPECT_EQ(tasks.get(1)->content.kind, "finish_barrier");
	EXPECT_EQ(tasks.get(1)->content.a, 41000201);
	EXPECT_EQ(tasks.get(1)->content.b, 3);
	EXPECT_EQ(tasks.get(2)->content.kind, "equip_level");
	EXPECT_EQ(tasks.get(3)->content.kind, "");
	EXPECT_EQ(tasks.get(4)->content.kind, "");

	const EverydayTaskRow *daily = tasks.getEverydayTaskById(1);
	EXPECT_EQ(daily->name, "a");
	EXPECT_EQ(daily->function_id, 0);
	EXPECT_FALSE(daily->base_exp);
	// Three groups are written, with no separator between them.
	EXPECT_EQ(daily->rewards.size(), 2u); // the reward for a single career is left out
	EXPECT_FALSE(tasks.getEverydayTaskById(2)->function_id);
	EXPECT_EQ(tasks.getEverydayTaskById(2)->base_exp, 80);
}

TEST(TaskTables, GoalTypesMatchTheNumbersInServerMessages)
{
	EXPECT_EQ(TargetRow{.target_type = "dungeon"}.typeNumber(), 1);
	EXPECT_EQ(TargetRow{.target_type = "weapon_stone_quality"}.typeNumber(), 13);
	EXPECT_EQ(TargetRow{.target_type = "tower"}.typeNumber(), 19);
	// A type without a number gives 0, so no real goal may use 0.
	EXPECT_EQ(TargetRow{.target_type = "fishing"}.typeNumber(), 0);
}

TEST(TaskTables, SourcesOfGoodsAndResourcesAreGrouped)
{
	Runtime run;
	TestFiles files;
	files.write("ini/base_goods_source_tips.ini",
				"[1]\ngoodType=82\nname=a\nsource=x\n[2]\ngoodType=80\nsource=y\n[3]\ngoodType=82\nname=b\nsource=z\n");
	files.write("ini/lack_of_res.ini",
				"[1]\nresType=2\nresName=a\n[2]\nresType=2\nresName=b\nrecommend=1\n[3]\nresType=2\n"
				"[4]\nresType=2\nrecommend=1\nparams=7\n[5]\nresType=7\n");
	the<TipsCfg>().load();
	const GoodsSources *stones = the<TipsCfg>().getGoodsSourceCfgByType(82);
	ASSERT_TRUE(stones);
	// The group is named by its first row; the b of the third row is ignored, but its source is
	// still added.
	EXPECT_EQ(stones->name, "a");
	EXPECT_EQ(stones->sources, (std::vector<std::string>{"x", "z"}));
	EXPECT_FALSE(the<TipsCfg>().getGoodsSourceCfgByType(81));

	the<AlertCfg>().load();
	the<AlertCfg>().load(); // a second loading adds nothing
	const LackOfResGroup *coins = the<AlertCfg>().getLackOfResCfg(2);
	// Rows 1 to 4 share the type. If the second loading appended them again, there would be 8.
	ASSERT_TRUE(coins && coins->sources.size() == 4);
	EXPECT_EQ(coins->name, "a");
	// Recommended rows go to the front and others to the end: 1, then 2 1, then 2 1 3, then 4 2 1
	// 3. The name still comes from row 1.
	EXPECT_EQ(coins->sources[0]->id, 4); // recommended sources come first, starting with the last one in the file
	EXPECT_EQ(coins->sources[1]->id, 2);
	EXPECT_EQ(coins->sources[2]->id, 1);
	EXPECT_EQ(coins->sources[0]->params, 7);
	EXPECT_FALSE(coins->sources[1]->params);
}

TEST(TaskTables, HintsDependOnThePlayersLevelAndMayBeColoured)
{
	using Segments = std::vector<PromptSegment>;
	constexpr auto plain = PromptSegment::NO_COLOR, coloured = PromptSegment::COLOR;
	// Angle brackets mark coloured text. Two coloured parts in a row keep an empty plain segment
	// between them, but none is added at the beginning or end of the text.
	const std::pair<const char *, Segments> cases[] = {
		{"abc", {{"abc", plain}}},
		{"a<b>c", {{"a", plain}, {"b", coloured}, {"c", plain}}},
		{"<b>", {{"b", coloured}}},
		{"<a><b>c", {{"a", coloured}, {"", plain}, {"b", coloured}, {"c", plain}}},
	};
	for(auto &[text, segments] : cases) {
		// A new Runtime for each case keeps the prompts of the previous one out of the table.
		Runtime run;
		TestFiles files;
		files.write("ini/base_user_prompts.ini", std::string("[1]\nmin_lv=5\nmax_lv=9\ncontent=") + text + "\n");
		auto &prompts = the<UserPromptsCfg>();
		prompts.load();
		ASSERT_TRUE(prompts.get(5)) << text;
		// Both ends of the level range count: 5 and 9 find the prompt, 4 and 10 do not.
		EXPECT_EQ(*prompts.get(9), segments) << text;
		EXPECT_FALSE(prompts.get(4));
		EXPECT_FALSE(prompts.get(10));
	}

	Runtime run;
	TestFiles files;
	files.write("ini/base_user_prompts_image.ini", "[1]\nmin_lv=1\nmax_lv=9\nname=a\n[2]\nmin_lv=3\nmax_lv=9\nname=b\n"
												   "[3]\nmin_lv=7\nmax_lv=9\nname=c\n");
	auto &prompts = the<UserPromptsCfg>();
	prompts.load();
	std::set<std::string> seen;
	// The name is drawn at random from the rows that fit the level. Level 5 fits a and b, but c
	// begins at 7. With equal chances, 100 draws miss one of the two with a probability of about 2
	// to the power of -99.
	for(int i = 0; i < 100; i++)
		seen.insert(*prompts.getImageName(5));
	EXPECT_EQ(seen, (std::set<std::string>{"a", "b"}));
}
