/*
 * Checks how the settings object loads all tables. In the normal mode it does one step per tick of
 * the theatre, first the figures and then the tables, reports the progress after each step and
 * calls the second callback one tick after the last. As a server or simulator it loads everything
 * within the call. Errors in a figure or a row are reported, and the loading goes on.
 */
#include "TestFiles.h"
#include "config/GameCfg.h"
#include "config/LoadList.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/TipsCfg.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "engine/Theatre.h"

// An error while preloading a figure must not stop the loading.
TEST(Loading, ReportsProgressAfterEachStep)
{
	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
	std::vector<std::string> errors, caught;
	the<Log>().notifyException = [&](const std::string &line) { errors.push_back(line); };
	the<Errors>().onError = [&](const std::string &message) { caught.push_back(message); };

	constexpr int FIGURES = 2, STEPS = FIGURES + LOAD_LIST_SIZE;
	std::vector<int> preloadedFigures;
	// The first function gives the number of figures, the second preloads one of them, counting
	// from 1.
	the<GameCfg>().preloads = {[] { return FIGURES; },
							   [&](int number) {
								   preloadedFigures.push_back(number);
								   // The first figure fails, so the second one shows that loading
								   // continued.
								   if(number == 1)
									   throw std::runtime_error("no such figure");
							   }};

	std::vector<double> progress;
	bool isDone = false;
	the<GameCfg>().loadConfigFiles([&](double percent) { progress.push_back(percent); }, [&] { isDone = true; });
	for(int step = 1; step <= STEPS; step++) {
		the<Theatre>().tick(0.01);
		// Exactly one report per tick; without it the check of the last element could read an old
		// value.
		ASSERT_EQ(progress.size(), static_cast<size_t>(step));
		EXPECT_DOUBLE_EQ(progress.back(), step * 100.0 / STEPS);
	}

	EXPECT_EQ(progress.back(), 100);
	EXPECT_FALSE(isDone);
	// Reaching 100 percent isn't the end yet: completion is reported in a tick of its own.
	the<Theatre>().tick(0.01);
	EXPECT_TRUE(isDone);

	EXPECT_EQ(preloadedFigures, (std::vector<int>{1, 2}));
	// A failed figure goes to the error handler and not to the log.
	EXPECT_EQ(caught, (std::vector<std::string>{"no such figure"}));
	EXPECT_EQ(errors, std::vector<std::string>());
}

TEST(Loading, ContinuesAfterAFaultyRow)
{
	Runtime run;
	const TestFiles files;
	files.write("ini/monster.ini", "[42000001]\nhp=330\nmon_drop=0#[{1,]\n[42000002]\nhp=650\n");
	// The test folder comes first, so its monster.ini is found before the shipped one. The other
	// tables come from the shipped folder.
	the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
	std::vector<std::string> errors;
	the<Log>().notifyException = [&](const std::string &line) { errors.push_back(line); };

	double percent = 0;
	bool isDone = false;
	the<GameCfg>().loadConfigFiles([&](double newPercent) { percent = newPercent; }, [&] { isDone = true; });
	// One tick for each table and one more for the completion; no figures are preloaded here.
	for(int unit = 0; unit <= LOAD_LIST_SIZE; unit++)
		the<Theatre>().tick(0.01);

	EXPECT_EQ(percent, 100);
	EXPECT_TRUE(isDone);
	EXPECT_FALSE(the<MonsterCfg>().get(42000001));
	EXPECT_TRUE(the<MonsterCfg>().get(42000002));
	EXPECT_FALSE(the<TipsCfg>().all().empty()); // the table that loads last
	ASSERT_EQ(errors.size(), 1u);
	// The message must name the file, the row and the key, so that the mistake can be found.
	EXPECT_NE(errors[0].find("ini/monster.ini [42000001] near mon_drop"), errors[0].npos) << errors[0];
}

TEST(Loading, ServerAndSimulatorLoadEverythingAtOnce)
{
	const std::function<void(GameCfg &)> modeSetters[] = {[](GameCfg &cfg) { cfg.simulator_mode = "arena"; },
														  [](GameCfg &cfg) { cfg.simulator_mode = "sanity"; },
														  [](GameCfg &cfg) { cfg.serverMode = true; }};
	// A new runtime in each round starts with empty tables, so rows from the previous mode can't
	// satisfy the check.
	for(auto &setMode : modeSetters) {
		Runtime run;
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		setMode(the<GameCfg>());
		int calls = 0;
		the<GameCfg>().loadConfigFiles([&](double) { calls++; }, [&] { calls++; });
		// This is checked before the first tick, which shows that the tables were loaded during
		// the call.
		EXPECT_FALSE(the<TipsCfg>().all().empty());
		the<Theatre>().tick(1);
		EXPECT_EQ(calls, 0);
	}
}
