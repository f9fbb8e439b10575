#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct NetFrame {
	uint16_t command;
	std::string_view body; // valid until addData() or takeUnreadBytes() is called
	size_t lengthWithHeader() const;
};

// Splits the decrypted stream into frames. An incomplete frame is kept until the rest of it arrives.
class FrameReader {
public:
	void addData(std::string_view chunk);
	// Returns the next complete frame, if any. Throws if its length is invalid, because the beginning of the next frame
	// is unknown then.
	std::optional<NetFrame> nextFrame();
	std::string takeUnreadBytes(); // removes and returns the bytes that nextFrame() has not used

private:
	std::string bytes;
	size_t used = 0; // number of bytes that nextFrame() has returned
};
