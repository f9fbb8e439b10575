#pragma once
#include "net/ObjId.h"
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What a message struct is made of. Its members in their order are its form on the wire: numbers, texts, ObjId and
// other structs as they stand, std::optional behind a presence byte, std::vector behind a count. A new message is a
// struct in its family's header and a word in the family's list (pt_NN.cpp).

// Who sends a message, and its command number.
struct FromClient {
	uint16_t number;
};
struct FromServer {
	uint16_t number;
};

template <class M>
concept ClientMessage = std::is_same_v<decltype(M::command), const FromClient>;
template <class M>
concept ServerMessage = std::is_same_v<decltype(M::command), const FromServer>;
