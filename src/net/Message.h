#pragma once
#include "net/ObjId.h"
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// A message is a struct with a `command`. Its members are sent in the order of their declaration: numbers, texts,
// ObjIds and other structs directly, a std::optional after a presence byte, a std::vector after its count. To add a
// message, declare its struct in pt_NN.h and add it to the list in pt_NN.cpp. NN are the first two digits of its command
// number. Each message also has a readable name, which the rest of the code uses:
//
//	using MailList = SCMD13302;
//
// Requests are named after what the client asks for, replies and news after what has happened.

// The type of a message's `command` tells which side sends it.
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
