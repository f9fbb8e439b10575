/*
 * Checks the lookup of game files, the plain file functions and the stored settings, using real
 * files in a test folder. A Runtime provides the<Files>() and the<KeyValueStore>(), and the
 * writable folder is set before the store is first used. The store tests then read settings.json
 * back as text to see what was really saved.
 */
#include "engine/Files.h"
#include "TestFiles.h"
#include "engine/FileSystem.h"
#include "engine/KeyValueStore.h"
#include "engine/Theatre.h"
#include <gtest/gtest.h>

TEST(Files, FirstSearchPathWinsAndFilesOutsideAreNotFound)
{
	Runtime run;
	const TestFiles files;
	files.write("upd/ini/a.ini", "new");
	files.write("package/ini/a.ini", "old");
	files.write("package/ini/b.ini", "b");
	files.write("secret", "x");
	auto &all = the<Files>();
	all.setPackageFolder(files.path("package"));
	all.setSearchPaths({files.path("upd/"), files.path("package/")});
	EXPECT_EQ(all.read("ini/a.ini"), "new");
	// Reads the package folder directly, even though the update folder comes first in the search.
	EXPECT_EQ(all.readFromPackage("ini/a.ini"), "old");
	EXPECT_EQ(all.read("ini/b.ini"), "b");
	EXPECT_EQ(all.read("ini"), std::nullopt);
	// The file "secret" exists one level above both search folders, so the names that climb there
	// or give its full path would find it if they were not refused.
	for(const std::string &name : {std::string("../secret"), files.path("secret"), std::string("ini\\a.ini"),
								   std::string("ini/../../secret"), std::string("ini/a.ini\n"), std::string()}) {
		EXPECT_FALSE(all.has(name)) << name;
		EXPECT_EQ(all.readFromPackage(name), std::nullopt) << name;
	}
}

TEST(Files, WritingReplacesAFileOrReportsWhyItFailed)
{
	Runtime run;
	const TestFiles files;
	std::string reason;
	EXPECT_TRUE(writeFile(files.path("a"), "123456789"));
	// This is the standard check value of CRC-32 for the text "123456789".
	EXPECT_EQ(fileCrc32(files.path("a")), 0xCBF43926u);
	// Shorter than before: if old bytes stayed behind, the text after appending would not be "12".
	EXPECT_TRUE(writeFile(files.path("a"), "1"));
	EXPECT_TRUE(appendFile(files.path("a"), "2"));
	EXPECT_EQ(readFile(files.path("a")), "12");
	// Writing must not leave any helper file in the folder.
	EXPECT_EQ(listDirectory(files.path("")), std::vector<std::string>{"a"});
	EXPECT_FALSE(writeFile(files.path("no/folder"), "1", &reason));
	EXPECT_NE(reason, "");
	EXPECT_EQ(readFile(files.path("none")), std::nullopt);
	EXPECT_EQ(fileCrc32(files.path("none")), std::nullopt);
}

TEST(KeyValueStore, ABrokenFileGivesTheDefaults)
{
	Runtime run;
	const TestFiles files;
	// The text breaks off inside the second key. The complete first pair is dropped as well, so
	// the volume is the default 1 and not 0.5.
	files.write("settings.json", "{\"volume\": 0.5, \"na");
	the<Files>().setWritableFolder(files.path("."));
	auto &store = the<KeyValueStore>();
	EXPECT_EQ(store.getFloat("volume", 1), 1);
	// The first byte is not valid UTF-8, and saving must work in spite of it.
	store.setString("name", "\xFF影");
	store.setInt("level", 7);
	// Nobody calls save here; the store has to write by itself as time passes.
	the<Theatre>().tick(0.5);
	the<Theatre>().tick(0.5);
	const auto text = readFile(files.path("settings.json"));
	ASSERT_TRUE(text);
	EXPECT_NE(text->find("\"level\": 7"), text->npos) << *text;
	EXPECT_EQ(store.getInt("name", 3), 3); // it is a string, so the default is returned
}

TEST(KeyValueStore, FailedSaveIsReportedOnceAndRepeatedLater)
{
	Runtime run;
	const TestFiles files;
	the<Files>().setWritableFolder(files.path("missing"));
	auto &store = the<KeyValueStore>();
	int reportCount = 0;
	store.onSaveFailed = [&](const std::string &reason) { reportCount += !reason.empty(); };
	for(const char *lesson : {"first", "second"}) {
		store.setInt(lesson, 1);
		store.save();
	}
	EXPECT_EQ(reportCount, 1);
	// Creates the folder whose absence made both saves fail. The next save must also write the
	// value from the first attempt.
	files.write("missing/settings.json", "{}");
	store.save();
	EXPECT_NE(readFile(files.path("missing/settings.json")).value_or("").find("first"), std::string::npos);
}

TEST(KeyValueStore, TwoRunningGamesKeepEachOthersValues)
{
	const TestFiles files;
	Runtime first;
	the<Files>().setWritableFolder(files.path("."));
	the<KeyValueStore>().setInt("both", 1);
	{
		// While this runtime exists, the<...>() gives its objects instead of those of the first.
		// Its values are never saved explicitly, so they must reach the file when it ends.
		Runtime second;
		the<Files>().setWritableFolder(files.path("."));
		the<KeyValueStore>().setInt("lesson of the second", 2);
		the<KeyValueStore>().setInt("both", 2);
	}
	the<KeyValueStore>().setInt("lesson of the first", 1);
	// Has to merge with the file: the other game's lesson stays, but for "both" the value set by
	// this game wins.
	the<KeyValueStore>().save();
	const auto text = readFile(files.path("settings.json")).value_or("");
	for(const char *kept : {"\"lesson of the first\": 1", "\"lesson of the second\": 2", "\"both\": 1"})
		EXPECT_NE(text.find(kept), text.npos) << text;
}
