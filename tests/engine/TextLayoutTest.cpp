/*
 * Checks decoding, line breaking and measuring of text without drawing anything. Tests that
 * measure text create a Runtime first, since the fonts belong to it.
 */
#include "TestFiles.h"
#include "engine/Errors.h"
#include "engine/Fonts.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include <gtest/gtest.h>

TEST(TextLayoutTest, LinesBreakByChineseAndLatinRules)
{
	struct Case {
		const char *text;
		// 0 means that lines are not limited.
		float width; // in Chinese characters
		// If empty, the test only requires more than three lines.
		std::vector<std::u32string> lines;
	};
	// A comma or closing bracket must not start a line and an opening bracket must not end one, so
	// the character before "，" moves down with it. A space at a break is dropped.
	const Case cases[] = {
		{"", 0, {U""}},
		{"一二三四", 0, {U"一二三四"}},
		{"一二三四", 2, {U"一二", U"三四"}},
		{"一二，三四", 2, {U"一", U"二，", U"三四"}},
		{"一二三（四", 4, {U"一二三", U"（四"}},
		{"一「二」。三", 4, {U"一", U"「二」。", U"三"}},
		{"一\n二\n", 5, {U"一", U"二", U""}},
		{"go home now", 5, {U"go home", U"now"}},
		{"枪将lantern的", 5, {U"枪将", U"lantern的"}},
		{"aaaaaaaaaaaaaaaa", 2, {}}, // a long word is broken anywhere
		{"一二", 0.5f, {U"一", U"二"}},
		{"一二。", 1.8f, {U"一", U"二", U"。"}}, // too narrow to keep "二。" together
	};
	Runtime run;
	constexpr float FONT_SIZE = 20;
	for(const Case &expected : cases) {
		const auto lines = breakIntoLines(decodeUtf8(expected.text), {.size = FONT_SIZE}, expected.width * FONT_SIZE);
		// A line holds at least one character, however narrow the limit: 0.5 still allows 20
		// pixels.
		const float widthLimit = std::max(1.f, expected.width ? expected.width : 99) * FONT_SIZE;
		std::vector<std::u32string> texts;
		for(auto &line : lines) {
			texts.push_back(line.glyphs);
			EXPECT_LE(line.width, widthLimit + 0.1f) << expected.text;
		}
		if(expected.lines.empty())
			EXPECT_GT(lines.size(), 3u) << expected.text;
		else
			EXPECT_TRUE(texts == expected.lines) << expected.text;
	}
}

TEST(TextLayoutTest, BrokenUtf8IsReplaced)
{
	// Each byte of an invalid sequence becomes one U+FFFD. A carriage return before a line feed is
	// dropped, and a tab becomes a space.
	const std::pair<std::string, std::u32string> cases[] = {
		{"a影\U0001F600", U"a影\U0001F600"},
		{"\xE5\xBD", U"\uFFFD\uFFFD"}, // a character that is cut off
		{"\xE5\xBDz", U"\uFFFD\uFFFDz"}, // the next character stays
		{"\xC0\xAF", U"\uFFFD\uFFFD"}, // an overlong encoding
		{"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"}, // half of a surrogate pair
		{"\xFF"
		 "a\r\n\tb",
		 U"\uFFFDa\n b"},
	};
	for(auto &[bytes, text] : cases)
		EXPECT_TRUE(decodeUtf8(bytes) == text) << bytes;
}

TEST(TextLayoutTest, LabelKnowsItsSizeAsSoonAsItsTextIsSet)
{
	Runtime run;
	// The space is added only between characters: 10 + 3 + 10.
	EXPECT_FLOAT_EQ(textWidth("影战", {.size = 10, .space = 3}), 23);
	Label label("影战影战", TextStyle{.size = 10});
	EXPECT_EQ(label.size(), (Size{40, lineHeight(label.style())}));
	label.setWrapWidth(20);
	EXPECT_EQ(label.size(), (Size{20, 2 * lineHeight(label.style())}));
	label.setFixedSize({100, 50}, Align::middle);
	EXPECT_EQ(label.size(), (Size{100, 50}));
	// The widest line counts.
	EXPECT_NEAR(textWidth("影战\n影", label.style()), 20, 1e-4);
	EXPECT_LT(textWidth("iiii", label.style()), textWidth("wwww", label.style()));
}

TEST(TextLayoutTest, LongNameIsShrunkToFit)
{
	Runtime run;
	Label name("燕小七", 20);
	const float fullWidth = name.size().width;
	name.setMaxWidth(100);
	// Three characters of size 20 are about 60 wide and need no shrinking.
	EXPECT_EQ(name.size().width, fullWidth);
	name.setText("WilliamMontgomery1");
	EXPECT_NEAR(name.size().width, 100, 0.1f);
	// Shrinking leaves the style alone, so a shorter name gets its full size back.
	EXPECT_EQ(name.style().size, 20);
	name.setText("燕小七");
	EXPECT_EQ(name.size().width, fullWidth);
}

TEST(TextLayoutTest, UsesAnotherChineseFontWhenTheUsualOneIsMissing)
{
	Runtime run;
	the<Errors>().onError = [](const std::string &) {}; // ignore the report about the missing font
	const TestFiles files;
	files.write("fonts.conf", R"(<fontconfig><include>/etc/fonts/fonts.conf</include>
		<selectfont><rejectfont><glob>*/NotoSerifCJK*</glob></rejectfont></selectfont></fontconfig>)");
	// Must be set before the fonts are first used, as fontconfig reads it when it loads its
	// configuration.
	setenv("FONTCONFIG_FILE", files.path("fonts.conf").c_str(), 1);
	EXPECT_EQ(the<Fonts>().characterWidth(U'影', false), 1); // the placeholder for a missing character is narrower
	// Later tests in this process need the usual fonts again.
	unsetenv("FONTCONFIG_FILE");
}
