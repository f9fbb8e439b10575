#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

struct Schema;
using MessagePtr = std::unique_ptr<void, void (*)(void *)>;

// One member of a message: how it is encoded, and where it is in the struct.
struct Field {
	enum class Kind : uint8_t { byte, int16, uint16, int32, int64, text, record };
	enum class Presence : uint8_t { required, optional, list };
	struct Values {
		const void *first;
		size_t count;
	};

	std::string_view name = {};
	Kind kind = Kind::byte;
	Presence presence = Presence::required;
	size_t offset = 0;
	size_t size = 0; // bytes of one value in memory
	const Schema *record = nullptr; // the schema of a nested record
	// Functions that read and resize an optional member or a list. Null for required members.
	Values (*values)(const void *field) = nullptr;
	void *(*resize)(void *field, size_t count) = nullptr;
};

// Describes the members of a message or record struct. The encoder, the decoder and the printer are ordinary
// functions that read this table. As templates, they would take longer to compile.
struct Schema {
	std::string_view name;
	std::span<const Field> fields;
	size_t minBytes; // size of the shortest possible encoding
	uint16_t command;
	bool fromServer;
	MessagePtr (*make)();
};

// The schema of the message struct M. Describe.h generates it in pt_NN.cpp; all other files only link to it.
template <class M> struct SchemaOf {
	static const Schema value;
};
