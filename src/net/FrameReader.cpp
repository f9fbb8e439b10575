#include "net/FrameReader.h"
#include "net/Codec.h"
#include <utility>

size_t NetFrame::lengthWithHeader() const
{
	return FRAME_HEADER + body.size();
}

void FrameReader::addData(std::string_view chunk)
{
	bytes.erase(0, std::exchange(used, 0));
	bytes += chunk;
}

std::optional<NetFrame> FrameReader::nextFrame()
{
	const std::string_view rest = std::string_view(bytes).substr(used);
	if(rest.size() < FRAME_HEADER)
		return {};
	const auto number = [&](size_t at) {
		return static_cast<uint16_t>(static_cast<uint8_t>(rest[at]) << 8 | static_cast<uint8_t>(rest[at + 1]));
	};
	const size_t length = number(0);
	if(length < FRAME_HEADER)
		throw std::runtime_error("invalid frame length: " + std::to_string(length));
	if(rest.size() < length)
		return {};
	used += length;
	return NetFrame{number(2), rest.substr(FRAME_HEADER, length - FRAME_HEADER)};
}

std::string FrameReader::takeUnreadBytes()
{
	std::string rest = bytes.substr(used);
	bytes.clear();
	used = 0;
	return rest;
}
