/*
 * Writes a game file and a platform file, starts a new runtime that finds them, and checks the
 * settings read from them. The command line settings go into the given map, which must be filled
 * before load is called. Every load replaces the runtime, so use the settings from its latest
 * result.
 */
#include "config/GameCfg.h"
#include "TestFiles.h"
#include "engine/Files.h"
#include "engine/Runtime.h"

namespace {
struct GameCfgTest : testing::Test {
	GameCfg &load(const std::string &game, const std::string &platform = {})
	{
		files.write("game.ini", game);
		files.write("platform.ini", platform);
		// The old runtime is destroyed before the next is made; a plain assignment would construct
		// the second while the first still existed.
		run.reset();
		run = std::make_unique<Runtime>();
		the<Files>().setSearchPaths({files.path("")});
		the<GameCfg>().overrideSettings(given);
		the<GameCfg>().load();
		return the<GameCfg>();
	}

	const TestFiles files;
	std::map<std::string, std::string> given;
	std::unique_ptr<Runtime> run;
};
}

TEST_F(GameCfgTest, KeysOutsideOfASectionAreIgnored)
{
	const GameCfg &cfg = load("host=lost\n", "");
	EXPECT_EQ(cfg.host, "127.0.0.1");
	EXPECT_EQ(cfg.port, 8080);
	EXPECT_EQ(cfg.runtime_ver, "1.0.0");
	EXPECT_EQ(cfg.pkg_type, 1);
	EXPECT_FALSE(cfg.isSimulator());
}

TEST_F(GameCfgTest, CommandLineOverridesTheFiles)
{
	// The port is 7 in the file and 9 here, and 9 must win; user and showFPS come from the file
	// alone.
	given = {{"port", "9"}, {"traffic_key_suffix", "012345678901"}};
	const GameCfg &cfg = load("[root]\nport=7\nshowFPS=1\nuser=me\n", "[root]\ntraffic_key_suffix=000000000000\n");
	EXPECT_EQ(cfg.port, 9);
	EXPECT_EQ(cfg.traffic_key_suffix, "012345678901");
	EXPECT_EQ(cfg.user, "me");
	EXPECT_TRUE(cfg.showFPS);
}

TEST_F(GameCfgTest, SanityModeReadsTheNumberOfRunsFromItsParameter)
{
	EXPECT_EQ(load("[root]\nsimulator_mode=sanity\nsimulator_parameter=3\n").sanity_times, 3);
	EXPECT_EQ(load("[root]\nsimulator_mode=sanity\n").sanity_times, 1);
	EXPECT_TRUE(the<GameCfg>().sanity_mode());
	EXPECT_FALSE(load("[root]\nsimulator_mode=arena\nsimulator_parameter=3\n").sanity_mode());
	EXPECT_TRUE(the<GameCfg>().isSimulator());
}
