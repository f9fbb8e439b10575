#include "engine/FileSystem.h"
#include <filesystem>
#include <gtest/gtest.h>

// A missing file would only be silent, and easily go unnoticed.
TEST(SoundFiles, FilesNamedInTheCodeExist)
{
	size_t found = 0;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/src")) {
		const std::string code = entry.path().extension() == ".cpp" ? *readFile(entry.path()) : "";
		for(size_t at = code.find("\"sound/"); at != code.npos; at = code.find("\"sound/", at + 1)) {
			const std::string file = code.substr(at + 1, code.find('"', at + 1) - at - 1);
			if(!file.ends_with(".mp3") && !file.ends_with(".wav"))
				continue; // the rest of the name is added at run time
			EXPECT_TRUE(std::filesystem::exists(SOURCE_ROOT "/res/" + file))
				<< entry.path().filename() << " plays the missing file " << file;
			found++;
		}
	}
	EXPECT_GT(found, 30u);
}
