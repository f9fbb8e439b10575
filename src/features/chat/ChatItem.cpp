#include "features/chat/ChatItem.h"
#include "core/Texts.h"
#include "engine/Runtime.h"
#include "features/role/RoleController.h"
#include "ui/Formats.h"
#include <charconv>

namespace {
constexpr size_t EMOTION = 4; // length of an emotion's code, such as "#05#"
constexpr int SHORT = 22; // maximum width of a shortened message in letters; a Chinese character counts as two

std::optional<int> decimal(std::string_view text)
{
	int number = 0;
	const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
	return read.ec == std::errc() && read.ptr == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

bool isEmotion(const std::string &text, size_t at)
{
	const auto digit = [&](size_t i) { return text[at + i] >= '0' && text[at + i] <= '9'; };
	return at + EMOTION <= text.size() && text[at] == '#' && digit(1) && digit(2) && text[at + 3] == '#';
}

// The number of bytes that fit into the width of this many letters.
size_t bytesForWidth(std::string_view text, int letters)
{
	size_t bytes = 0;
	for(size_t i = 0; i < text.size() && letters > 0; i++) {
		const auto byte = static_cast<uint8_t>(text[i]);
		if(byte >= 0x80 && byte < 0xC0)
			continue;
		bytes += byte < 0x80 ? 1 : 3;
		letters -= byte < 0x80 ? 1 : 2;
	}
	return bytes;
}
}

ChatLink::ChatLink(std::string_view part)
{
	for(auto &entry : split(part, ","))
		if(const auto pieces = split(entry, "="); pieces.size() > 1)
			entries[pieces[0]] = pieces[1];
}

std::string ChatLink::operator[](const std::string &key) const
{
	const auto it = entries.find(key);
	return it == entries.end() ? std::string() : it->second;
}

std::optional<int> ChatLink::number(const std::string &key) const
{
	return decimal((*this)[key]);
}

bool ChatLink::isLinkedFunctionOpen() const
{
	if(!hasKey("function_id"))
		return true;
	const auto function = number("function_id");
	return function && the<RoleController>().is_function_open(*function);
}

ChatContent::ChatContent(std::string_view line)
{
	const auto pieces = split(line, "@");
	if(!pieces.empty())
		text = pieces[0];
	if(pieces.size() > 1)
		link.emplace(pieces[1]);
}

VoiceContent::VoiceContent(std::string_view line)
{
	const auto pieces = split(line, ",");
	if(pieces.size() > 1) {
		length = decimal(pieces[0]).value_or(0);
		voice_id = decimal(pieces[1]).value_or(0);
	}
	if(pieces.size() > 2)
		text = pieces[2];
}

bool isMessageLinkUnlocked(std::string_view content)
{
	const ChatContent line(content);
	return !line.link || line.link->isLinkedFunctionOpen();
}

std::string shortenMessage(const std::string &content, std::optional<size_t> maxBytes)
{
	if(content.find('@') != std::string::npos)
		return content; // shortening the message would remove the link
	size_t cut = maxBytes.value_or(bytesForWidth(content, SHORT));
	if(cut >= content.size())
		return content;
	for(size_t from = cut - std::min(cut, EMOTION - 1); from < cut; from++)
		if(isEmotion(content, from)) {
			cut = from + EMOTION; // keep the emotion whole
			break;
		}
	return std::string(truncateUTF8String(content, cut)) + "...";
}
