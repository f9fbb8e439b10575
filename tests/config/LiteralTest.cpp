/*
 * Checks the parser for data written as Lua literals, the dump of parsed values, and the smaller
 * notations for numbers, groups and rewards in table cells. The parser must accept data but no
 * code, and it has to stop with an error on input that is too deep or too large.
 */
#include "config/Literal.h"
#include "config/Notations.h"
#include "core/Log.h"
#include "core/Texts.h"

TEST(Literal, ReadsTablesListsAndEscapeSequences)
{
	const auto read =
		parseReturnStatement("return { files = { [\"res/a.png\"] = {size=5, crc=4294967295,}, }; pkg_type=1,\n"
							 "list = {[1]='a', [2]=\"b\\n\\065\"}, on=true, none=nil, deep={{1,-2.5e1},{3}} }");
	ASSERT_TRUE(read);
	const Literal &all = *read;
	EXPECT_EQ(all["files"]["res/a.png"]["crc"].num(), 4294967295.0);
	EXPECT_EQ(all["list"].list().size(), 2u);
	// The escape \065 is a decimal character code, and 65 is the letter A.
	EXPECT_EQ(all["list"][2].text(), "b\nA");
	EXPECT_TRUE(all["on"].flag());
	EXPECT_FALSE(all["none"]);
	EXPECT_EQ(all["deep"][1][2].num(), -25);
	// Looking into something absent gives another empty value, so a chain of lookups needs no
	// checks in between.
	EXPECT_FALSE(all["absent"]["deeper"][3]);
}

TEST(Literal, RejectsCodeAndMalformedData)
{
	for(const char *text :
		{"os.exit()", "{1,2", "{a=}", "\"open", "{1 2}", "1 1", "[1]", "12abc", "{[1]}", "-", "inf", "{[{}]=1}"})
		EXPECT_THROW(parseLiterals(text), LiteralError) << text;
	// Nesting must end in an error before the recursion uses up the stack.
	EXPECT_THROW(parseLiteral(std::string(100000, '{')), LiteralError);
	std::string bomb = "{";
	// About a million short elements, to exceed the limit on size without any depth.
	for(int i = 0; i < 1 << 20; i++)
		bomb += "1,";
	EXPECT_THROW(parseLiteral(bomb + "}"), LiteralError);
	// This key is far beyond the range of integers, so it must not be converted to an index.
	EXPECT_EQ(parseLiteral("{[1e300]=7}").namedEntries().begin()->second.num(), 7);
	EXPECT_FALSE(parseReturnStatement("return function() end"));
	EXPECT_FALSE(parseReturnStatement("<html>"));
	// An empty text counts as valid data, unlike code or a web page.
	EXPECT_TRUE(parseReturnStatement(""));
	EXPECT_EQ(parseLiterals("0.3, 5,'x'").size(), 3u);
}

TEST(Literal, DumpStopsAtTheGivenDepth)
{
	Runtime run;
	std::string console;
	the<Log>().onConsoleLine = [&](const std::string &text) { console += text; };
	const Literal value = parseLiteral("{7, a={b={c=1}}}");
	var_dump(value);
	EXPECT_EQ(console, ""); // not a debug build
	the<Log>().debugBuild = true;
	// With depth 2 the outer table and a are opened, while b is named but its content is left out.
	var_dump(value, 2);
	EXPECT_EQ(console, "table\n{\n    1 = 7\n    a = table\n{\n        b = table\n    }\n}");
}

TEST(Notations, NumbersGroupsAndRewardsAreParsedFromText)
{
	EXPECT_EQ(parseIntegers("[101,102;x103]"), (std::vector<int>{101, 102, 103}));
	EXPECT_EQ(split(";a;;b c;", ";"), (std::vector<std::string>{"a", "b c"}));
	// The last group has one number instead of two and is dropped.
	EXPECT_EQ(parseIntegerGroups("1:2,3:4,5", 2), (std::vector<std::vector<int>>{{1, 2}, {3, 4}}));
	EXPECT_EQ(parseSquareBracketLiteral("[{1,2},{3,4}]")[2][1].num(), 3);
	// Negative amounts, square brackets, letters and empty groups are skipped, which leaves the
	// first and the third group.
	const auto rewards = parseRewards("{1, 20}{1,-5}{3,1,91240001,2}[1,5]{a,1}{}");
	ASSERT_EQ(rewards.size(), 2u);
	EXPECT_EQ(rewards[0].num, 20);
	EXPECT_EQ(rewards[1].goods_id, 91240001);
	EXPECT_EQ(rewards[1].career, 2);
}
