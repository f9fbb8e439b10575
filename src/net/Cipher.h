#pragma once
#include <memory>
#include <string>
#include <string_view>

// RC4 encryption for one direction of a connection. The key stream continues from frame to frame.
class Cipher {
public:
	explicit Cipher(std::string_view key);
	~Cipher();
	void encryptOrDecrypt(std::string &bytes, size_t offset = 0); // encrypts or decrypts: the operation is the same

private:
	struct State;
	std::unique_ptr<State> state;
};
