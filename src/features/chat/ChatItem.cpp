#include "features/chat/ChatItem.h"
#include "core/Texts.h"
#include "engine/Runtime.h"
#include "features/role/RoleController.h"
#include "ui/Formats.h"
#include <charconv>

namespace {
// Returns nullopt if the text contains anything but a number.
std::optional<int> parseNumber(std::string_view text)
{
	int number = 0;
	const char *end = text.data() + text.size();
	const auto result = std::from_chars(text.data(), end, number);
	if(result.ec != std::errc() || result.ptr != end)
		return {};
	return number;
}

// The number of bytes that fit into the width of this many letters. A Chinese character is as wide as two letters and
// has three bytes.
size_t bytesForWidth(std::string_view text, int letters)
{
	size_t bytes = 0;
	for(size_t i = 0; i < text.size() && letters > 0; i++) {
		const auto byte = static_cast<uint8_t>(text[i]);
		const bool isLetter = byte < 0x80;
		const bool continuesCharacter = byte >= 0x80 && byte < 0xC0;
		if(continuesCharacter)
			continue;
		bytes += isLetter ? 1 : 3;
		letters -= isLetter ? 1 : 2;
	}
	return bytes;
}
}

ChatLink::ChatLink(std::string_view entryList)
{
	for(auto &entry : split(entryList, ",")) {
		const auto keyAndValue = split(entry, "=");
		if(keyAndValue.size() > 1)
			entries[keyAndValue[0]] = keyAndValue[1];
	}
}

std::string ChatLink::operator[](const std::string &key) const
{
	const auto it = entries.find(key);
	return it == entries.end() ? std::string() : it->second;
}

std::optional<int> ChatLink::number(const std::string &key) const
{
	return parseNumber((*this)[key]);
}

bool ChatLink::isLinkedFunctionOpen() const
{
	if(!hasKey("function_id"))
		return true;
	const auto function = number("function_id");
	return function && the<RoleController>().is_function_open(*function);
}

ChatContent::ChatContent(std::string_view content)
{
	const auto pieces = split(content, LINK_MARK);
	if(!pieces.empty())
		text = pieces[0];
	if(pieces.size() > 1)
		link.emplace(pieces[1]);
}

VoiceContent::VoiceContent(std::string_view content)
{
	const auto pieces = split(content, ",");
	if(pieces.size() > 1) {
		length = parseNumber(pieces[0]).value_or(0);
		voice_id = parseNumber(pieces[1]).value_or(0);
	}
	if(pieces.size() > 2)
		text = pieces[2];
}

bool isMessageLinkUnlocked(std::string_view content)
{
	const ChatContent message(content);
	return !message.link || message.link->isLinkedFunctionOpen();
}

std::string shortenMessage(const std::string &content, std::optional<size_t> maxBytes)
{
	constexpr int MAX_LETTERS = 22;
	if(content.find(LINK_MARK) != std::string::npos)
		return content; // shortening the message would remove the link
	size_t length = maxBytes.value_or(bytesForWidth(content, MAX_LETTERS));
	if(length >= content.size())
		return content;

	// If the message would be cut within an emotion, keep the whole emotion.
	const size_t firstPosition = length - std::min(length, EMOTION_LENGTH - 1);
	for(size_t position = firstPosition; position < length; position++)
		if(startsWithEmotion(std::string_view(content).substr(position))) {
			length = position + EMOTION_LENGTH;
			break;
		}
	return std::string(truncateUTF8String(content, length)) + "...";
}
