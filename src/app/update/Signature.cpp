#include "app/update/Signature.h"
#include <fstream>
#include <nettle/base16.h>
#include <nettle/eddsa.h>
#include <nettle/sha2.h>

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

std::optional<std::string> sha256OfFile(const std::string &path)
{
	std::ifstream in(path, std::ios::binary);
	if(!in)
		return {};
	sha256_ctx sum;
	sha256_init(&sum);
	std::string piece(1 << 16, 0);
	while(in.read(piece.data(), piece.size()), in.gcount() > 0)
		sha256_update(&sum, in.gcount(), bytes(piece));
	uint8_t digest[SHA256_DIGEST_SIZE];
	sha256_digest(&sum, sizeof digest, digest);
	std::string digits(BASE16_ENCODE_LENGTH(sizeof digest), 0);
	base16_encode_update(digits.data(), sizeof digest, digest);
	return in.bad() ? std::nullopt : std::optional(digits);
}
