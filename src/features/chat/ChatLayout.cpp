#include "features/chat/ChatLayout.h"
#include "core/MultiLang.h"
#include "engine/Frames.h"

namespace {
constexpr float GAP = 5; // space before a badge, and on both sides of a name
constexpr float VOICE_LEAST = 96, VOICE_MOST = 200;

constexpr const char *TAGS[] = {
	"", "", "chat.tag.world", "chat.tag.guild", "chat.tag.team", "chat.tag.private", "chat.tag.system"};
constexpr std::pair<int, const char *> BADGES[] = {{10, "liaotian_vipcheng.png"}, // from VIP 10 on
												   {7, "liaotian_vipzi.png"},
												   {4, "liaotian_viplan.png"},
												   {1, "liaotian_viplv.png"}};

float frameWidth(const std::string &frame)
{
	const FramePtr found = the<Frames>().find(frame);
	return found ? found->full.width : 0;
}

// The frame of an emotion, written as "#05#", at this position of the text. Empty if there is none.
std::string emotionAt(std::u32string_view text, size_t at)
{
	const auto digit = [&](size_t i) { return text[i] >= '0' && text[i] <= '9'; };
	if(at + 4 > text.size() || text[at] != '#' || text[at + 3] != '#' || !digit(at + 1) || !digit(at + 2))
		return {};
	return "emotion_" + encodeUtf8(text.substr(at + 1, 2)) + ".png";
}

// Replaces control characters, so that a message can't contain line breaks.
std::u32string decodeWithoutControls(const std::string &content)
{
	std::u32string all = decodeUtf8(content);
	std::replace_if(
		all.begin(), all.end(), [](char32_t c) { return c < ' '; }, U' ');
	return all;
}

class Writer {
public:
	Writer(float width, const TextStyle &letters) : width(width), letters(letters) {}

	void prefix(const ChatItem &item)
	{
		const std::string tag = text(TAGS[item.type]);
		put({ChatPiece::tag, tag, 0, 0, textWidth(tag, letters)});
		if(const std::string badge = vipBadgeFrame(item.vip); !badge.empty())
			put({ChatPiece::badge, badge, 0, x + GAP, frameWidth(badge)});
		const bool named = !item.name.empty() && item.type != ChatChannelType::eChannelSystem;
		const std::string name = named ? item.name + ":" : " ";
		put({ChatPiece::name, name, 0, x + (named ? GAP : 0), textWidth(name, letters) + (named ? GAP : 0)});
		if(x >= width)
			breakLine();
	}

	void words(const std::string &content)
	{
		const std::u32string all = decodeWithoutControls(content);
		size_t from = 0;
		for(size_t at = 0; at < all.size(); at++) {
			const std::string frame = emotionAt(all, at);
			if(frame.empty())
				continue;
			write(std::u32string_view(all).substr(from, at - from));
			if(const float wide = frameWidth(frame); wide > 0)
				place(ChatPiece::emotion, frame, wide);
			from = at + 4;
			at = from - 1;
		}
		write(std::u32string_view(all).substr(from));
	}

	void voice(const std::string &content)
	{
		const VoiceContent spoken(content);
		const float wide = std::clamp<float>(spoken.length, VOICE_LEAST, VOICE_MOST);
		if(x + wide >= width)
			breakLine();
		put({ChatPiece::voice, std::to_string(spoken.voice_id), line, x, wide});
		write(decodeWithoutControls(spoken.text));
	}

	void link(const std::string &desc) { place(ChatPiece::link, desc, textWidth(desc, letters)); }

	ChatBlock done() && { return {std::move(pieces), line + 1}; }

private:
	// Writes as much as fits on the current line, and the rest on new lines.
	void write(std::u32string_view words)
	{
		if(words.empty())
			return;
		const auto put = [this](const TextLine &part) {
			this->put({ChatPiece::text, encodeUtf8(part.glyphs), line, x, part.width});
		};
		const auto here = breakIntoLines(words, letters, std::max(width - x, 1.f));
		size_t written = 0;
		if(here.front().width <= width - x) { // otherwise not even one character fits
			put(here.front());
			written = here.size() > 1 ? here[1].first : words.size();
		}
		if(written == words.size())
			return;
		for(auto &part : breakIntoLines(words.substr(written), letters, width)) {
			breakLine();
			put(part);
		}
	}

	void place(ChatPiece::Kind kind, const std::string &what, float wide)
	{
		if(x + wide > width)
			breakLine();
		put({kind, what, line, x, wide});
	}

	void put(ChatPiece piece)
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
	const TextStyle letters;
	std::vector<ChatPiece> pieces;
	int line = 0;
	float x = 0;
};
}

std::string vipBadgeFrame(int level)
{
	for(auto &[from, frame] : BADGES)
		if(level >= from)
			return the<Frames>().find(frame) ? frame : "";
	return {};
}

ChatBlock layOutMessage(const ChatItem &message, float width, const TextStyle &style)
{
	Writer writer(width, style);
	writer.prefix(message);
	if(message.content_type == ChatChannelContentType::VOICE)
		writer.voice(ChatContent(message.content).text);
	else {
		const ChatContent content(message.content);
		writer.words(content.text);
		if(content.link && (content.link->isScreenLink() || content.link->is3v3Invitation()))
			writer.link((*content.link)["desc"]);
	}
	return std::move(writer).done();
}
