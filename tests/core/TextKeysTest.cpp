#include "core/MultiLang.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include <filesystem>
#include <regex>

// Every key that the code writes out stands in the text table; of a key that is put together, its beginning does.
TEST(TextKeys, WhatTheCodeAsksForIsThere)
{
	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
	the<MultiLang>().load();
	ASSERT_GT(the<MultiLang>().size(), 2000u);
	const std::regex asked(R"re(\b(?:text|markup)\(\s*"([^"]+)"\s*(\+)?)re");
	int found = 0;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/src")) {
		if(entry.path().extension() != ".cpp" ||
		   entry.path().parent_path().filename() == "engine") // which knows no texts
			continue;
		const std::string code = *readFile(entry.path());
		for(std::sregex_iterator it(code.begin(), code.end(), asked), end; it != end; ++it, found++) {
			const bool begins = (*it)[2].matched;
			EXPECT_TRUE(begins ? the<MultiLang>().hasPrefix((*it)[1]) : the<MultiLang>().find((*it)[1]) != nullptr)
				<< entry.path().filename() << " asks for " << (*it)[1];
		}
	}
	EXPECT_GT(found, 20);
}
