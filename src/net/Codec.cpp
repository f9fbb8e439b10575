/*
 * Translates between message structs and the bytes of a frame by walking a Schema, so a message
 * needs no code of its own here. Encoder, Decoder and Printer go through the fields in order, find
 * each member by its offset, and branch on its presence and kind; nested records call record()
 * again. The bytes hold no names or tags, so both ends must agree on the order and kinds of the
 * fields. encode() writes the frame's header itself, while decode() expects the body without it.
 */
#include "net/Codec.h"
#include <cstring>

namespace {
using Kind = Field::Kind;
using Presence = Field::Presence;

const char *memberOf(const void *record, const Field &field)
{
	return static_cast<const char *>(record) + field.offset;
}

// Copies the bytes instead of casting the pointer, so T may differ from the member's declared
// type, such as uint16_t for a signed member.
template <class T> T load(const void *member)
{
	T value;
	std::memcpy(&value, member, sizeof value);
	return value;
}

// Appends to the caller's string and throws MessageTooLong for a text or list that doesn't fit its
// length. What was appended until then stays, and encode() removes it.
class Encoder {
public:
	explicit Encoder(std::string &out) : out(out) {}

	template <class T> void number(T value)
	{
		char bytes[sizeof(T)];
		for(size_t i = 0; i < sizeof(T); i++) {
			// The highest byte comes first: for the 16-bit value 0x1234 the shifts are 8 and 0,
			// which gives 0x12 and 0x34.
			const size_t followingBits = 8 * (sizeof(T) - 1 - i);
			bytes[i] = static_cast<char>(static_cast<uint64_t>(value) >> followingBits);
		}
		out.append(bytes, sizeof bytes);
	}

	void record(const Schema &schema, const void *record)
	{
		for(const Field &field : schema.fields) {
			const char *member = memberOf(record, field);
			if(field.presence == Presence::required)
				value(field, member);
			else
				values(field, field.values(member));
		}
	}

private:
	void values(const Field &field, Field::Values values)
	{
		// An optional member is preceded by one byte, 0 or 1, and a list by a 16-bit length.
		// Decoder::count() reads the same two forms.
		if(field.presence == Presence::optional)
			number<uint8_t>(values.count);
		else
			count(field, values.count);
		for(size_t i = 0; i < values.count; i++)
			value(field, static_cast<const char *>(values.first) + i * field.size);
	}

	void value(const Field &field, const void *value)
	{
		// number() takes its width from the loaded type, so the type given to load() fixes how
		// many bytes are sent.
		switch(field.kind) {
		case Kind::byte: return number(load<uint8_t>(value));
		case Kind::int16:
		case Kind::uint16: return number(load<uint16_t>(value));
		case Kind::int32: return number(load<uint32_t>(value));
		case Kind::int64: return number(static_cast<uint64_t>(ObjId(load<int64_t>(value)).value()));
		case Kind::text: return text(field, *static_cast<const std::string *>(value));
		case Kind::record: return record(*field.record, value);
		}
	}

	void text(const Field &field, const std::string &text)
	{
		count(field, text.size());
		out += text;
	}

	void count(const Field &field, size_t count)
	{
		// 65535 values or bytes still fit. A larger count would lose its high bits in the cast
		// below.
		if(count > 0xffff)
			throw MessageTooLong(std::string(field.name) + " is too long: " + std::to_string(count));
		number<uint16_t>(count);
	}

	std::string &out;
};

// Consumes the body from the front: `rest` is what hasn't been read yet. It refers to the caller's
// bytes, which must outlive the decoder.
class Decoder {
public:
	explicit Decoder(std::string_view body) : rest(body) {}

