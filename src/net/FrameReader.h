#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct NetFrame {
	uint16_t command;
	std::string_view body; // valid until add() or takeRest() is called
	size_t length() const;
};

// Splits the decrypted stream into frames. An incomplete frame is kept until the rest of it arrives.
class FrameReader {
public:
	void add(std::string_view chunk);
	// Returns the next complete frame, if any. Throws if its length is invalid, because the beginning of the next frame
	// is unknown then.
	std::optional<NetFrame> next();
	std::string takeRest(); // removes and returns the bytes that next() has not used

private:
	std::string bytes;
	size_t used = 0;
};
