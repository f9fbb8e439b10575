#include "features/chat/ChatLayout.h"
#include "core/MultiLang.h"
#include "engine/Frames.h"

namespace {
// By ChatChannelType. Each message belongs to one channel, so there is no tag for all channels together.
constexpr const char *CHANNEL_TAGS[] = {
	"", "", "chat.tag.world", "chat.tag.guild", "chat.tag.team", "chat.tag.private", "chat.tag.system"};
constexpr std::pair<int, const char *> BADGES[] = {{10, "liaotian_vipcheng.png"}, // from VIP 10 on
												   {7, "liaotian_vipzi.png"},
												   {4, "liaotian_viplan.png"},
												   {1, "liaotian_viplv.png"}};

float frameWidth(const std::string &name)
{
	const FramePtr frame = the<Frames>().find(name);
	return frame ? frame->full.width : 0;
}

// Returns the frame of the emotion at this position of the text. Empty if there is none.
std::string findEmotionFrame(std::u32string_view text, size_t position)
{
	const std::u32string_view code = text.substr(position);
	if(!startsWithEmotion(code))
		return "";
	const std::u32string_view number = code.substr(1, 2);
	return "emotion_" + encodeUtf8(number) + ".png";
}

// Replaces control characters, so that a message can't contain line breaks.
std::u32string decodeWithoutControls(const std::string &content)
{
	std::u32string characters = decodeUtf8(content);
	for(char32_t &c : characters)
		if(c < ' ')
			c = U' ';
	return characters;
}

// Arranges the pieces of a message one after the other, and begins a new line where the next piece doesn't fit.
class MessageLayouter {
public:
	MessageLayouter(float width, const TextStyle &style) : width(width), style(style) {}

	void addSender(const ChatItem &message)
	{
		constexpr float GAP = 5; // space before a badge, and on both sides of a name
		const std::string tag = text(CHANNEL_TAGS[message.type]);
		addPiece({ChatPiece::tag, tag, 0, 0, textWidth(tag, style)});

		const std::string badge = vipBadgeFrame(message.vip);
		if(!badge.empty())
			addPiece({ChatPiece::badge, badge, 0, x + GAP, frameWidth(badge)});

		const bool hasName = !message.name.empty() && message.type != ChatChannelType::eChannelSystem;
		if(hasName) {
			const std::string name = message.name + ":";
			addPiece({ChatPiece::name, name, 0, x + GAP, textWidth(name, style) + GAP});
		} else
			addPiece({ChatPiece::name, " ", 0, x, textWidth(" ", style)});

		if(x >= width)
			breakLine();
	}

	void addTextWithEmotions(const std::string &content)
	{
		const std::u32string characters = decodeWithoutControls(content);
		const std::u32string_view allText = characters;
		size_t textStart = 0; // the text from here to `position` hasn't been added yet
		size_t position = 0;
		while(position < characters.size()) {
			const std::string emotion = findEmotionFrame(characters, position);
			if(emotion.empty()) {
				position++;
				continue;
			}

			addText(allText.substr(textStart, position - textStart));
			const float emotionWidth = frameWidth(emotion);
			if(emotionWidth > 0)
				addUnbrokenPiece(ChatPiece::emotion, emotion, emotionWidth);
			position += EMOTION_LENGTH;
			textStart = position;
		}
		addText(allText.substr(textStart));
	}

	void addVoice(const std::string &content)
	{
		constexpr float MIN_BUTTON_WIDTH = 96, MAX_BUTTON_WIDTH = 200;
		const VoiceContent voice(content);
		const float buttonWidth = std::clamp<float>(voice.length, MIN_BUTTON_WIDTH, MAX_BUTTON_WIDTH);
		if(x + buttonWidth >= width)
			breakLine();
		addPiece({ChatPiece::voice, std::to_string(voice.voice_id), line, x, buttonWidth});
		addText(decodeWithoutControls(voice.text));
	}

	void addLink(const std::string &description)
	{
		addUnbrokenPiece(ChatPiece::link, description, textWidth(description, style));
	}

	ChatBlock takeResult() { return {std::move(pieces), line + 1}; }

private:
	// Adds as much as fits on the current line, and the rest on new lines.
	void addText(std::u32string_view characters)
	{
		if(characters.empty())
			return;

		const float remainingWidth = width - x;
		const auto lines = breakIntoLines(characters, style, std::max(remainingWidth, 1.f));
		size_t addedCharacters = 0;
		const bool fitsAnything = lines.front().width <= remainingWidth; // the first line has at least one character
		if(fitsAnything) {
			addTextPiece(lines.front());
			addedCharacters = lines.size() > 1 ? lines[1].first : characters.size();
		}
		if(addedCharacters == characters.size())
			return;

		for(auto &textLine : breakIntoLines(characters.substr(addedCharacters), style, width)) {
			breakLine();
			addTextPiece(textLine);
		}
	}

	void addTextPiece(const TextLine &textLine)
	{
		addPiece({ChatPiece::text, encodeUtf8(textLine.glyphs), line, x, textLine.width});
	}

	void addUnbrokenPiece(ChatPiece::Kind kind, const std::string &content, float pieceWidth)
	{
		if(x + pieceWidth > width)
			breakLine();
		addPiece({kind, content, line, x, pieceWidth});
	}

	void addPiece(ChatPiece piece)
	{
		x = piece.x + piece.width;
		pieces.push_back(std::move(piece));
	}

	void breakLine()
	{
		line++;
		x = 0;
	}

	const float width;
	const TextStyle style;
	std::vector<ChatPiece> pieces;
	int line = 0;
	float x = 0; // end of the last piece
};
}

std::string vipBadgeFrame(int level)
{
	for(auto &[minLevel, frame] : BADGES)
		if(level >= minLevel)
			return the<Frames>().find(frame) ? frame : "";
	return {};
}

ChatBlock layOutMessage(const ChatItem &message, float width, const TextStyle &style)
{
	MessageLayouter layouter(width, style);
	layouter.addSender(message);

	const ChatContent content(message.content);
	if(message.content_type == ChatChannelContentType::VOICE) {
		layouter.addVoice(content.text);
		return layouter.takeResult();
	}

	layouter.addTextWithEmotions(content.text);
	const bool hasKnownLink = content.link && (content.link->isScreenLink() || content.link->is3v3Invitation());
	if(hasKnownLink)
		layouter.addLink((*content.link)["desc"]);
	return layouter.takeResult();
}
