#include "config/GameCfg.h"
#include "config/LoadList.h"
#include "config/Table.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "engine/Theatre.h"

// A figure that can't be built ahead of time must not hold up the rest.
TEST(Loading, TellsItsProgressUnitByUnit)
{
	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
	std::vector<std::string> errors, caught;
	the<Log>().notifyException = [&](const std::string &line) { errors.push_back(line); };
	the<Errors>().report = [&](const std::string &message) { caught.push_back(message); };

	constexpr int FIGURES = 2, ALL = FIGURES + LOAD_LIST_SIZE;
	std::vector<int> built;
	the<GameCfg>().preloads = {[] { return FIGURES; },
							   [&](int place) {
								   built.push_back(place);
								   if(place == 1)
									   throw std::runtime_error("no such figure");
							   }};
	std::vector<double> told;
	bool done = false;
	the<GameCfg>().loadConfigFiles([&](double percent) { told.push_back(percent); }, [&] { done = true; });
	for(int unit = 1; unit <= ALL; unit++) {
		the<Theatre>().tick(0.01);
		ASSERT_EQ(told.size(), static_cast<size_t>(unit));
		EXPECT_DOUBLE_EQ(told.back(), unit * 100.0 / ALL);
	}
	EXPECT_EQ(told.back(), 100);
	EXPECT_FALSE(done);
	the<Theatre>().tick(0.01);
	EXPECT_TRUE(done);
	for(auto &entry : LOAD_LIST)
		EXPECT_TRUE(!entry.table || !entry.table().ids().empty()) << entry.name;
	EXPECT_EQ(built, (std::vector<int>{1, 2}));
	EXPECT_EQ(caught, (std::vector<std::string>{"no such figure"}));
	EXPECT_EQ(errors, std::vector<std::string>());
}
