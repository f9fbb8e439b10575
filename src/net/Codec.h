#pragma once
#include "net/Message.h"
#include "net/Schema.h"
#include <stdexcept>

// A frame starts with its total length in bytes and the command number of the message, both unsigned 16-bit. The
// members of the message follow. All numbers are big-endian.
constexpr size_t FRAME_HEADER = 4;
constexpr size_t MAX_FRAME = 0xffff;

// Thrown when a text, a list or a whole frame is too long for its 16-bit length.
struct MessageTooLong : std::length_error {
	using std::length_error::length_error;
};

// Appends one frame. If this throws, the buffer is unchanged.
void encode(const Schema &schema, const void *message, std::string &buffer);

// Decodes a message. If the body is too short, the remaining members keep their initial values.
void decode(const Schema &schema, std::string_view body, void *message);

// Formats a message like a C++ initializer, for logs and test failures. Login tokens are hidden.
std::string messageToText(const Schema &schema, const void *message);

template <class M> void encode(const M &message, std::string &buffer)
{
	encode(SchemaOf<M>::value, &message, buffer);
}
template <class M> M decode(std::string_view body)
{
	M message;
	decode(SchemaOf<M>::value, body, &message);
	return message;
}
template <class M> std::string messageToText(const M &message)
{
	return messageToText(SchemaOf<M>::value, &message);
}
