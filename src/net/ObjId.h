#pragma once
#include <algorithm>
#include <compare>
#include <cstdint>
#include <functional>

// The id of a player, an item or another object of the server. Messages contain it with 64 bits, but larger
// values than MAX are reduced to MAX.
class ObjId {
public:
	static constexpr int64_t MAX = (int64_t(1) << 51) - 1;

	constexpr ObjId() = default;
	constexpr explicit ObjId(int64_t id) : id(std::clamp<int64_t>(id, 0, MAX)) {}

	constexpr int64_t value() const { return id; }
	// The lower 32 bits, for messages that carry the id as an int.
	constexpr int lower32Bits() const { return static_cast<int>(static_cast<uint32_t>(id)); }
	constexpr explicit operator bool() const { return id != 0; }
	constexpr auto operator<=>(const ObjId &) const = default;

private:
	int64_t id = 0;
};

template <> struct std::hash<ObjId> {
	size_t operator()(ObjId id) const { return std::hash<int64_t>()(id.value()); }
};
