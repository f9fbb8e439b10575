/*
 * Checks Ed25519 signatures and computes SHA-256 hashes of files with Nettle.
 */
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
	// Nettle gets no length for the signature and reads 64 bytes, so the size must be checked
	// first.
	if(publicKey.size() != 2 * sizeof key || signature.size() != ED25519_SIGNATURE_SIZE)
		return false;

	base16_decode_ctx decoder;
	base16_decode_init(&decoder);
	size_t length = sizeof key;
	const bool isDecoded = base16_decode_update(&decoder, &length, key, publicKey.size(), publicKey.data());
	// The decoder skips white space, so 64 characters with two spaces would yield only 31 bytes.
	if(!isDecoded || length != sizeof key)
		return false;
	return ed25519_sha512_verify(key, content.size(), bytes(content), bytes(signature));
}

std::optional<std::string> sha256OfFile(const std::string &path)
{
	std::ifstream in(path, std::ios::binary);
	if(!in)
		return {};

	sha256_ctx hash;
	sha256_init(&hash);
	std::string buffer(1 << 16, 0);
	while(true) {
		// The last block is usually shorter, so gcount() decides, not the stream state: 100000
		// bytes arrive as 65536, 34464 and 0.
		in.read(buffer.data(), buffer.size());
		if(in.gcount() <= 0)
			break;
		sha256_update(&hash, in.gcount(), bytes(buffer));
	}
	// The loop also ends after a read error; a hash of half a file must not be returned.
	if(in.bad())
		return {};

	uint8_t digest[SHA256_DIGEST_SIZE];
	sha256_digest(&hash, sizeof digest, digest);
	std::string digits(BASE16_ENCODE_LENGTH(sizeof digest), 0);
	base16_encode_update(digits.data(), sizeof digest, digest);
	return digits;
}
