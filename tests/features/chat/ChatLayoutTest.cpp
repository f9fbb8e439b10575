/*
 * Lays out chat messages in a column 300 wide and turns the resulting pieces back into a short
 * string, so that emoticons, links, line breaks and voice messages can be compared as text. The
 * fixture loads the texts and picture sheets that the layout draws on. The last test needs none of
 * this, as it only shortens strings.
 */
#include "features/chat/ChatLayout.h"
#include "TestFiles.h"
#include "core/MultiLang.h"
#include "engine/Files.h"
#include "engine/Frames.h"

using enum ChatChannelType::Value;

namespace {
constexpr float WIDTH = 300;

class ChatLayoutTest : public testing::Test {
protected:
	ChatLayoutTest()
	{
		// The search path has to be set before the sheets are added, since their names are
		// relative to it.
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<MultiLang>().load();
		the<Frames>().addSheet("images/emotion/emotion");
		the<Frames>().addSheet("ui/liaotian");
	}

	ChatBlock layOutText(const std::string &content, ChatChannelContentType::Value kind = ChatChannelContentType::TEXT)
	{
		PlayerCard speaker;
		speaker.name = "灯影";
		return layOutMessage({eChannelWorld, kind, speaker, content}, WIDTH, {.size = 20});
	}
	// The content after the speaker's name. Lines are separated by '|'; everything but text is in brackets.
	static std::string describeContent(const ChatBlock &block)
	{
		std::string content;
		int line = 0;
		for(auto &piece : block.pieces) {
			if(piece.kind == ChatPiece::tag || piece.kind == ChatPiece::badge || piece.kind == ChatPiece::name)
				continue;
			// A piece two lines further down adds two bars. Tags, badges and names are skipped
			// before this loop, so a break ahead of the first content piece still shows as a
			// leading bar.
			for(; line < piece.line; line++)
				content += '|';
			content += piece.kind == ChatPiece::text ? piece.what : "[" + piece.what + "]";
		}
		return content;
	}

	Runtime run;
};
}

TEST_F(ChatLayoutTest, TextEmoticonsAndLinksShareALine)
{
	// An emoticon needs exactly two digits, so #5# and #005# stay text, while #00# has the right
	// form but no picture and vanishes. An unusable link is dropped from the @ on, unless the @
	// opens the message.
	const std::pair<const char *, const char *> cases[] = {
		{"收到#05#走", "收到[emotion_05.png]走"},
		{"#5#和#005#", "#5#和#005#"},
		{"没有#00#这张", "没有这张"},
		{"看这里@eventType=openDlg,desc=去看,ui=ui/RankEntry", "看这里[去看]"},
		{"写信给a@b", "写信给a"},
		{"别的@eventType=format,desc=x", "别的"},
		{"@x", "x"},
		{"", ""},
	};
	for(auto &[content, expected] : cases) {
		EXPECT_EQ(describeContent(layOutText(content)), expected);
		EXPECT_EQ(layOutText(content).lines, 1);
	}
}

TEST_F(ChatLayoutTest, LongMessagesWrapWithoutLosingText)
{
	std::string longText;
	for(int i = 0; i < 40; i++)
		longText += "灯";
	const ChatBlock block = layOutText(longText);
	// Forty characters of about 20 each need some 800, and the tag and name take up room in the
	// column too.
	EXPECT_EQ(block.lines, 4);
	std::string text = describeContent(block);
	// The bars stand for wraps and aren't part of the message. Without them the text must match
	// exactly, so no character is lost or doubled at a break.
	std::erase(text, '|');
	EXPECT_EQ(text, longText);
	for(auto &piece : block.pieces)
		EXPECT_LE(piece.x + piece.width, WIDTH + 0.1f) << piece.what;
	EXPECT_EQ(layOutText("一\n\n\n\n二").lines, 1) << "line breaks in a message are ignored";
}

TEST_F(ChatLayoutTest, WidthOfAVoiceMessageShowsItsDuration)
{
	// The content holds the duration, the voice id and the spoken text. A duration of 0 still gets
	// a bubble 96 wide.
	for(auto [duration, width] : {std::pair{0, 96}, {150, 150}, {255, 200}}) {
		const auto block = layOutText(std::to_string(duration) + ",7,快来", ChatChannelContentType::VOICE);
		const auto voice = std::ranges::find(block.pieces, ChatPiece::voice, &ChatPiece::kind);
		ASSERT_NE(voice, block.pieces.end());
		EXPECT_EQ(voice->what, "7");
		EXPECT_EQ(voice->width, width);
	}
	// Content that can't be parsed still yields a voice piece, with id 0.
	EXPECT_EQ(describeContent(layOutText("nonsense", ChatChannelContentType::VOICE)), "[0]");
}

TEST(ChatItem, ShortenedMessageKeepsEmoticonsAndLinksWhole)
{
	// Eleven Chinese characters fit and a twelfth is cut. A single # counts as text, and a message
	// ending in a link stays as it is.
	const std::pair<const char *, const char *> cases[] = {
		{"一二三四五六七八九十一", "一二三四五六七八九十一"},
		{"一二三四五六七八九十一二", "一二三四五六七八九十一..."},
		{"abcdefghijklmnopqrst#05#uv", "abcdefghijklmnopqrst#05#..."},
		{"abcdefghijklmnopqr#05#uvwx", "abcdefghijklmnopqr#05#..."},
		{"一二三四五六七八九#十一二", "一二三四五六七八九#十一..."},
		{"一二三四五六七八九十#一二", "一二三四五六七八九十#一..."},
		{"一二三四五六七八九十一二三@desc=x", "一二三四五六七八九十一二三@desc=x"},
	};
	for(auto &[content, expected] : cases)
		EXPECT_EQ(shortenMessage(content), expected);
	// Fifteen letters and five Chinese characters both take 15 bytes in UTF-8. ab and four
	// characters take 14, and a fifth would pass the limit. An emoticon that begins before the
	// limit stays whole: 13 letters and #05# make 17.
	const std::pair<const char *, const char *> casesWithLimit[] = {{"abcdefghijklmn", "abcdefghijklmn"},
																	{"abcdefghijklmnopqrst", "abcdefghijklmno..."},
																	{"abcdefghijklm#05#qrs", "abcdefghijklm#05#..."},
																	{"来者皆是客人", "来者皆是客..."},
																	{"ab来者皆是客", "ab来者皆是..."}};
	for(auto &[content, expected] : casesWithLimit)
		EXPECT_EQ(shortenMessage(content, 15), expected);
}
