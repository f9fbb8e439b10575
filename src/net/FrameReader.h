#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct NetFrame {
	uint16_t command;
	std::string_view body; // valid until the reader is touched again
	size_t length() const;
};

// Cuts a plain stream into frames and keeps the rest of the last chunk.
class FrameReader {
public:
	void add(std::string_view chunk);
	// The next whole frame. A length that no frame can have throws: the boundaries are lost for good.
	std::optional<NetFrame> next();
	std::string takeRest(); // what isn't a whole frame yet

private:
	std::string bytes;
	size_t used = 0;
};
