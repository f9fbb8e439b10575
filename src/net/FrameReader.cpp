/*
 * Cuts the received bytes into frames, whose length and command are stored with the high byte
 * first. nextFrame only advances `used`; the next addData removes the used bytes, so returned
 * bodies stay in place until then.
 */
#include "net/FrameReader.h"
#include "net/Codec.h"
#include <utility>

size_t NetFrame::lengthWithHeader() const
{
	return FRAME_HEADER + body.size();
}

void FrameReader::addData(std::string_view chunk)
{
	bytes.erase(0, used);
	used = 0;
	bytes += chunk;
}

std::optional<NetFrame> FrameReader::nextFrame()
{
	const std::string_view unread = std::string_view(bytes).substr(used);
	if(unread.size() < FRAME_HEADER)
		return {};
	const auto readNumber = [&](size_t position) {
		const auto highByte = static_cast<uint8_t>(unread[position]);
		const auto lowByte = static_cast<uint8_t>(unread[position + 1]);
		return static_cast<uint16_t>(highByte << 8 | lowByte);
	};

	const size_t length = readNumber(0);
	// The length includes the header, so a smaller value would make the size of the body wrap
	// around.
	if(length < FRAME_HEADER)
		throw std::runtime_error("invalid frame length: " + std::to_string(length));
	if(unread.size() < length)
		return {};
	used += length;
	return NetFrame{readNumber(2), unread.substr(FRAME_HEADER, length - FRAME_HEADER)};
}

std::string FrameReader::takeUnreadBytes()
{
	const std::string unread = bytes.substr(used);
	bytes.clear();
	used = 0;
	return unread;
}
