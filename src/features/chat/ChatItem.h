#pragma once
#include "core/Enums.h"
#include "features/friend/PlayerCard.h"
#include <map>
#include <optional>
#include <vector>

// One line of talk with who said it. A notice of the system or of this client has no speaker.
struct ChatItem : PlayerCard {
	ChatChannelType::Value type = ChatChannelType::eChannelWorld;
	ChatChannelContentType::Value content_type = ChatChannelContentType::TEXT;
	std::string content; // see ChatContent

	ChatItem() = default;
	ChatItem(ChatChannelType::Value type, ChatChannelContentType::Value kind, PlayerCard speaker, std::string content)
		: PlayerCard(std::move(speaker)), type(type), content_type(kind), content(std::move(content))
	{
	}
	bool operator==(const ChatItem &) const = default;
};
using ChatItems = std::vector<ChatItem>;

// What a link on a line asks for: key=value entries. Any player can write one, so nothing in it is trusted.
class ChatLink {
public:
	explicit ChatLink(std::string_view part);

	std::string operator[](const std::string &key) const; // empty when it has none
	bool has(const std::string &key) const { return entries.contains(key); }
	std::optional<int> number(const std::string &key) const; // nothing unless it is one

	bool opensScreen() const { return (*this)["eventType"] == "openDlg"; }
	bool joins3v3() const { return (*this)["eventType"] == "join3v3"; }
	bool functionOpen() const; // also when it names none

private:
	std::map<std::string, std::string> entries;
};

// A line as it was sent: "text@key=value,key=value".
struct ChatContent {
	explicit ChatContent(std::string_view line);
	std::string text;
	std::optional<ChatLink> link;
};

// A spoken line: "seconds,id,text".
struct VoiceContent {
	explicit VoiceContent(std::string_view line);
	int length = 0, voice_id = 0;
	std::string text;
};

// Whether the player may see it: a line that speaks of a function which isn't open to him yet is kept from him.
bool passesGate(std::string_view content);

// For one line: at most so many bytes, or 22 letters or 11 Chinese characters. Links and faces stay whole.
std::string shortLine(const std::string &content, std::optional<size_t> bytes = {});
