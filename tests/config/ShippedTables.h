#pragma once
#include "core/Log.h"
#include "engine/Files.h"

// The design tables as they are shipped. An error line fails the test.
class ShippedTables : public testing::Test {
protected:
	ShippedTables()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<Log>().notifyException = [this](const std::string &line) { errors += line + "\n"; };
	}
	~ShippedTables() override { EXPECT_EQ(errors, ""); }

	template <class Table> Table &loaded()
	{
		the<Table>().load();
		return the<Table>();
	}

	Runtime run;
	std::string errors;
};
