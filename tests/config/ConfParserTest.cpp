/*
 * Pins down which spaces, tabs, numbers and malformed lines ConfParser accepts, by parsing short
 * texts and querying the result. The last test does this for the dialect of the battle server.
 */
#include "config/ConfParser.h"

TEST(ConfParser, ReadsValuesAsTextNumberOrBoolean)
{
	// Rows with an empty text expect that the line gives no value, as with a dot or a tab in the
	// key. A space after the equal sign stays in a text, so " false" isn't the word false and
	// counts as true. Numbers lose their notation: 007 becomes 7.
	struct {
		const char *line, *key, *text;
		double number;
		bool flag;
	} const cases[] = {
		{"key=value", "key", "value", 0, true},
		{"key = value", "key", " value", 0, true},
		{"n = 5", "n", "5", 5, true},
		{"flag=true", "flag", "true", 0, true},
		{"flag = false", "flag", " false", 0, true},
		{"flag=false", "flag", "false", 0, false},
		{"flag=0", "flag", "0", 0, false},
		{"code=007", "code", "7", 7, true},
		{"ver=1.50", "ver", "1.5", 1.5, true},
		{"color=0x10", "color", "16", 16, true},
		{"minus= -2 ", "minus", "-2", -2, true},
		{"skill.id=5", "skill.id", "", 0, false},
		{"key=", "key", "", 0, false},
		{"key\t=\t7", "key", "", 0, false},
		{"name=inf", "name", "inf", 0, true},
	};
	for(auto &it : cases) {
		const auto file = ConfParser::parse(std::string("[s]\n") + it.line);
		EXPECT_EQ(file.getString("s", it.key), it.text) << it.line;
		EXPECT_EQ(file.getNumber("s", it.key), it.number) << it.line;
		EXPECT_EQ(file.getBool("s", it.key), it.flag) << it.line;
	}
}

TEST(ConfParser, LongDigitStringsCanBeReadVerbatim)
{
	// Read as numbers, these would lose the leading zero or the last digits, or overflow.
	const auto file = ConfParser::parse("[s]\nkey=012345678901\nid = 12345678901234567890123456789012 \nhex=1234E567");
	EXPECT_EQ(file.getRawText("s", "key"), "012345678901");
	EXPECT_EQ(file.getRawText("s", "id"), "12345678901234567890123456789012");
	EXPECT_EQ(file.getRawText("s", "hex"), "1234E567");
	EXPECT_EQ(file.getRawText("s", "none"), "");
}

TEST(ConfParser, MergesRepeatedSectionsAndIgnoresMalformedOnes)
{
	// Spaces around the brackets keep [b] and [c] from starting sections, so y and z fall to [a].
	// The later x=6 replaces x=1.
	const auto file = ConfParser::parse("lost=1\n[a]\r\nx=1\n;x=2\n [b]\ny=3\n[c] \nz=4\n[d]\nx=5\n[a]\nx=6\t[e]");
	EXPECT_EQ(file.getSections(), (std::vector<std::string>{"a", "d", "e"}));
	EXPECT_EQ(file.getInt("a", "x"), 6);
	EXPECT_EQ(file.getInt("a", "y"), 3);
	EXPECT_EQ(file.getInt("a", "z"), 4);
	EXPECT_EQ(file.getInt("none", "x", 9), 9);
}

TEST(ConfParser, BattleServerFormatAllowsDotsAndTabsInKeys)
{
	const auto file =
		ConfParser::parse("[s]\r\nskill.id=5\r\na=b=7\r\nkey\t=\tx\r\nurl=x?y=\r\n", ConfParser::Dialect::battleServer);
	// The key ends at the last equal sign that has something after it, hence "a=b" but "url".
	EXPECT_EQ(file.getInt("s", "skill.id"), 5);
	EXPECT_EQ(file.getInt("s", "a=b"), 7);
	EXPECT_EQ(file.getString("s", "key"), "\tx");
	EXPECT_EQ(file.getString("s", "url"), "x?y=");
}
