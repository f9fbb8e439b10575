/*
 * Loads a table that mixes good and faulty sections, and checks that the faulty ones are logged
 * with file and section while the rest stay usable.
 */
#include "TestFiles.h"
#include "config/tables/PortalCfg.h"
#include "core/Log.h"

TEST(Table, FaultyRowsAreReportedAndSkipped)
{
	Runtime run;
	TestFiles files;
	files.write(
		"ini/portal.ini",
		"[7]\nres_id=304\ntargetSceneID=40010001\n[door]\nres_id=1\n[9]\nres_id=1e99\n[10x]\n[8]\nportalType=2\n");
	std::string errors;
	// Both callbacks must be set before load(), which calls them as it reads.
	the<Log>().notifyException = [&](const std::string &line) { errors += line; };
	std::map<std::string, std::string> rows;
	the<RowObserver>().onRow = [&](auto &path, auto &section, auto &row) { rows[path + " " + section] = row; };
	auto &portals = the<PortalCfg>();
	portals.load();
	ASSERT_TRUE(portals.get(7));
	EXPECT_EQ(portals.get(7)->targetSceneID, 40010001);
	EXPECT_EQ(portals.get(8)->res_id, 0);
	EXPECT_EQ(portals.get(9), nullptr);
	for(const char *faulty : {"ini/portal.ini [door]", "ini/portal.ini [9] near res_id", "ini/portal.ini [10x]"})
		EXPECT_NE(errors.find(faulty), errors.npos) << faulty;
	// The observer receives accepted rows only, with absent fields filled in as 0.
	EXPECT_EQ(rows, (std::map<std::string, std::string>{
						{"ini/portal.ini 7", "res_id=304\nportalType=0\nisShow=0\ntargetSceneID=40010001\n"},
						{"ini/portal.ini 8", "res_id=0\nportalType=2\nisShow=0\ntargetSceneID=0\n"}}));
}
