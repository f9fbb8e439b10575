/*
 * Wraps Nettle's RC4 context, which advances with each byte, so both ends must process the same
 * bytes in the same order.
 */
#include "net/Cipher.h"
#include <nettle/arcfour.h>
#include <stdexcept>

struct Cipher::State : arcfour_ctx {};

Cipher::Cipher(std::string_view key) : state(std::make_unique<State>())
{
	if(key.empty())
		throw std::invalid_argument("a cipher needs a key");
	key = key.substr(0, ARCFOUR_MAX_KEY_SIZE); // RC4 can't use longer keys
	arcfour_set_key(state.get(), key.size(), reinterpret_cast<const uint8_t *>(key.data()));
}

// Defined here because unique_ptr needs the complete State to delete it.
Cipher::~Cipher() = default;

void Cipher::encryptOrDecrypt(std::string &bytes, size_t offset)
{
	// The offset must not exceed the size, or the unsigned subtraction below wraps around.
	auto *data = reinterpret_cast<uint8_t *>(bytes.data()) + offset;
	arcfour_crypt(state.get(), bytes.size() - offset, data, data);
}
