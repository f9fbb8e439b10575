/*
 * Follows a text on its way to coloured labels. `parseMarkup` splits the source into runs of one
 * colour, `escapeTags` and `markup` insert foreign text so that it doesn't act as markup, and
 * `HtmlText` lays out the runs as labels, wrapped at the given width.
 */
#include "ui/widgets/HtmlText.h"
#include "TestFiles.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/WidgetTest.h"
#include "ui/widgets/Palette.h"
#include <random>

// GoogleTest calls this to print a run when a comparison fails. It is found through the type of
// its argument, so it has to stay outside the unnamed namespace.
void PrintTo(const MarkupRun &run, std::ostream *out)
{
	*out << run.color << ": " << run.text;
}

TEST(MarkupTest, ReadsColoursAndKeepsUnknownMarkupAsText)
{
	struct Case {
		std::string source;
		std::vector<MarkupRun> runs;
	};
	// When an inner font tag ends, the outer colour returns. Other complete tags such as b or i
	// vanish, but a '<' that begins no complete tag stays in the text. Entities are decoded once,
	// and unknown ones stay as they are.
	const Case cases[] = {
		{"", {}},
		{"a<br><br>b", {{"a\n\nb", ""}}},
		{"a<font color=\"red\">b</font> c", {{"a", ""}, {"b", "red"}, {" c", ""}}},
		{"<font color='green'>x<br>y</font>", {{"x\ny", "green"}}},
		{"<font color=\"red\">a<font color=\"blue\">b</font>c</font>", {{"a", "red"}, {"b", "blue"}, {"c", "red"}}},
		{"<b>a</b><i/>b</u><br/>\nc", {{"ab c", ""}}},
		{"1 < 2 > 0 <3 <", {{"1 < 2 > 0 <3 <", ""}}},
		{"<font color=\"red\"", {{"<font color=\"red\"", ""}}},
		{"&lt;br&gt; &amp;amp; &copy; & &nbsp;", {{"<br> &amp; &copy; & \u00A0", ""}}},
		{"<font color=>a</font><font color", {{"a<font color", ""}}}};

	for(const Case &expected : cases)
		EXPECT_EQ(parseMarkup(expected.source), expected.runs) << expected.source;
}

TEST(MarkupTest, EscapedTextIsReadBackUnchanged)
{
	std::mt19937 random(7);
	const std::string pieces[] = {"<", ">",	 "&",	"/",	"br", "font ", "color=", "\"red\"",
								  ";", "lt", "amp", "\xE5", "剑", " ",	   "%s"};
	for(int round = 0; round < 20000; round++) {
		std::string text;
		// Stops with a chance of 1 in 12, so a text has 11 pieces on average and may be empty.
		while(random() % 12)
			text += pieces[random() % std::size(pieces)];

		// No result is expected for the unescaped text. Parsing it only has to finish.
		parseMarkup(text);
		const auto runs = parseMarkup(escapeTags(text).source());
		ASSERT_EQ(runs.empty() ? "" : runs.front().text, text);
	}
}

TEST(MarkupTest, MarkupInAPlayersNameStaysText)
{
	Runtime run;
	TestFiles files;
	files.write("zh.txt", "friend.met=<font color=\"green\">%s</font> Lv.%d: %s\n");
	the<MultiLang>().load("zh.txt");
	const std::string name = "<br>&lt;%s%n";
	// Plain strings are escaped, while the inner `Markup` keeps its colour. The "%s" within the
	// name isn't filled in again.
	const Markup text = markup("friend.met", name, 7, markup("friend.met", "A&B", 8, 9.5));
	EXPECT_EQ(parseMarkup(text.source()),
			  (std::vector<MarkupRun>{{name, "green"}, {" Lv.7: ", ""}, {"A&B", "green"}, {" Lv.8: 9.5", ""}}));
	EXPECT_TRUE(markup("no.such.text", name).empty());
}

namespace {
struct HtmlTextTest : WidgetTest {
	struct Piece {
		std::string text;
		Vec2 at;
		Rgb color;
	};
	static std::vector<Piece> piecesOf(const HtmlText &text)
	{
		std::vector<Piece> pieces;
		for(const Node *child : text.children())
			pieces.push_back({dynamic_cast<const Label &>(*child).text(), child->position(), child->color()});
		return pieces;
	}
};
}

TEST_F(HtmlTextTest, TextGrowsFromTheCornerGivenByItsAlignment)
{
	for(const Alignment corner : {ALIGNMENT_TOP_LEFT, ALIGNMENT_BOTTOM_LEFT}) {
		auto &text = stage().addNew<HtmlText>(Markup("影<br><br>战"), HtmlTextOptions{.alignment = corner});
		text.setPosition(100, 300);
		// Three lines of 24 units. The empty one has no label, and the others have their centres
		// at 72 - 12 = 60 and at 12.
		EXPECT_EQ(text.size().height, 72);
		EXPECT_EQ(text.boundsInParent().y, corner == ALIGNMENT_TOP_LEFT ? 228 : 300);
		EXPECT_EQ(piecesOf(text)[0].at.y, 60);
		EXPECT_EQ(piecesOf(text)[1].at.y, 12);
	}
	EXPECT_EQ(stage().addNew<HtmlText>(Markup()).size(), (Size{0, 24}));
	EXPECT_EQ(stage().addNew<HtmlText>(Markup("a<br>")).size().height, 48);
}

TEST_F(HtmlTextTest, WrapsAcrossColoursWithoutLosingACharacter)
{
	std::string words;
	for(int i = 0; i < 100; i++)
		words += "剑光";
	auto &text = stage().addNew<HtmlText>(Markup("得 <font color=\"darkred\">" + words + "</font>"),
										  HtmlTextOptions{.line_size = {200, 24}});
	EXPECT_EQ(text.size().width, 200);
	const auto pieces = piecesOf(text);
	// The first line has two pieces, one of each colour, and each further line has one, so there
	// is one more piece than lines.
	EXPECT_EQ(text.size().height, 24 * (pieces.size() - 1));

	std::string shownText;
	for(auto &piece : pieces)
		shownText += piece.text;
	EXPECT_EQ(shownText, "得 " + words);
	EXPECT_EQ(pieces[1].color, colorOnDarkBackground(Color::DARKRED));
	EXPECT_EQ(pieces[1].at.y, pieces[0].at.y);
	EXPECT_GT(pieces[1].at.x, 20); // after the space
}

// Names of other players may hold anything, and a line may be narrower than a letter.
TEST_F(HtmlTextTest, LayoutFinishesForAnyTextAndWidth)
{
	// A layout that took no character from a line narrower than a letter would never end.
	const std::string texts[] = {"\x80\x80\x80\x80\xFF\xE5\xBD", std::string(500, 'W'), std::string(3, '\0') + "   ",
								 "剑"};
	for(auto &text : texts)
		for(const float width : {-1.0f, 0.0f, 1.0f, 50.0f}) {
			const auto &node = stage().addNew<HtmlText>(escapeTags(text), HtmlTextOptions{.line_size = {width, 24}});
			EXPECT_GE(node.size().height, 24);
		}
}
