#include "core/Texts.h"
#include "engine/FileSystem.h"
#include <filesystem>
#include <regex>
#include <set>

// Compares the text keys in the code with the game's text table.
namespace {
// A text key in a string literal of the code.
struct UsedKey {
	std::string key;
	// Whether this is the complete key, as in text("mail.days", 3). Elsewhere, as in a table of replies, it may be only
	// the beginning of one.
	bool isComplete;
};

// The part of a key before the first point, such as "mail".
std::string groupOf(const std::string &key)
{
	return key.substr(0, key.find('.'));
}

// Finds the arguments of text() and markup(), and other literals that begin with the name of a group and a point. Skips
// comments, since their examples may contain invented keys.
std::vector<UsedKey> findKeys(const std::string &code, const std::set<std::string> &groups)
{
	static const std::regex COMMENT_OR_LITERAL(R"re(//.*|(\b(?:text|markup)\()?"([\w.]+)"( \+)?)re");
	std::vector<UsedKey> keys;
	for(std::sregex_iterator match(code.begin(), code.end(), COMMENT_OR_LITERAL); match != std::sregex_iterator();
		++match) {
		const bool isComment = !(*match)[2].matched;
		if(isComment)
			continue;

		const bool isArgument = (*match)[1].matched, isExtended = (*match)[3].matched;
		const std::string key = (*match)[2];
		const bool hasGroup = key.find('.') != key.npos && groups.contains(groupOf(key));
		if(isArgument || hasGroup)
			keys.push_back({key, isArgument && !isExtended});
	}
	return keys;
}

std::vector<std::string> readTextTable()
{
	std::vector<std::string> keys;
	for(const std::string &line : split(readFile(SOURCE_ROOT "/res/text/zh.txt").value(), "\n"))
		if(!line.starts_with('#'))
			keys.push_back(line.substr(0, line.find('=')));
	return keys;
}

bool containsKey(const std::set<std::string> &keys, const UsedKey &used)
{
	if(used.isComplete)
		return keys.contains(used.key);
	const auto next = keys.lower_bound(used.key);
	return next != keys.end() && next->starts_with(used.key);
}
}

// If the code completes a key at run time, some key with the same beginning must exist.
TEST(TextKeysTest, KeysInTheCodeExistInTheTextTable)
{
	const auto table = readTextTable();
	const std::set<std::string> textKeys(table.begin(), table.end());
	std::set<std::string> groups;
	for(const std::string &key : textKeys)
		if(key.find('.') != key.npos)
			groups.insert(groupOf(key));

	// The keys of the tuning values look like those of texts.
	const std::string tuningValues = readFile(SOURCE_ROOT "/res/ini/registry.ini").value();
	size_t keyCount = 0;
	for(auto &entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT "/src")) {
		const auto &path = entry.path();
		const bool isCode = path.extension() == ".cpp" || path.extension() == ".h";
		if(!isCode || path.parent_path().filename() == "engine") // the engine uses no texts
			continue;
		for(const UsedKey &used : findKeys(readFile(path).value(), groups)) {
			const bool isTuningValue = tuningValues.find("[" + used.key + "]") != tuningValues.npos;
			EXPECT_TRUE(isTuningValue || containsKey(textKeys, used))
				<< path.filename() << " uses the unknown text key " << used.key;
			keyCount++;
		}
	}
	EXPECT_GT(keyCount, 100u) << "the search for keys no longer finds them";
}

// If two branches change the same text, merging can keep both lines.
TEST(TextKeysTest, NoKeyIsRepeatedInTheTextTable)
{
	const auto table = readTextTable();
	EXPECT_GT(table.size(), 100u);
	std::set<std::string> keys;
	for(const std::string &key : table)
		EXPECT_TRUE(keys.insert(key).second) << key;
}

// Tests the search on which the first test relies.
TEST(TextKeysTest, KeysAreFoundInCode)
{
	const std::set<std::string> groups{"mail"};
	constexpr struct {
		const char *code, *key;
		bool isComplete;
	} CASES[] = {
		{R"(label.setText(text("mail.days", 3));)", "mail.days", true},
		{R"(markup("letter.days"))", "letter.days", true},
		{R"(text("mail.reply_" + number))", "mail.reply_", false},
		{R"({SEND_MAIL, "mail.reply"},)", "mail.reply", false},
	};
	for(auto &[code, key, isComplete] : CASES) {
		const auto keys = findKeys(code, groups);
		ASSERT_EQ(keys.size(), 1u) << code;
		EXPECT_EQ(keys[0].key, key);
		EXPECT_EQ(keys[0].isComplete, isComplete) << code;
	}
	for(const char *code :
		{R"(node("mail"))", R"(Sprite("letter.png"))", R"(context("letter.days"))", R"(// text("mail.days"))"})
		EXPECT_TRUE(findKeys(code, groups).empty()) << code;
}
