#pragma once
#include <optional>
#include <string>

// Whether a text was signed with the private half of an Ed25519 key. The public half is given in 64 hexadecimal digits,
// the signature is the 64 bytes of `openssl pkeyutl -sign -rawin -inkey KEY -in FILE -out FILE.sig`.
bool isSignedBy(const std::string &publicKey, const std::string &content, const std::string &signature);

std::optional<std::string> sha256OfFile(const std::string &path); // in hexadecimal digits
