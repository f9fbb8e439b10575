#include "app/update/Signature.h"
#include <nettle/base16.h>
#include <nettle/eddsa.h>

namespace {
const uint8_t *bytes(const std::string &text)
{
	return reinterpret_cast<const uint8_t *>(text.data());
}
}

bool isSignedBy(const std::string &publicKey, const std::string &content, const std::string &signature)
{
	uint8_t key[ED25519_KEY_SIZE];
	size_t length = sizeof key;
	base16_decode_ctx digits;
	base16_decode_init(&digits);
	return publicKey.size() == 2 * sizeof key && signature.size() == ED25519_SIGNATURE_SIZE &&
		   base16_decode_update(&digits, &length, key, publicKey.size(), publicKey.data()) && length == sizeof key &&
		   ed25519_sha512_verify(key, content.size(), bytes(content), bytes(signature));
}
