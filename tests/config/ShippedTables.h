#pragma once
#include "core/Log.h"
#include "engine/Files.h"

// Loads the game's real tables from res/. Logged errors fail the test.
class ShippedTables : public testing::Test {
protected:
	ShippedTables()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<Log>().notifyException = [this](const std::string &line) { errors += line + "\n"; };
	}
	~ShippedTables() override { EXPECT_EQ(errors, ""); }

	template <class Table> Table &loadTable()
	{
		the<Table>().load();
		return the<Table>();
	}

	Runtime run;
	std::string errors;
};
