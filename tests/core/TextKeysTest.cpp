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
	for(size_t quote = code.find('"'); quote != code.npos; quote = code.find('"', quote + 1)) {
		const size_t end = code.find_first_not_of(LETTERS, quote + 1);
		if(end == code.npos || code[end] != '"')
			continue;
		const std::string key = code.substr(quote + 1, end - quote - 1);

		// The name of the function whose first argument the key is, as in text("mail.days").
		const size_t nameStart = code.find_last_not_of(LETTERS, quote - 2) + 1;
		const std::string_view name = std::string_view(code).substr(nameStart, quote - nameStart);
		const bool isArgument = name == "text(" || name == "markup(";
		const bool isExtended = code.compare(end + 1, 2, " +") == 0;
		if(isArgument || groups.contains(key.substr(0, key.find('.') + 1)))
			keys.push_back({key, isArgument && !isExtended});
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
	for(size_t lineBreak = 0; lineBreak != table.npos; lineBreak = table.find('\n', lineBreak + 1)) {
		const size_t end = table.find_first_of(".=\n", lineBreak + 1);
		if(end != table.npos && table[end] == '.')
			groups.insert(table.substr(lineBreak + 1, end - lineBreak));
	}

	size_t keyCount = 0;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/src")) {
		const auto &path = entry.path();
		if(path.extension() != ".cpp" || path.parent_path().filename() == "engine") // the engine uses no texts
			continue;
		for(auto &[key, isComplete] : keysIn(*readFile(path), groups)) {
			const bool isText = table.find("\n" + key + (isComplete ? "=" : "")) != table.npos;
			EXPECT_TRUE(isText || tuning.find("[" + key + "]") != tuning.npos)
				<< path.filename() << " uses the unknown text key " << key;
			keyCount++;
		}
	}
	EXPECT_GT(keyCount, 100u);
}

// If two branches change the same text, merging can keep both lines.
TEST(TextKeys, NoKeyIsRepeated)
{
	std::set<std::string> keys;
	for(auto &line : split(readFile(SOURCE_ROOT "/res/text/zh.txt").value(), "\n")) {
		if(line.starts_with('#'))
			continue;
		const bool isNew = keys.insert(line.substr(0, line.find('='))).second;
		EXPECT_TRUE(isNew) << line;
	}
}
