#pragma once
#include <memory>
#include <string>
#include <string_view>

// One direction of a line's RC4. Its key stream runs on across all frames.
class Cipher {
public:
	explicit Cipher(std::string_view key);
	~Cipher();
	void apply(std::string &bytes, size_t from = 0); // enciphers and deciphers alike

private:
	struct State;
	std::unique_ptr<State> state;
};
