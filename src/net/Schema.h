#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

struct Schema;
using MessagePtr = std::unique_ptr<void, void (*)(void *)>;

// One member of a message: its form on the wire and its place in the struct.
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
	size_t size = 0; // of one value in memory
	const Schema *record = nullptr; // of a record
	// Into and out of an optional or a list; null for a required field.
	Values (*values)(const void *field) = nullptr;
	void *(*resize)(void *field, size_t count) = nullptr;
};

// The members of a message or record struct. Encoder, decoder and printer are plain functions that walk it, so a
// message costs the compiler little more than this table.
struct Schema {
	std::string_view name;
	std::span<const Field> fields;
	size_t minBytes; // the shortest form on the wire
	uint16_t command;
	bool fromServer;
	MessagePtr (*make)();
};

// Made in the family's pt_NN.cpp (Describe.h); everybody else only links to it.
template <class M> struct SchemaOf {
	static const Schema value;
};
