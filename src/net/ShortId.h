#pragma once
#include "net/ObjId.h"
#include <stdexcept>

// An ObjId in a message that has only an int for it, but needs it whole.
class ShortId {
public:
	constexpr ShortId() = default;
	// Throws when the id doesn't fit: cut off, it could name another thing.
	constexpr explicit ShortId(ObjId whole) : id(whole.low())
	{
		if(id != whole.value())
			throw std::out_of_range("an id beyond 32 bits");
	}
	constexpr operator ObjId() const { return ObjId(id); }

private:
	int id = 0;
};