	// Each of these functions returns false when the body is too short.
	bool record(const Schema &schema, void *record)
	{
		for(const Field &field : schema.fields) {
			void *member = static_cast<char *>(record) + field.offset;
			const bool isRequired = field.presence == Presence::required;
			const bool isComplete = isRequired ? value(field, member) : values(field, member);
			// Without tags, the members after an incomplete one can't be located, so decoding ends
			// here.
			if(!isComplete)
				return false;
		}
		return true;
	}

private:
	template <class T> bool number(void *member)
	{
		// Checked before anything is consumed or written, so a number that is cut off leaves its
		// member as it was.
		if(rest.size() < sizeof(T))
			return false;
		uint64_t value = 0;
		for(size_t i = 0; i < sizeof(T); i++)
			value = value << 8 | static_cast<uint8_t>(rest[i]);
		rest.remove_prefix(sizeof(T));

		const T number = static_cast<T>(value);
		std::memcpy(member, &number, sizeof number);
		return true;
	}

	// The number of values: for a list its length, for an optional member 0 or 1.
	bool count(const Field &field, size_t &count)
	{
		if(field.presence == Presence::list) {
			uint16_t length = 0;
			if(!number<uint16_t>(&length))
				return false;
			count = length;
		} else {
			uint8_t flag = 0;
			if(!number<uint8_t>(&flag))
				return false;
			// Any flag other than 0 means that the value is present.
			count = flag ? 1 : 0;
		}
		return true;
	}

	bool values(const Field &field, void *member)
	{
		size_t announcedCount = 0;
		if(!count(field, announcedCount))
			return false;

		// Allocate no more values than the rest of the body can hold, whatever the count says.
		const size_t maxCount = field.record ? rest.size() / field.record->minBytes + 1 : rest.size();
		// Each plain value takes at least one byte. For records, one more than fits is allowed, so
		// that a last record that is cut off can keep its first members: with 10 bytes left,
		// minBytes of 4 and a count of 1000, 3 are allocated.
		const size_t allocatedCount = std::min(announcedCount, maxCount);
		char *first = static_cast<char *>(field.resize(member, allocatedCount));
		for(size_t i = 0; i < allocatedCount; i++) {
			const size_t oldSize = rest.size();
			const bool isComplete = value(field, first + i * field.size);
			if(!isComplete) {
				// A record that was cut off is kept if at least one of its bytes was read. An
				// untouched record or an incomplete plain value is dropped from the list.
				const bool isPartlyRead = field.record && rest.size() < oldSize;
				field.resize(member, isPartlyRead ? i + 1 : i);
				return false;
			}
		}
		// Differs if the count was reduced above. For 10 announced bytes with 5 left, the 5 are
		// kept, but the body counts as too short.
		return allocatedCount == announcedCount;
	}

	bool value(const Field &field, void *value)
	{
		switch(field.kind) {
		case Kind::byte: return number<uint8_t>(value);
		case Kind::int16:
		case Kind::uint16: return number<uint16_t>(value);
		case Kind::int32: return number<uint32_t>(value);
		case Kind::int64: return int64(value);
		case Kind::text: return text(*static_cast<std::string *>(value));
		case Kind::record: return record(*field.record, value);
		}
		return false;
	}

	bool int64(void *member)
	{
		uint64_t number64 = 0;
		if(!number<uint64_t>(&number64))
			return false;
		// Ids have at most 51 bits. A larger high word is clamped, and the low word is kept.
		const uint64_t highWord = std::min<uint64_t>(number64 >> 32, ObjId::MAX >> 32), lowWord = number64 & 0xffffffff;
		const uint64_t id = highWord << 32 | lowWord;
		std::memcpy(member, &id, sizeof id);
		return true;
	}

	bool text(std::string &text)
	{
		uint16_t size = 0;
		// The order matters: number() removes the two length bytes first, so the comparison sees
		// only the bytes that follow them.
		if(!number<uint16_t>(&size) || rest.size() < size)
			return false;
		text = rest.substr(0, size);
		rest.remove_prefix(size);
		return true;
	}

