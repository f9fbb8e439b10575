#include "TestFiles.h"
#include "config/tables/ArenaCfg.h"
#include "config/tables/RingCfg.h"

TEST(ModeTables, RanksEarnByBracket)
{
	Runtime run;
	TestFiles files;
	files.write("ini/base_arena_reward.ini", "[1]\nstart_rank=1\nend_rank=3\nrewards={2,500,0}\n"
											 "[2]\nstart_rank=4\nend_rank=10\nrewards={14,30,0}\n");
	auto &arena = the<ArenaCfg>();
	arena.load();
	ASSERT_TRUE(arena.getRewardByRank(3));
	EXPECT_EQ(arena.getRewardByRank(3)->at(0).num, 500);
	EXPECT_EQ(arena.getRewardByRank(4)->at(0).num, 30);
	EXPECT_FALSE(arena.getRewardByRank(0));
	EXPECT_FALSE(arena.getRewardByRank(11));
	the<RingCfg>().load(); // without a file
	EXPECT_FALSE(the<RingCfg>().getRewardByRank(1));
}
