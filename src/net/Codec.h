#pragma once
#include "net/Message.h"
#include "net/Schema.h"
#include <stdexcept>

// A frame is its length in bytes and its command number, both unsigned 16 bits, and the message's members. Everything
// on the wire is big-endian.
constexpr size_t FRAME_HEADER = 4;
constexpr size_t MAX_FRAME = 0xffff;

// A text, a list or a whole frame is longer than its 16-bit count can tell.
struct MessageTooLong : std::length_error {
	using std::length_error::length_error;
};

// Appends one frame. On an error the buffer stays as it was.
void encode(const Schema &schema, const void *message, std::string &buffer);

// Fills the message as far as the body reaches: what it doesn't hold keeps its initial value.
void decode(const Schema &schema, std::string_view body, void *message);

// The message as C++ would write it, for logs and test failures; login tokens stay hidden.
std::string print(const Schema &schema, const void *message);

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
template <class M> std::string print(const M &message)
{
	return print(SchemaOf<M>::value, &message);
}
