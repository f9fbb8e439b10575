#pragma once
#include "core/Enums.h"
#include "features/friend/PlayerCard.h"
#include <map>
#include <optional>
#include <vector>

// A chat message and its sender. Notices of the server or of this client have no sender. In a private conversation,
// the player's own messages contain the other player's id, which tells to which conversation they belong.
struct ChatItem : PlayerCard {
	ChatChannelType::Value type = ChatChannelType::eChannelWorld;
	ChatChannelContentType::Value content_type = ChatChannelContentType::TEXT;
	std::string content; // format: see ChatContent and VoiceContent

	ChatItem() = default;
	ChatItem(ChatChannelType::Value type, ChatChannelContentType::Value kind, PlayerCard speaker, std::string content)
		: PlayerCard(std::move(speaker)), type(type), content_type(kind), content(std::move(content))
	{
	}
	bool operator==(const ChatItem &) const = default;
};
using ChatItems = std::vector<ChatItem>;

// The link of a message: key=value entries. Any player can write one, so don't trust its content.
class ChatLink {
public:
	explicit ChatLink(std::string_view entryList);

	std::string operator[](const std::string &key) const; // empty if the key is missing
	bool hasKey(const std::string &key) const { return entries.contains(key); }
	std::optional<int> number(const std::string &key) const; // nullopt if it isn't a number

	bool isScreenLink() const { return (*this)["eventType"] == "openDlg"; }
	bool is3v3Invitation() const { return (*this)["eventType"] == "join3v3"; }
	bool isLinkedFunctionOpen() const; // also true if the link names no function

private:
	std::map<std::string, std::string> entries;
};

inline constexpr std::string_view LINK_MARK = "@"; // separates the text of a message from its link

// A text message as it was sent: "text@key=value,key=value".
struct ChatContent {
	explicit ChatContent(std::string_view content);
	std::string text;
	std::optional<ChatLink> link;
};

// A voice message, sent as "length,id,text".
struct VoiceContent {
	explicit VoiceContent(std::string_view content);
	int length = 0, voice_id = 0;
	std::string text;
};

inline constexpr size_t EMOTION_LENGTH = 4; // characters in the code of an emotion, such as "#05#"
template <class Char> bool startsWithEmotion(std::basic_string_view<Char> text)
{
	const auto isDigit = [](Char c) { return c >= '0' && c <= '9'; };
	return text.size() >= EMOTION_LENGTH && text[0] == '#' && isDigit(text[1]) && isDigit(text[2]) && text[3] == '#';
}

// Whether the player may see the message. Messages are hidden if they link to a function that isn't open yet.
bool isMessageLinkUnlocked(std::string_view content);

// Shortens a message to `maxBytes`, or by default to the width of 22 letters (11 Chinese characters). Emotions are
// never cut, and messages with a link are returned unchanged.
std::string shortenMessage(const std::string &content, std::optional<size_t> maxBytes = {});
