/*
 * Runs one table of word lists and texts through the filter's search and replace. Matches come
 * back as they stand in the text, in their original case.
 */
#include "features/chat/BlockWordDFA.h"

TEST(BlockWord, MasksTheShortestBlockedWordAtEachPosition)
{
	const struct {
		std::vector<std::string> words;
		std::string text, masked;
		std::vector<std::string_view> found;
	} cases[] = {
		{{"ab"}, "", "", {}},
		{{"ab", "abc"}, "abcd", "*cd", {"ab"}},
		{{"abc"}, "xAbC", "x*", {"AbC"}},
		{{"ab", "bc"}, "abc", "*c", {"ab", "bc"}},
		{{"abc", "b"}, "xab", "xa*", {"b"}},
		{{"ab"}, "ab AB ab", "* * *", {"ab", "AB", "ab"}},
		{{"外挂"}, "卖外挂吗", "卖*吗", {"外挂"}},
		{{"外挂"}, "外", "外", {}},
		{{"GM"}, "ＧＭ", "ＧＭ", {}}, // full-width letters
		{{"%s."}, "a%s.", "a*", {"%s."}},
	};
	for(auto &testCase : cases) {
		const BlockWordDFA filter(testCase.words);
		// search reports overlapping matches, replace goes on behind the masked word: with ab and
		// bc blocked, abc yields both words but becomes *c.
		EXPECT_EQ(filter.search(testCase.text), testCase.found) << testCase.text;
		EXPECT_EQ(filter.replace(testCase.text, "*"), testCase.masked);
	}
}
