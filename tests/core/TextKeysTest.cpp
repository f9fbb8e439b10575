#include "core/Texts.h"
#include "engine/FileSystem.h"
#include <filesystem>
#include <set>

namespace {
constexpr const char *LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_.";

// A text key in a string literal of the code.
struct UsedKey {
	std::string key;
	// Whether this is the complete key, as in text("mail.days", 3). Elsewhere, as in a table of replies, it may be only
	// the beginning of one.
	bool isComplete;
};

std::vector<UsedKey> keysIn(const std::string &code, const std::set<std::string> &groups)
{
	std::vector<UsedKey> keys;
	for(size_t at = code.find('"'); at != code.npos; at = code.find('"', at + 1)) {
		const size_t end = code.find_first_not_of(LETTERS, at + 1);
		if(end == code.npos || code[end] != '"')
			continue;
		const std::string key = code.substr(at + 1, end - at - 1);
		const size_t call = code.find_last_not_of(LETTERS, at - 2) + 1;
		const std::string_view name = std::string_view(code).substr(call, at - call);
		const bool called = name == "text(" || name == "markup(";
		if(called || groups.contains(key.substr(0, key.find('.') + 1)))
			keys.push_back({key, called && code.compare(end + 1, 2, " +") != 0});
	}
	return keys;
}
}

// Every complete key in the code must exist in the text table. If the code completes a key at run time, some key with
// the same beginning must exist.
TEST(TextKeys, KeysInTheCodeExistInTheTextTable)
{
	const std::string table = "\n" + readFile(SOURCE_ROOT "/res/text/zh.txt").value();
	// The keys of this table look like those of texts.
	const std::string tuning = readFile(SOURCE_ROOT "/res/ini/registry.ini").value();
	std::set<std::string> groups;
	for(size_t at = 0; at + 1 < table.size(); at = table.find('\n', at + 1)) {
		const size_t end = table.find_first_of(".=\n", at + 1);
		if(end != table.npos && table[end] == '.')
			groups.insert(table.substr(at + 1, end - at));
	}
	size_t found = 0;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/src")) {
		const auto &path = entry.path();
		if(path.extension() != ".cpp" || path.parent_path().filename() == "engine") // the engine uses no texts
			continue;
		for(auto &[key, whole] : keysIn(*readFile(path), groups)) {
			const bool isText = table.find("\n" + key + (whole ? "=" : "")) != table.npos;
			EXPECT_TRUE(isText || tuning.find("[" + key + "]") != tuning.npos)
				<< path.filename() << " uses the unknown text key " << key;
			found++;
		}
	}
	EXPECT_GT(found, 100u);
}

// If two branches change the same text, merging can keep both lines.
TEST(TextKeys, NoKeyIsRepeated)
{
	std::set<std::string> keys;
	for(auto &line : split(readFile(SOURCE_ROOT "/res/text/zh.txt").value(), "\n"))
		EXPECT_TRUE(line.starts_with('#') || keys.insert(line.substr(0, line.find('='))).second) << line;
}