	std::string_view rest;
};

class Printer {
public:
	void record(const Schema &schema, const void *record)
	{
		out += '{';
		// Changes only once a member was printed, so omitted optional members leave no stray
		// comma.
		const char *separator = "";
		for(const Field &field : schema.fields) {
			const char *member = memberOf(record, field);
			const bool isRequired = field.presence == Presence::required;
			// Treats a required member as one value, so that the code below handles each presence
			// alike.
			const auto values = isRequired ? Field::Values{member, 1} : field.values(member);
			if(field.presence == Presence::optional && !values.count)
				continue;

			out += separator;
			out += '.';
			out += field.name;
			out += " = ";
			separator = ", ";
			if(field.presence == Presence::list)
				list(field, values);
			else
				value(field, values.first);
		}
		out += '}';
	}

	std::string out;

private:
	void list(const Field &field, Field::Values values)
	{
		out += '{';
		for(size_t i = 0; i < values.count; i++) {
			if(i > 0)
				out += ", ";
			value(field, static_cast<const char *>(values.first) + i * field.size);
		}
		out += '}';
	}

	void value(const Field &field, const void *value)
	{
		switch(field.kind) {
		case Kind::byte: out += std::to_string(load<uint8_t>(value)); break;
		case Kind::int16: out += std::to_string(load<int16_t>(value)); break;
		case Kind::uint16: out += std::to_string(load<uint16_t>(value)); break;
		case Kind::int32: out += std::to_string(load<int>(value)); break;
		case Kind::int64: out += std::to_string(load<int64_t>(value)); break;
		case Kind::text: text(field, *static_cast<const std::string *>(value)); break;
		case Kind::record: record(*field.record, value); break;
		}
	}

	void text(const Field &field, const std::string &text)
	{
		// Decided by the field's name alone, so it also applies inside nested records.
		if(field.name == "pass" || field.name == "token") {
			out += "\"(hidden)\"";
			return;
		}
		out += '"';
		for(const char letter : text)
			escaped(letter);
		out += '"';
	}

	void escaped(char letter)
	{
		// Unsigned, since a char may be negative. Bytes from 0x80 on, as in UTF-8 text, are thus
		// no control characters and stay unchanged.
		const auto code = static_cast<uint8_t>(letter);
		const bool isControlCharacter = code < 0x20 || code == 0x7f;
		if(isControlCharacter) { // as an octal number with three digits
			// A line feed, code 10, becomes \012. Three digits are the maximum of an octal escape
			// in C++, so a digit that follows in the text isn't taken as part of it.
			out += '\\';
			out += static_cast<char>('0' + (code >> 6));
			out += static_cast<char>('0' + (code >> 3 & 7));
			out += static_cast<char>('0' + (code & 7));
			return;
		}
		if(letter == '"' || letter == '\\')
			out += '\\';
		out += letter;
	}
};
}

void encode(const Schema &schema, const void *message, std::string &buffer)
{
	// The buffer may already contain other frames, so the positions below are relative to this
	// one.
	const size_t start = buffer.size();
	Encoder encoder(buffer);
	try {
		// Reserves the two bytes for the length, which is only known after the members are
		// written.
		encoder.number<uint16_t>(0);
		encoder.number(schema.command);
		encoder.record(schema, message);
		const size_t length = buffer.size() - start;
		if(length > MAX_FRAME)
			throw MessageTooLong("the frame is too long: " + std::to_string(length));
		// Overwrites the reserved bytes, high byte first: a length of 300 is stored as 1 and 44,
		// since the second cast keeps only the low eight bits.
		buffer[start] = static_cast<char>(length >> 8);
		buffer[start + 1] = static_cast<char>(length);
	} catch(const MessageTooLong &error) {
		buffer.resize(start);
		// Thrown anew to put the message's name before the text, which by itself names at most the
		// field.
		throw MessageTooLong(std::string(schema.name) + ": " + error.what());
	}
}

void decode(const Schema &schema, std::string_view body, void *message)
{
	// The result is ignored on purpose: a short body leaves a partly filled message, and surplus
	// bytes at the end aren't looked at.
	Decoder(body).record(schema, message);
}

std::string messageToText(const Schema &schema, const void *message)
{
	Printer printer;
	printer.out = schema.name;
	printer.record(schema, message);
	return printer.out;
}
