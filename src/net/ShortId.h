#pragma once
#include "net/ObjId.h"
#include <stdexcept>

// An ObjId that a message carries with 32 bits. Unlike ObjId::lower32Bits, it never truncates the id.
class ShortId {
public:
	constexpr ShortId() = default;
	// Throws if the id doesn't fit into an int, because the truncated id could belong to another object.
	constexpr explicit ShortId(ObjId whole) : id(whole.lower32Bits())
	{
		if(id != whole.value())
			throw std::out_of_range("an id doesn't fit into 32 bits");
	}
	constexpr operator ObjId() const { return ObjId(id); }

private:
	int id = 0;
};
